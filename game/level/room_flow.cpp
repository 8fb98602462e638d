#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "engine/picture/room.h"
#include "engine/scene/prefab.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/names.h"
#include "game/core/sound_manager.h"
#include "game/framework/event_bus.h"
#include "game/level/level_drop_table.h"
#include "game/level/names.h"
#include "game/progress/game_data_manager.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/services/analytics.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"

#include <algorithm>

// From room to room.

// What passes through what.
static constexpr std::pair<int, unsigned> strangers[] = {
    {Layers::walker, LayerMask(Layers::exit)},
    {Layers::flyer, LayerMask(Layers::exit, Layers::water, Layers::obstacle, Layers::walker)},
    {Layers::heroShot, LayerMask(Layers::exit, Layers::water, Layers::hero, Layers::heroShot, Layers::groundZone)},
    {Layers::monsterShot, LayerMask(Layers::exit, Layers::water, Layers::walker, Layers::flyer, Layers::heroShot,
                                    Layers::monsterShot, Layers::groundZone)},
    {Layers::heroFreeShot,
     LayerMask(Layers::exit, Layers::water, Layers::hero, Layers::heroShot, Layers::heroFreeShot, Layers::monsterShot,
               Layers::freeShot, Layers::groundZone, Layers::wall, Layers::obstacle)},
    {Layers::shotSink,
     LayerMask(Layers::exit, Layers::water, Layers::walker, Layers::flyer, Layers::hero, Layers::heroShot,
               Layers::heroFreeShot, Layers::wall, Layers::obstacle, Layers::groundZone)},
    {Layers::freeShot,
     LayerMask(Layers::exit, Layers::water, Layers::walker, Layers::flyer, Layers::heroShot, Layers::monsterShot,
               Layers::freeShot, Layers::groundZone, Layers::wall, Layers::obstacle)},
};

void LevelController::SetUp() {
    DataTable<RoomConfig>::Load("rooms");
    DataTable<RoomEntryRow>::Load("room_events");
    Service<Assets>().LoadInto(levelData, "tables/level_data.json");
    for (const auto& [one, others] : strangers)
        for (int other = 0; other < 32; ++other)
            if (others & LayerMask(other)) Service<Physics>().IgnoreLayers(one, other);
}

static void OpenPanelSoon(PanelId panel, float seconds) {  // unless the room is left before
    Tweens::Start(GameRoot::get_Instance().levelObject).Interval(seconds).Callback([panel] {
        PanelManager::PushPanel(panel);
    });
}

static void AskForJump(const LevelController& run) {
    if (run.mode == GameMode::Endless && run.IsGateHeld()) OpenPanelSoon(PanelId::LevelJump, 1.5f);
}

// The stargazer begins with one of four.
static void AskForElement(const LevelController& run) {
    if (Hero().heroKind != HeroId::Stargazer || run.level > 0) return;
    const auto isSign = [](const auto& owned) {
        const AbilityRow* row = DataTable<AbilityRow>::Get(owned.first);
        return row && row->step > 0;
    };
    if (std::ranges::none_of(ItemEffects::get_Instance().counts, isSign)) OpenPanelSoon(PanelId::FirstElement, 0.5f);
}

void LevelController::StartLevel(int chapter) {
    mode = GameRoot::get_Instance().mode;
    chapterId = mode == GameMode::Endless ? 1 : chapter;
    NextRoom();
    AskForJump(*this);
    AskForElement(*this);
    if (isIntroduction) return;
    if (GameDataManager::HasFlag(Opened::StartAbility)) {  // as if there were a level before the first
        Hero().experience.pickedLevel = 0;
        Hero().experience.levelUpPending = true;
        Hero().experience.PlayLevelUp();
    }
    if (GameDataManager::HasFlag(Opened::Stranger) && mode != GameMode::Endless && roomFinished)
        SpawnRoomReward(RoomReward::Stranger);
}

void LevelController::LoadProgress() {
    currentRoom = DataTable<RoomConfig>::Get(roomId);
    if (!currentRoom) return NextRoom();
    EnterRoom(false);
    for (const RoomReward each : waiting) PlaceReward(each, false);
    if (met != RoomReward::None) Meet(met);
    AskForJump(*this);
    AskForElement(*this);
    EventBus::Send(Events::choiceDue);  // one may have been open when the game was closed
}

void LevelController::NextRoom() {
    lastRoom = *this;
    waiting.clear();
    const bool isSentBack = mode == GameMode::Endless && forcedNextRoom != 0;  // there are no side doors
    if (!ChooseRoom())
        Log(fmt::format("tables/rooms.json has no room {} for chapter {} in mode {}", level, chapterId,
                        MemberName(mode)));
    DrawOffers();
    // After a restart, the gate leads to the same room again, under the same modifiers.
    lastRoom.forcedNextRoom = roomId;
    lastRoom.offers = offers, lastRoom.offerLevel = offerLevel;
    Analytics::LogEvent("room", static_cast<int>(mode), chapterId, level, GameDataManager::CountStarts());

    if (std::exchange(grantSkippedExperience, false))
        Hero().experience.AddExperience(0, 54.0f * static_cast<float>(level - lastFinishedLevel - 1));
    if (mode == GameMode::Endless && !isSentBack) PlayerSkillSet::TickTimedSkills();
    EnterRoom(true);
    if (offerLevel == level) OpenPanelSoon(PanelId::RunAbilities, 0.3f);
    if (currentRoom->kind != RoomKind::Special) return;
    SpawnRoomReward(RoomReward::Stranger);
    SpawnRoomReward(RoomReward::Charms);
}

static std::string PrefabOf(const RoomConfig& room) {
    const std::string map = fmt::format(Prefabs::room, room.map);
    const bool isThere = Service<Assets>().Has(map);  // newer rooms may have a map of a newer program
    if (!isThere) Log(fmt::format("tables/rooms.json: {}.map: there is no {}", room.id, map));
    return isThere ? map : fmt::format(Prefabs::room, RoomConfig().map);
}

void LevelController::EnterRoom(bool newEntry) {
    GameRoot& root = GameRoot::get_Instance();
    if (root.levelObject) root.levelObject->gameObject.DestroyNow();
    for (const Ref<Unit>& each : std::exchange(EntityList::get_Instance().units, {}))
        if (each) each->gameObject.Destroy();  // a developer has left in the middle of a fight
    roomFinished = !newEntry || !currentRoom->HasFight();
    isLeaving = false;
    roomDrops.clear();
    blockers.clear();
    if (newEntry && mode != GameMode::Endless) {
        Analytics::LevelStart(NameOfRoom());
        if (roomFinished) Analytics::LevelFinish(NameOfRoom());  // with nobody to fight
    }

    PlayerController& hero = Hero();
    hero.pickupMagnet = false;
    hero.experience.ResetRoomCounters();
    hero.transform.SetPosition(BoardBuilder::CellToWorld({1, BoardBuilder::columns / 2}));
    GameObject& object = Spawn(PrefabOf(*currentRoom));
    root.levelObject = object.Get<BoardBuilder>();
    const std::string theme = root.levelObject->Adapt(*currentRoom, chapterId).theme;
    root.levelObject->Setup(*currentRoom, newEntry);
    SoundManager::SetMusicClip(IsBossRoom() ? Sounds::bossMusic : fmt::format(Sounds::music, theme));
    luck = {};
    LookAhead();
}

void LevelController::LookAhead() {
    if (IsLastRoom() && !isIntroduction) return;
    const RunState now = *this;
    const RoomConfig* const here = currentRoom;
    Guard(nullptr, "LookAhead", [&] {
        if (IsLastRoom()) {  // of the introduction: the chapter begins
            static_cast<RunState&>(*this) = {};
            mode = now.mode, chapterId = now.chapterId;
        }
        ChooseRoom();
        GameObject behindGate("");
        behindGate.SetActive(false);  // nobody wakes
        ApplyPrefab(behindGate, PrefabOf(*currentRoom));
        GameRoot::get_Instance().levelObject->gameObject.Get<Room>()->next =
            behindGate.Get<BoardBuilder>()->Adapt(*currentRoom, chapterId);
    });
    static_cast<RunState&>(*this) = now;
    currentRoom = here;
}

// Hard and Heroic runs begin with one and two of them; endless play changes them with each chapter, once it is serious.
void LevelController::DrawOffers() {
    int count = level == 0 && mode == GameMode::Hard ? 1 : level == 0 && mode == GameMode::Heroic ? 2 : 0;
    if (mode == GameMode::Endless && level > 100 && level % roomsPerChapter == 1) count = std::min(level / 100, 3);
    if (count == 0 || isIntroduction || std::exchange(offerLevel, level) == level) return;
    offers = EntityList::PickModifiers(count);
}

// The last chest, and whoever has come far in endless play may jump ahead: panel 33 opens the gate then.
bool LevelController::IsGateHeld() const {
    const bool asksForJump =
        mode == GameMode::Endless && !isIntroduction && level == 0 && pendingJumpLevel == 0 &&
        Shortcuts::GetOrDefault(GameDataManager::get_Instance().bestValues.Value(), Hero().heroKind) >= 50;
    return asksForJump || std::ranges::count(waiting, RoomReward::TreasureChest) > 0;
}

int LevelController::StageOfLevel(int room) {
    int stage = 1;
    for (int rooms = 20; rooms < room; rooms += 5) room -= rooms, ++stage;
    return stage;
}

void LevelController::ResetRoomObjects() {
    for (const Ref<Unit>& each : std::vector(EntityList::get_Instance().units))
        if (each) each->TakeHit({.lethal = true});
    Hero().transform.SetPosition(BoardBuilder::get_Instance().RowPosition(1));
}

void LevelController::SetLevelAndRoll(int room) {
    level = room - 1;
    chapterSequence.clear();  // NextRoom finds the chapter to which the room belongs
}

// In the harder modes the same monsters come in later steps of their strength.
static int MonsterFor(int id, GameMode mode) {
    constexpr int stepsFurther[] = {0, 0, 3, 6};
    const int stronger = id + 1000 * stepsFurther[static_cast<int>(mode)];
    return DataTable<MonsterRow>::Get(stronger) ? stronger : id;
}

void LevelController::SpawnRoomMonsters() {
    BoardBuilder& board = BoardBuilder::get_Instance();
    const auto& points = board.spawnPointSets.at(currentRoom->layout - 1);
    const auto& monsters = currentRoom->bossGroups.at(currentRoom->layout - 1);
    float delay = 0.5f;  // until the room can be seen
    for (std::size_t i = 0; i < monsters.size(); ++i)
        if (monsters[i] != 0)
            Guard(nullptr, "SpawnRoomMonsters", [&] {
                const int id = MonsterFor(monsters[i], MonsterMode());
                Monster& monster = *EntityList::get_Instance().Spawn(id, points.at(i)).Get<Monster>();
                monster.AppearAfter(delay, monster.IsBoss() ? States::arrive : States::appear);
                delay += 0.2f;
            });
}
