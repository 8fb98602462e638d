#include "game/ui/popups/rewards/reward_cell_view.h"
#include "engine/ui/controls.h"
#include "game/core/sound_manager.h"
#include "game/ui/flying_cell.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/fly_reward.h"
#include "game/ui/popups/rewards/item_tip.h"
#include "game/ui/popups/rewards/names.h"

const RewardCell* RewardCellView::Shown() const {
    const Scope::Source shown = gameObject.GetInParents<Row>()->StandsFor();
    void* cell = const_cast<void*>(shown.data);
    for (const Type* type = shown.type; type && cell; type = type->base) {  // some know more than a reward
        if (type == &TypeOf<RewardCell>()) return static_cast<const RewardCell*>(cell);
        if (type->toBase) cell = type->toBase(cell);
    }
    return nullptr;
}

void RewardCellView::OnInfoClick() {
    if (const RewardCell* shown = Shown()) PanelManager::PushPanel<ItemTip>(PanelId::ItemTip).Show(*shown);
}

// A long list may have scrolled it away.
static bool IsInView(const GameObject& cell) {
    const auto list = cell.GetInParents<Mask>();
    const Vec2 middle = cell.Get<RectTransform>()->OnCanvas().Middle();
    return !list || list->gameObject.Get<RectTransform>()->Contains(middle);
}

void RewardCellView::FlyHome(float delay) {
    const RewardCell* shown = Shown();
    if (!shown) return;
    if (shown->item) return FlyReward::Show(shown->item, shown->count, gameObject);
    const Ref<RewardTarget> target = RewardTarget::For(0);
    if (!target || !IsInView(gameObject)) return;
    SoundManager::PlaySound(Sounds::flight);
    FlyCell(*gameObject.GetInParents<Row>(), target->gameObject, delay, [target] {
        if (target) target->Greet(0);
    });
}

void FlyHome(GameObject& cells) {
    float delay = 0;
    for (const auto& each : cells.GetAllInChildren<RewardCellView>(false)) {
        each->FlyHome(delay);
        if (IsInView(each->gameObject)) delay += 0.05f;
    }
}
