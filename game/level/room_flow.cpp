#include "engine/base/random.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "engine/picture/room.h"
#include "engine/scene/prefab.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/shots/explosive.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/effects/camera_shake.h"
#include "game/core/effects/effect_player.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/names.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/framework/event_bus.h"
#include "game/level/names.h"
#include "game/progress/day_counter_keys.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"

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
    {Layers::freeShot,
     LayerMask(Layers::exit, Layers::water, Layers::walker, Layers::flyer, Layers::heroShot, Layers::monsterShot,
               Layers::freeShot, Layers::groundZone, Layers::wall, Layers::obstacle)},
};

void LevelController::SetUp() {
    DataTable<RoomConfig>::Load("rooms");
    for (const auto& [one, others] : strangers)
        for (int other = 0; other < 32; ++other)
            if (others & LayerMask(other)) Service<Physics>().IgnoreLayers(one, other);
}

void LevelController::StartLevel(int chapter) {
    mode = GameRoot::get_Instance().mode;
    chapterId = chapter;
    level = -1;
    NextRoom();
}

void LevelController::LoadProgress() {
    currentRoom = DataTable<RoomConfig>::Get(roomId);
    if (currentRoom) EnterRoom(false);
    else NextRoom();
}

void LevelController::NextRoom() {
    lastRoom = *this;
    ++level;
    ChooseRoom();
    roomId = currentRoom->id;
    EnterRoom(true);
}

void LevelController::EnterRoom(bool newEntry) {
    GameRoot& root = GameRoot::get_Instance();
    if (root.levelObject) root.levelObject->gameObject.DestroyNow();
    EntityList::get_Instance().units.clear();
    roomFinished = !newEntry || !currentRoom->HasFight();
    roomDrops.clear();
    if (currentRoom->HasFight())
        roomCoins = ((7 - std::min(6, level / 10)) * 5 + Service<Random>().Range(0, 11)) * (IsBossRoom() ? 2 : 1);

    PlayerController& hero = Hero();
    hero.pickupMagnet = false;
    hero.transform.SetPosition(BoardBuilder::CellToWorld({1, BoardBuilder::columns / 2}));
    root.levelObject = Spawn(fmt::format(Prefabs::room, currentRoom->prefabNumber)).Get<BoardBuilder>();
    root.levelObject->Setup(*currentRoom, newEntry);
    const std::string& theme = root.levelObject->gameObject.Get<Room>()->theme;
    SoundManager::SetMusicClip(IsBossRoom() ? Sounds::bossMusic : fmt::format(Sounds::music, theme));
}

// Any room of the chapter, but not the same twice in a row.
void LevelController::ChooseRoom() {
    std::vector<const RoomConfig*> rooms;
    for (const auto& [id, room] : DataTable<RoomConfig>::get_Rows())
        if (room.chapter == chapterId && &room != currentRoom) rooms.push_back(&room);
    currentRoom = Service<Random>().Pick(rooms);
}

void LevelController::SpawnRoomMonsters() {
    const auto& points = BoardBuilder::get_Instance().spawnPointSets.at(currentRoom->layout - 1);
    const auto& monsters = currentRoom->bossGroups.at(currentRoom->layout - 1);
    float delay = 0.5f;  // until the room can be seen
    for (std::size_t i = 0; i < monsters.size(); ++i)
        if (monsters[i] != 0)
            Guard(nullptr, "SpawnRoomMonsters", [&] {
                GameObject& monster = EntityList::get_Instance().Spawn(monsters[i], points.at(i));
                monster.Get<Monster>()->AppearAfter(delay, States::appear);
                delay += 0.2f;
            });
    if (IsBossRoom()) AnnounceBosses();
}

void LevelController::AnnounceBosses() {
    EventBus::Send(Events::bossHealth);
    GameRoot::get_Instance().camera->Shake(1);
    for (const Ref<Unit>& each : EntityList::get_Instance().units)
        if (each->IsBoss()) EffectPlayer::SpawnAndPlay(Effects::bossEntrance, each->transform.Position());
}

void LevelController::OnRoomCleared() {
    if (!roomFinished && EntityList::get_Instance().Find() == 0) FinishRoom();
}

// What burns within the hero, and what lies about.
static void EndLastingHarm() {
    for (const EffectKind each : {EffectKind::Burn, EffectKind::Poison}) Hero().RemoveStatus(each);
    for (const auto& each : PooledEffectGroup::get_Instance().effectHolder->GetAllInChildren<DamageZone>(false))
        if (each->targetTag == Tags::hero) ObjectPool::Recycle(each->gameObject);
    for (const auto& each : PooledEffectGroup::get_Instance().effectHolder->GetAllInChildren<Explosive>(false))
        ObjectPool::Recycle(each->gameObject);
}

void LevelController::FinishRoom() {
    roomFinished = true;
    EndLastingHarm();
    Hero().pickupMagnet = true;
    DayCounterKeys::Add(Counter::LevelsCleared);
    BoardBuilder& board = BoardBuilder::get_Instance();
    Tweens::Start(board).Unscaled().Interval(0.2f).Callback([&board] { board.OpenExit(); });
}

void LevelController::GrantRoomReward(const Drops& last) {
    const LevelRow* chapter = DataTable<LevelRow>::Get(chapterId);
    roomExperience = chapter ? chapter->roomExperience : 0;
    if (IsBossRoom() && mode != Mode::Endless) roomExperience *= 2;
    if (last.kind == DropKind::Coin) Hero().experience.AddExperience(0, static_cast<float>(roomExperience));
}
