#include "game/ui/popups/run/event_panel.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/data/tables/localization.h"
#include "game/data/tables/number_text.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/item_ids.h"
#include "game/progress/reward_grant.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/save/save_store.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/skill_gained_panel.h"
#include "game/ui/popups/rewards/reward_video_offer.h"

std::string WhereInTheRun() {
    const LevelController& run = LevelController::get_Instance();
    return run.mode == GameMode::Endless ? "endless" : fmt::format("chapter {}", run.chapterId);
}

void EventPanel::OnEnter() {
    greeting = Service<Random>().Range(1, 4);
    BasePanel::OnEnter();
    if (GameRoot::get_Instance().hero) DrawAndOffer();  // else it shows its example
}

void EventPanel::DrawAndOffer() {
    LevelController& run = LevelController::get_Instance();
    if (run.goods.empty()) run.goods = Draw();
    Offer();
}

const std::vector<LevelDrop>& EventPanel::Goods() { return LevelController::get_Instance().goods; }

LevelDrop EventPanel::DrawAbility() {
    const std::vector<int> drawn = LevelDropTable::GetLevelRow().DrawAbilities(Hero().heroKind, 1);
    return {{}, LevelDrop::Ability, drawn.empty() ? Abilities::healing : drawn[0]};
}

LevelDrop EventPanel::DrawSkill(SkillRow::Kind kind) {
    const std::vector<int> drawn = LevelDropTable::GetLevelRow().DrawSkills(Hero().heroKind, kind, 1);
    return drawn.empty() ? DrawAbility() : LevelDrop{{}, LevelDrop::Skill, drawn[0]};
}

bool EventPanel::TakeFirstTime(const char* key) {
    const bool isFirst = !SaveStore::Load<bool>(key);
    if (isFirst) SaveStore::Save(key, true);
    return isFirst;
}

FreeWay EventPanel::WayToFree(const char* firstTaken) {
    const FreeWay way = SaveStore::Load<bool>(firstTaken) ? FreeWay::WithCard : FreeWay::First;
    return RewardVideoOffer::IsFree() || ActivityCalendar::HasDays() ? FreeWay::Always : way;
}

void EventPanel::ShowMonthCard() { PanelManager::PushPanel(PanelId::MonthCard); }

static Rewards RewardsOf(const LevelDrop& drop) {
    if (drop.kind == LevelDrop::Equipment) return {{{}, RewardKind::Equipment, drop.id, drop.count}};
    return {RewardEntry::Of(EquipData::MaterialItem(EquipSlot(drop.id)), drop.count)};
}

static RewardCell CharmCell(const LevelDrop& drop) {
    RewardCell cell = AbilityCell(drop.id);
    cell.about = Localization::Fill(fmt::format("ability_text_{}", drop.id),
                                    drop.amount < 1 ? PercentText(drop.amount) : NumberText(drop.amount));
    return cell;
}

RewardCell EventPanel::CellOf(const LevelDrop& drop) {
    switch (drop.kind) {
        case LevelDrop::Coins: return ItemCell(ItemIds::Coins, drop.count);
        case LevelDrop::Gems: return ItemCell(ItemIds::Gems, drop.count);
        case LevelDrop::Ability: return drop.amount > 0 ? CharmCell(drop) : AbilityCell(drop.id);
        case LevelDrop::Skill: return SkillCell(drop.id);
        default: return CellsOf(RewardsOf(drop)).at(0);
    }
}

void EventPanel::Give(const LevelDrop& drop) {
    switch (drop.kind) {
        case LevelDrop::Coins: return Hero().experience.AddExperience(drop.count, 0);
        case LevelDrop::Gems: GameDataManager::AddGems(drop.count, true); return;
        case LevelDrop::Ability: return ItemEffects::Apply(drop.id, drop.amount);
        default: GrantRewards(RewardsOf(drop), true);
    }
}

void EventPanel::Take(std::vector<LevelDrop> drops) {
    std::vector<SkillGainedPanel::Gained> skills;
    for (const LevelDrop& each : drops)
        if (each.kind == LevelDrop::Skill) skills.push_back(SkillGainedPanel::Gain(each.id));
        else Give(each);
    if (skills.empty()) CloseTop();
    else PanelManager::SwitchPanel<SkillGainedPanel>(PanelId::SkillGained, true).Show(std::move(skills));
}

int EventPanel::HealthPrice(float share) { return RoundToInt(share * Hero().stats.maxHpBase); }

int EventPanel::MostHealthFor(int price) { return std::min(price, Hero().maxHp - 1); }

void EventPanel::PayHealth(int price) {
    LevelController::get_Instance().runValue -= MostHealthFor(price);
    Hero().RefreshHp();
}

void EventPanel::Conclude() {
    if (const auto call = std::exchange(whenClosed, nullptr)) call();
}
