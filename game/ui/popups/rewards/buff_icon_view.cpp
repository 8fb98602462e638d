#include "game/ui/popups/rewards/buff_icon_view.h"
#include "engine/motion/tweens.h"
#include "engine/ui/ui.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/core/object_pool.h"
#include "game/framework/event_bus.h"
#include "game/run/game_root.h"
#include "game/ui/popups/rewards/reward_cells.h"

void BuffIconView::Show(Kind kind, int id) {
    iconKind = kind;
    itemId = kind == Kind::Item ? id : 0;
    skillId = kind == Kind::Skill ? id : 0;
    const RewardCell look = kind == Kind::Item ? AbilityCell(id) : SkillCell(id);
    gameObject.Get<Image>()->sprite = look.ground;
    gameObject.Find("Icon")->Get<Image>()->sprite = look.picture;
    Refresh();
}

void BuffIconView::Start() {
    Refresh();
    EventBus::Listen(this, Events::skillChanged, [this](int id) {
        if (id == skillId) Pulse();
    });
    EventBus::Listen(this, Events::itemChanged, [this](int id) {
        if (id == itemId) Pulse();
    });
    EventBus::Listen(this, Events::chargesChanged, [this](int id) {
        if (id == skillId) Refresh();
    });
}

void BuffIconView::Pulse() {
    Tweens::Kill(this);
    Tweens::Start(this)
        .Append(ScaleTo(gameObject, 1.6f).In(0.3f))
        .Append(ScaleTo(gameObject, 1).In(0.15f))
        .Callback([this] { Refresh(); });  // that may have been its last
}

void BuffIconView::Refresh() {
    const auto hero = GameRoot::get_Instance().hero;
    const bool isHeld = iconKind == Kind::Item ? ItemEffects::HasItem(itemId) : PlayerSkillSet::HasPositive(skillId);
    bool isSpent = false, isGone = false;
    if (itemId == Abilities::spareLife) isSpent = isGone = !isHeld;
    if (skillId == Skills::survival || skillId == Skills::curseBreaker) isGone = !isHeld;
    if (skillId == Skills::block) isSpent = hero && hero->blockCharges <= 0;
    if (skillId == Skills::sureCrits) {
        isGone = !isHeld;
        isSpent = !isHeld || (hero && hero->charges116 <= 0);
    }
    gameObject.Find("Icon")->Get<Image>()->color = tintColors.at(isSpent);
    if (isGone) ObjectPool::Recycle(gameObject);
    Tweens::Kill(this);
    transform.localScale = Vec3(1);
}
