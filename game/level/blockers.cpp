#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "game/level/names.h"
#include "game/run/level_controller.h"

void LevelController::ReleaseColliders() {
    const std::vector<Ref<GameObject>> all = std::exchange(blockers, {});
    for (const Ref<GameObject>& each : all) {
        if (!each || each->name == Parts::portal) continue;
        each->Get<Collider>()->SetEnabled(false);
        const Vec3 thin = each->transform.localScale - Vec3(0.9f, 0, 0.9f);
        Tweens::Start(each)
            .Interval(0.1f)
            .Append(RotateTo(each, {0, 0, 30}).In(0.15f))
            .Join(ScaleTo(each, thin).In(0.06f))
            .Callback([each] { each->Destroy(); });
    }
}
