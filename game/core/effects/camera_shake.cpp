#include "game/core/effects/camera_shake.h"
#include "engine/base/random.h"
#include "engine/motion/tweens.h"
#include "engine/physics/between_steps.h"
#include "engine/ui/ui.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>

constexpr int rowsInSight = 17;

void CameraShake::Awake() {
    GameRoot::get_Instance().camera = this;
    place = transform.localPosition;
}

void CameraShake::LateUpdate() {
    Vec3 now = place;
    const auto board = GameRoot::get_Instance().levelObject;
    if (target && board && board->rows > rowsInSight) {
        const float way = BoardBuilder::CellToWorld({board->rows - rowsInSight, 0}).z;
        now.z = std::clamp(BetweenSteps::PlaceOf(*target).z + offset, place.z, place.z + way);
    }
    transform.localPosition = now + shift;
}

void CameraShake::Shake(float strength) {
    if (std::exchange(shaking, true)) return;
    const float height = strength * Service<Random>().Range(0.25f, 0.35f);
    const auto shake = [=, this](float progress) {
        const float up = height * (1 - progress) * std::sin(progress * 3 * glm::two_pi<float>());
        shift = transform.localRotation * Vec3(0, up, 0);
    };
    Tweens::Start(this).Append({shake, 0.33f, Ease::Linear}).Callback([this] { shaking = false; });
}

void CameraShake::FadeOverlay(std::function<void()> whenCovered, const Fade& fade) {
    overlay->gameObject.SetActive(true);
    overlay->color = fade.color;
    overlay->color.alpha = 0;
    Tweens::Start(overlay)
        .Append(FadeTo(Ref<Graphic>(overlay), 1).In(fade.fadeIn))
        .Interval(fade.hold)
        .Callback(std::move(whenCovered))
        .Append(FadeTo(Ref<Graphic>(overlay), 0).In(fade.hold))
        .Callback([cover = Ref(overlay->gameObject)] { cover->SetActive(false); });
}
