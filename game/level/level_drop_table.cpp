#include "game/level/level_drop_table.h"
#include "game/combat/hero/ability_offers.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/names.h"
#include "game/level/names.h"
#include "game/progress/game_data_manager.h"
#include "game/run/level_controller.h"
#include "game/services/analytics.h"
#include "game/ui/panel_id.h"

#include <algorithm>
#include <map>

static std::vector<int> DrawEach(std::vector<WeightedId> pool, int count) {
    std::vector<int> ids;
    while (std::ssize(ids) < count)
        if (const auto drawn = RandomUtil::TakeWeightedChoice(pool)) ids.push_back(drawn->id);
        else break;
    return ids;
}

template <class TRow>
static std::vector<WeightedId> AllIfEmpty(const std::vector<WeightedId>& entries) {
    if (!entries.empty()) return entries;
    std::vector<WeightedId> all;
    for (const auto& [id, row] : DataTable<TRow>::get_Rows()) all.push_back({{1}, id});
    return all;
}

std::vector<int> RoomEntryRow::DrawAbilities(int heroKind, int count, const std::vector<int>& skillsBeside) const {
    std::vector<WeightedId> pool = AllIfEmpty<AbilityRow>(abilities);
    std::erase_if(pool, [&](const WeightedId& each) {
        return ItemEffects::FilterCandidates({each.id}, heroKind, true).empty() ||
               (TakesHealth() && IsSoldAtALoss(DataTable<AbilityRow>::Need(each.id))) ||
               std::ranges::any_of(skillsBeside, [&](int skill) { return IsCoveredBy(skill, each.id); });
    });
    std::vector<int> drawn;
    while (std::ssize(drawn) < count) {
        const auto next = RandomUtil::TakeWeightedChoice(pool);
        if (!next) break;
        drawn.push_back(next->id);
        std::erase_if(pool, [&](const WeightedId& each) { return AreAtOdds(next->id, each.id); });
    }
    constexpr int moreHealth = 1;
    if (!TakesHealth()) drawn.resize(count, moreHealth);
    return drawn;
}

std::vector<int> RoomEntryRow::DrawSkills(int heroKind, int kind, int count) const {
    std::vector<WeightedId> pool = AllIfEmpty<SkillRow>(skills);
    std::erase_if(pool, [&](const WeightedId& each) {
        const SkillRow* row = DataTable<SkillRow>::Get(each.id);
        const bool fits =
            row && !(row->onlyListed && skills.empty()) && (row->heroKind == 0 || row->heroKind == heroKind) &&
            (kind != 0 ? row->kind == kind : ForMode(row->enabledByMode, LevelController::get_Instance().mode) != 0);
        return !fits || PlayerSkillSet::Has(each.id) || PlayerSkillSet::IsUseless(each.id) ||
               (TakesHealth() && IsSoldAtALoss(*row));
    });
    return DrawEach(pool, count);
}

static std::vector<int> DrawAny(const std::vector<WeightedId>& entries, int count) {
    std::vector<int> ids;
    for (int i = 0; i < count; ++i)
        if (const WeightedId* drawn = RandomUtil::WeightedChoice(entries)) ids.push_back(drawn->id);
    return ids;
}

std::vector<int> RoomEntryRow::DrawItems(int count) const { return DrawAny(items, count); }

std::vector<int> RoomEntryRow::DrawTieredItems(int count) const {
    std::vector<int> ids = DrawAny(tieredItems, count);
    const int tier = GameDataManager::GetPlayerLevel() / 10;
    for (int& id : ids) id = id % 100 + 100 * tier;
    return ids;
}

LevelDrop::Kind RoomEntryRow::DrawKind() const {
    const LevelDrop* drawn = RandomUtil::WeightedChoice(dropKinds);
    return drawn ? drawn->kind : LevelDrop::Ability;
}

bool RoomEntryRow::DrawFlag() const {
    const WeightedId* drawn = RandomUtil::WeightedChoice(flags);
    return drawn && drawn->id == 1;
}

// The first boss ever is followed by a pact, and where a room has no event of its own, the stranger has a gift.
constexpr int firstPact = 7, usualEvent = 10103;

static int DrawEvent(const LevelController& run) {
    const bool cancelsPacts = PlayerSkillSet::HasPositive(Skills::curseBreaker);  // also one that he has paid for
    if (run.IsBossRoom() && !cancelsPacts && !SaveStore::Load<bool>(SaveKeys::firstPactOffered)) {
        SaveStore::Save(SaveKeys::firstPactOffered, true);
        return firstPact;
    }
    std::vector<WeightedId> events = run.currentRoom->entries;
    const auto leaveOut = [&](RoomEvent event) {
        std::erase_if(events, [=](const auto& each) { return DataTable<RoomEntryRow>::Need(each.id).event == event; });
    };
    if (GameDataManager::get_Instance().levelRewardsOff) leaveOut(RoomEvent::GemTrade);
    if (cancelsPacts) leaveOut(RoomEvent::Pact);
    const WeightedId* drawn = RandomUtil::WeightedChoice(events);
    return drawn ? drawn->id : usualEvent;
}

PanelId LevelDropTable::EnterRoom() {
    static const std::map<RoomEvent, PanelId> panels = {
        {RoomEvent::Wheel, PanelId::Wheel},         {RoomEvent::HealthTrade, PanelId::DropChoice},
        {RoomEvent::Gift, PanelId::ChestEvent},     {RoomEvent::SideDoor, PanelId::RoomChoice},
        {RoomEvent::Cards, PanelId::SkillCard},     {RoomEvent::Altar, PanelId::HealthAltar},
        {RoomEvent::Pact, PanelId::SkillOffer},     {RoomEvent::SkillTrade, PanelId::ChestEvent},
        {RoomEvent::GemTrade, PanelId::DropChoice},
    };
    LevelController& run = LevelController::get_Instance();
    if (run.eventId == 0) run.eventId = DrawEvent(run);
    Analytics::LogEvent("room_event", run.eventId);
    return panels.at(GetLevelRow().event);
}

const RoomEntryRow& LevelDropTable::GetLevelRow() {
    const int event = LevelController::get_Instance().eventId;
    return DataTable<RoomEntryRow>::Need(event != 0 ? event : usualEvent);
}

int LevelDropTable::RoomBehindSideDoor() {
    if (const int room = GetLevelRow().eventValue) return room;
    const LevelController& run = LevelController::get_Instance();
    std::vector<int> rooms;
    for (const auto& [id, room] : DataTable<RoomConfig>::get_Rows())
        if (room.kind == RoomKind::Reward && room.chapter == run.chapterId && room.levelRange.at(0) <= run.level + 1 &&
            run.level < room.levelRange.at(1))
            rooms.push_back(id);
    return RandomUtil::RandomElement(rooms);
}

std::vector<LevelDrop> LevelDropTable::BuildLevelDrops() {
    const RoomEntryRow& row = GetLevelRow();
    const int hero = Hero().heroKind;
    std::vector<LevelDrop> drops;
    const bool isFreeReplay = GameDataManager::get_Instance().levelRewardsOff;
    for (LevelDrop each : row.dropKinds) {
        const bool isLoot = each.kind != LevelDrop::Ability && each.kind != LevelDrop::Skill;
        if (isFreeReplay && isLoot) each.kind = LevelDrop::Ability, each.count = 1;
        std::vector<int> ids{each.kind};
        if (each.kind == LevelDrop::Ability) ids = row.DrawAbilities(hero, 1);
        if (each.kind == LevelDrop::Skill) ids = row.DrawSkills(hero, SkillRow::Boon, 1);
        if (each.kind == LevelDrop::Item) ids = row.DrawItems(1);
        if (each.kind == LevelDrop::Equipment) ids = row.DrawTieredItems(1);
        if (ids.empty()) continue;  // none of that kind is left
        each.id = ids[0];
        drops.push_back(each);
    }
    return drops;
}
