#pragma once

#include "engine/scene/game_object.h"
#include "engine/ui/rect.h"

class CanvasGroup;
class Graphic;
class Slider;

// How a change is spread over its time. Tables may also give the numbers.
enum class Ease {
    Linear = 1,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InBack = 26,
    OutBack,  // overshoots and comes back
};
float Eased(Ease ease, float progress);

enum class Loop { Restart, YoYo };   // back and forth
constexpr int endless = 0x7ffffffe;  // even, so that one that goes back and forth ends where it began

// One change, not yet running: ScaleTo(gameObject, 0.9f).In(0.1f). Without In it happens at once.
// Any function of the progress will do. It is called with 0 when its turn comes, then every frame, last with 1.
struct Tween {
    using Change = std::function<void(float progress)>;

    Change change = {};
    float seconds = 0;
    Ease ease = Ease::OutQuad;
    int loops = 1;
    Loop loop = Loop::Restart;
    std::function<Change(float seconds)> begin = {};  // gives `change` when its turn comes: it starts from what is then

    Tween In(float duration) && { return seconds = duration, std::move(*this); }
    Tween With(Ease other) && { return ease = other, std::move(*this); }
    Tween Loops(int count, Loop kind = Loop::Restart) && {  // -1 is endless, too
        return loops = count < 0 ? endless : count, loop = kind, std::move(*this);
    }
};

inline float Mix(float from, float to, float progress) { return glm::mix(from, to, progress); }
inline Vec2 Mix(Vec2 from, Vec2 to, float progress) { return glm::mix(from, to, progress); }
inline Vec3 Mix(Vec3 from, Vec3 to, float progress) { return glm::mix(from, to, progress); }
inline Quat Mix(Quat from, Quat to, float progress) { return glm::slerp(from, to, progress); }  // the short way

// Anything that an object lets us read and set. Ends quietly when the object is gone, as all of these do:
//     ValueTo(source, 0.5f, [](auto& it) { return it.Volume(); }, [](auto& it, float value) { it.SetVolume(value); })
template <class Owner, class T, class Get, class Set>
Tween ValueTo(Ref<Owner> owner, T to, Get get, Set set) {
    Tween tween;
    tween.begin = [=](float) -> Tween::Change {
        return [=, from = owner ? T(get(*owner)) : to](float progress) {
            if (owner) set(*owner, Mix(from, to, progress));
        };
    };
    return tween;
}
template <class Owner, class T>
Tween ValueTo(Ref<Owner> owner, T Owner::*field, T to) {
    return ValueTo(owner, to, std::mem_fn(field), [=](Owner& it, const T& value) { it.*field = value; });
}

Tween MoveTo(Ref<GameObject> object, Vec3 place);  // in the world
Tween MoveXTo(Ref<GameObject> object, float x);
Tween MoveYTo(Ref<GameObject> object, float y);
Tween MoveZTo(Ref<GameObject> object, float z);
Tween MoveLocalTo(Ref<GameObject> object, Vec3 place);  // seen from its parent
Tween MoveLocalXTo(Ref<GameObject> object, float x);
Tween MoveLocalYTo(Ref<GameObject> object, float y);
Tween ScaleTo(Ref<GameObject> object, Vec3 scale);
Tween ScaleTo(Ref<GameObject> object, float scale);
Tween ScaleXTo(Ref<GameObject> object, float scale);
Tween ScaleYTo(Ref<GameObject> object, float scale);
Tween RotateTo(Ref<GameObject> object, Vec3 degrees);  // in the world

Tween FadeTo(Ref<Graphic> graphic, float alpha);
Tween FadeTo(Ref<CanvasGroup> group, float alpha);
Tween SizeTo(Ref<RectTransform> rect, Vec2 size);
Tween SlideTo(Ref<Slider> slider, float value);

// Throws it about its place, less and less; `vibrato` is how often in a second.
Tween ShakePosition(Ref<GameObject> object, Vec3 strength, float vibrato = 10);
// Swells by this share of its size and swings back.
Tween PunchScale(Ref<GameObject> object, float share);
