#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "engine/scene/prefab.h"
#include "game/core/effects/effect_player.h"
#include "game/core/sound_manager.h"
#include "game/data/player/counter_store.h"
#include "game/level/level_drop_table.h"
#include "game/level/level_exit_trigger.h"
#include "game/level/names.h"
#include "game/level/room_trigger.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/run/board_builder.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"

#include <fmt/format.h>

// Who comes when a room is cleared, and what happens when the hero touches them.

// A table of charms is for those who have finished a chapter, and comes once in a run.
static bool MayBringCharms(const LevelController& run) {
    const BestProgressRecord& best = ConfigTableLoader::GetBestProgress(GameMode::Adventure);
    const bool hasFinishedOne = best.level > 1 || best.stage >= ConfigTableLoader::GetStageCount(1);
    return hasFinishedOne && (run.mode == GameMode::Endless || !run.hadCharms);
}

// A teapot is for those who know the game a little. It comes three times a day, and once in a run.
static bool MayBringTeapot(const LevelController& run) {
    if (GameDataManager::CountStarts() < 4 || CounterStore::Get(SaveKeys::teapots) > 2) return false;
    return run.mode == GameMode::Endless || (run.level <= 40 && !run.hadTeapot);
}

void LevelController::SpawnRoomReward(RoomReward reward) {
    const bool isGift = currentRoom->kind == RoomKind::Special;  // there the table stands in any case
    if (reward == RoomReward::Charms && !isGift) {
        if (!MayBringCharms(*this)) return;
        hadCharms = true;
    }
    if (reward == RoomReward::Teapot) {
        if (!MayBringTeapot(*this)) return;
        hadTeapot = true;
        CounterStore::Add(SaveKeys::teapots, 1);
    }
    waiting.push_back(reward);
    PlaceReward(reward, true);
}

// In front of the gate; a second one beside the first.
static Vec3 PlaceFor(std::size_t number) {
    const BoardBuilder& board = BoardBuilder::get_Instance();
    const int column = BoardBuilder::columns / 2 + (number % 2 == 0 ? -2 : 2);
    return board.FirmGroundBy(BoardBuilder::CellToWorld({board.rows - 4, column}));
}

void LevelController::PlaceReward(RoomReward reward, bool isNew) {
    GameObject& object =
        Spawn(fmt::format(Prefabs::guest, MemberName(reward)), BoardBuilder::get_Instance().gameObject);
    object.Get<RoomTrigger>()->kind = reward;
    const Vec3 place = PlaceFor(blockers.size());
    object.transform.SetPosition(place);
    blockers.push_back(object);
    if (!isNew) return;
    const auto collider = object.Get<Collider>();
    collider->SetEnabled(false);  // nobody is met in the air
    object.transform.SetPosition(place + Vec3(0, 8, 0));
    Tweens::Start(object).Append(MoveTo(object, place).In(0.5f).With(Ease::InQuad)).Callback([collider, place] {
        collider->SetEnabled(true);
        EffectPlayer::PlayAtPosition(UnitEffectKind::Appear, place);
        SoundManager::PlaySound(Sounds::arrival);
    });
}

void RoomTrigger::OnTriggerEnter(Collider& other) {
    LevelController& run = LevelController::get_Instance();
    if (other.gameObject.tag == Tags::hero && run.met == RoomReward::None) run.Meet(kind);
}

// Its coins belong to the run already.
static void OpenChest() {
    for (const auto& each : BoardBuilder::get_Instance().gameObject.GetAllInChildren<RoomTrigger>()) {
        if (each->kind != RoomReward::TreasureChest) continue;
        each->gameObject.GetInChildren<Figure>()->pose = Poses::open;
        EffectPlayer::SpawnAndPlay(Effects::treasure, each->transform.Position());
        SoundManager::PlaySound(Sounds::chest);
    }
}

// The others leave. Until the panel closes, a restart opens it again.
void LevelController::Meet(RoomReward reward) {
    SoundManager::PlaySound(Sounds::meeting);
    ReleaseColliders();
    if (reward == RoomReward::Portal) return LevelExitTrigger::LeaveRoom();
    met = reward;
    const PanelId panel = reward == RoomReward::Stranger        ? LevelDropTable::EnterRoom()
                          : reward == RoomReward::TreasureChest ? PanelId::RewardDouble
                                                                : PanelId::RoomReward;
    const auto goOn = [this, reward] {
        EndMeeting();
        if (reward != RoomReward::TreasureChest) return;
        OpenChest();
        BoardBuilder::get_Instance().OpenExit();
    };
    PanelManager::PushPanel(panel).whenClosed = goOn;
}

void LevelController::ReleaseColliders() {
    std::erase_if(waiting, [](RoomReward each) { return each != RoomReward::Portal; });
    for (const Ref<GameObject>& each : std::exchange(blockers, {})) {
        if (!each || each->Get<RoomTrigger>()->kind == RoomReward::Portal) continue;
        each->Get<Collider>()->SetEnabled(false);
        if (each->Get<RoomTrigger>()->kind == RoomReward::TreasureChest) continue;  // it will open
        const Vec3 thin = each->transform.localScale * Vec3(0.1f, 1, 0.1f);
        Tweens::Start(each)
            .Interval(0.1f)
            .Append(RotateTo(each, {0, 0, 30}).In(0.15f))
            .Join(ScaleTo(each, thin).In(0.06f))
            .Callback([each] { each->Destroy(); });
    }
}
