#include "engine/motion/tween.h"
#include "engine/base/random.h"
#include "engine/ui/controls.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>
#include <cmath>

float Eased(Ease ease, float progress) {
    constexpr float quarter = glm::half_pi<float>();
    constexpr float overshoot = 1.70158f;  // by a tenth
    const float left = 1 - progress;
    const auto twoHalves = [&](auto in) { return progress < 0.5f ? in(2 * progress) / 2 : 1 - in(2 * left) / 2; };
    const auto quad = [](float x) { return x * x; };
    const auto cubic = [](float x) { return x * x * x; };
    const auto back = [](float x) { return x * x * ((overshoot + 1) * x - overshoot); };
    switch (ease) {
        case Ease::Linear: return progress;
        case Ease::InSine: return 1 - std::cos(progress * quarter);
        case Ease::OutSine: return std::sin(progress * quarter);
        case Ease::InOutSine: return (1 - std::cos(progress * 2 * quarter)) / 2;
        case Ease::InQuad: return quad(progress);
        case Ease::OutQuad: return 1 - quad(left);
        case Ease::InOutQuad: return twoHalves(quad);
        case Ease::InCubic: return cubic(progress);
        case Ease::OutCubic: return 1 - cubic(left);
        case Ease::InOutCubic: return twoHalves(cubic);
        case Ease::InBack: return back(progress);
        case Ease::OutBack: return 1 - back(left);
    }
    return progress;
}

static Vec3 GetPosition(GameObject& it) { return it.transform.Position(); }
static void SetPosition(GameObject& it, Vec3 place) { it.transform.SetPosition(place); }
static Vec3& LocalPosition(GameObject& it) { return it.transform.localPosition; }
static Vec3& LocalScale(GameObject& it) { return it.transform.localScale; }

static Tween MoveAxisTo(Ref<GameObject> object, int axis, float to) {
    const auto set = [=](GameObject& it, float value) {
        Vec3 place = GetPosition(it);
        place[axis] = value;
        SetPosition(it, place);
    };
    return ValueTo(
        object, to, [=](GameObject& it) { return GetPosition(it)[axis]; }, set);
}

using Local = Vec3& (*)(GameObject& it);

static Tween LocalTo(Ref<GameObject> object, Local vector, Vec3 to) {
    return ValueTo(object, to, vector, [=](GameObject& it, Vec3 value) { vector(it) = value; });
}
static Tween LocalAxisTo(Ref<GameObject> object, Local vector, int axis, float to) {
    return ValueTo(
        object, to, [=](GameObject& it) { return vector(it)[axis]; },
        [=](GameObject& it, float value) { vector(it)[axis] = value; });
}

Tween MoveTo(Ref<GameObject> object, Vec3 place) { return ValueTo(object, place, GetPosition, SetPosition); }
Tween MoveXTo(Ref<GameObject> object, float x) { return MoveAxisTo(object, 0, x); }
Tween MoveYTo(Ref<GameObject> object, float y) { return MoveAxisTo(object, 1, y); }
Tween MoveZTo(Ref<GameObject> object, float z) { return MoveAxisTo(object, 2, z); }
Tween MoveLocalTo(Ref<GameObject> object, Vec3 place) { return LocalTo(object, LocalPosition, place); }
Tween MoveLocalXTo(Ref<GameObject> object, float x) { return LocalAxisTo(object, LocalPosition, 0, x); }
Tween MoveLocalYTo(Ref<GameObject> object, float y) { return LocalAxisTo(object, LocalPosition, 1, y); }
Tween ScaleTo(Ref<GameObject> object, Vec3 scale) { return LocalTo(object, LocalScale, scale); }
Tween ScaleTo(Ref<GameObject> object, float scale) { return ScaleTo(object, Vec3(scale)); }
Tween ScaleXTo(Ref<GameObject> object, float scale) { return LocalAxisTo(object, LocalScale, 0, scale); }
Tween ScaleYTo(Ref<GameObject> object, float scale) { return LocalAxisTo(object, LocalScale, 1, scale); }

Tween RotateTo(Ref<GameObject> object, Vec3 degrees) {
    return ValueTo(
        object, FromEuler(degrees), [](GameObject& it) { return it.transform.Rotation(); },
        [](GameObject& it, Quat value) { it.transform.SetRotation(value); });
}

Tween FadeTo(Ref<Graphic> graphic, float alpha) {
    return ValueTo(
        graphic, alpha, [](Graphic& it) { return it.color.alpha / 255.0f; },
        [](Graphic& it, float value) { it.color.alpha = std::lround(std::clamp(value, 0.0f, 1.0f) * 255); });
}
Tween FadeTo(Ref<CanvasGroup> group, float alpha) { return ValueTo(group, &CanvasGroup::alpha, alpha); }
Tween SizeTo(Ref<RectTransform> rect, Vec2 size) { return ValueTo(rect, &RectTransform::sizeDelta, size); }
Tween SlideTo(Ref<Slider> slider, float value) {
    return ValueTo(slider, value, std::mem_fn(&Slider::value), [](Slider& it, float now) { it.Set(now); });
}

// Jolts to alternate sides that fade away, as offsets from the place of rest.
static std::vector<Vec3> Jolts(Vec3 strength, float vibrato, float seconds) {
    Random& random = Service<Random>();
    const int count = std::max(2, static_cast<int>(vibrato * seconds));
    std::vector<Vec3> jolts(count + 1, Vec3(0));  // the first and the last are at rest
    Vec3 side(1);
    for (int axis = 0; axis < 3; ++axis) side[axis] = random.Range(0, 2) ? 1 : -1;
    for (int i = 1; i < count; ++i, side = -side) {
        const float left = 1 - static_cast<float>(i - 1) / static_cast<float>(count);
        for (int axis = 0; axis < 3; ++axis)
            jolts[i][axis] = side[axis] * strength[axis] * left * random.Range(0.4f, 1.0f);
    }
    return jolts;
}

namespace {
// How far a shake has thrown its object. Several may do so at once, and one that is killed gives back what is left.
struct Thrown {
    const Ref<GameObject> object;
    Vec3 offset{0};

    explicit Thrown(Ref<GameObject> object) : object(std::move(object)) {}
    ~Thrown() { MoveTo(Vec3(0)); }
    void MoveTo(Vec3 next) {
        if (object) object->transform.localPosition += next - offset;
        offset = next;
    }
};
}

Tween ShakePosition(Ref<GameObject> object, Vec3 strength, float vibrato) {
    Tween tween;
    tween.ease = Ease::Linear;
    tween.begin = [=](float seconds) -> Tween::Change {
        return [thrown = std::make_shared<Thrown>(object), jolts = Jolts(strength, vibrato, seconds)](float progress) {
            const float at = progress * static_cast<float>(jolts.size() - 1);
            const auto i = std::min(static_cast<std::size_t>(at), jolts.size() - 2);
            thrown->MoveTo(glm::mix(jolts[i], jolts[i + 1], at - static_cast<float>(i)));
        };
    };
    return tween;
}

Tween PunchScale(Ref<GameObject> object, float share) {
    constexpr float vibrato = 10;
    Tween tween;
    tween.ease = Ease::Linear;
    tween.begin = [=](float seconds) -> Tween::Change {
        const Vec3 rest = object ? object->transform.localScale : Vec3(1);
        const float swings = std::max(1.0f, std::round(vibrato * seconds)) * glm::pi<float>();
        return [=](float progress) {
            const float swing = progress < 1 ? share * (1 - progress) * std::sin(swings * progress) : 0;
            if (object) object->transform.localScale = rest * (1 + swing);
        };
    };
    return tween;
}
