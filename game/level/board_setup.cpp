#include "engine/base/log.h"
#include "engine/motion/tweens.h"
#include "engine/physics/navigation.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "engine/picture/room.h"
#include "engine/scene/prefab.h"
#include "engine/ui/ui.h"
#include "game/core/effects/effect_player.h"
#include "game/core/names.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/level/fall_zone.h"
#include "game/level/names.h"
#include "game/level/trap_hazard.h"
#include "game/run/board_builder.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"
#include "game/services/analytics.h"

#include <fmt/format.h>

#include <cstring>

// Building a room from its map.

// A map is written by hand, so whatever is wrong in it is told, and the room can be played.
void BoardBuilder::CheckMap() {
    for (std::size_t i = 0; i < map.size(); ++i) {
        std::string& row = map[i];
        if (row.size() != columns)
            Log(fmt::format("{}: row {} of the map has {} signs instead of {}", Describe(), i + 1, row.size(),
                            columns));
        row.resize(columns, '.');
        for (const char sign : row)
            if (!std::strchr(".~=123456789", sign) && !obstacles.Find({sign}) && !traps.Find({sign}))
                Log(fmt::format("{}: row {} of the map has {}, which stands for nothing", Describe(), i + 1, sign));
    }
}

void BoardBuilder::CheckWay() const {
    NavBoard& board = Service<NavBoard>();
    const Vec3 gate = RowPosition(1);
    Vec3 place = CellToWorld({1, columns / 2});
    for (int corners = 0; corners < 50 && place != gate && board.IsFree(place); ++corners)
        place = board.NextCorner(place, gate, 1);
    if (place != gate || !board.IsFree(gate)) Log(fmt::format("{}: no way leads to the gate", Describe()));
}

void BoardBuilder::Setup(const RoomConfig& room, bool newEntry) {
    CheckMap();
    rows = static_cast<int>(map.size());
    Service<NavBoard>().Lay(
        {.origin = CellToWorld({0, 0}), .width = cellSize, .depth = cellDepth, .columns = columns, .rows = rows});
    BuildWalls();
    BuildCells();
    BuildTraps();
    CheckWay();
    ReadSpawnPoints();
    PlaceLevelObjects(room);
    if (const std::string* effect = ambientEffects.Find(gameObject.Get<Room>()->theme)) Spawn(*effect, gameObject);
    ShowFloorSign();
    LevelController& controller = LevelController::get_Instance();
    if (newEntry && room.HasFight()) Guard(this, "monsters", [&] { controller.SpawnRoomMonsters(); });
    else {
        TrapHazard::RestAll(gameObject);
        if (!controller.IsGateHeld()) OpenExit();
    }
}

void BoardBuilder::Update() {
    LevelController& run = LevelController::get_Instance();
    if (run.IsFight()) run.OnRoomCleared();
}

const RoomLook& BoardBuilder::Adapt(const RoomConfig& room, int chapter) {
    if (room.mirrored)
        for (std::string& row : map) std::ranges::reverse(row);
    RoomLook& look = *gameObject.Get<Room>();
    const LevelRow* row = DataTable<LevelRow>::Get(chapter);
    if (row && !row->theme.empty()) look.theme = row->theme;
    look.cells = Ground();
    return look;
}

std::vector<std::string> BoardBuilder::Ground() const {
    std::vector<std::string> cells = map;
    for (std::string& row : cells)
        for (char& sign : row)
            if (sign != '~' && sign != '=') sign = '.';
    return cells;
}

// Walls are thick, since shots are fast.
void BoardBuilder::BuildWalls() {
    const float near = -cellDepth / 2, far = near + rows * cellDepth, middle = (near + far) / 2;
    const auto add = [&](const char* name, Vec3 center, Vec3 size) -> GameObject& {
        GameObject& wall = gameObject.AddChild(name);
        wall.tag = Tags::wall;
        wall.transform.localPosition = center;
        wall.Add<BoxCollider>().size = size;
        return wall;
    };
    add("Near", {0, 0, near - 10}, {46, 12, 20});
    add("Left", {-21, 0, middle}, {20, 12, far - near + 40});
    add("Right", {21, 0, middle}, {20, 12, far - near + 40});
    add("FarLeft", {-11, 0, far + 10}, {16, 12, 20});
    add("FarRight", {11, 0, far + 10}, {16, 12, 20});
    door = add("Door", {0, 0, far + 10}, {14, 12, 20});
}

void BoardBuilder::BuildCells() {
    const auto addBlock = [this](const char* prefab, Cell cell) -> GameObject& {
        GameObject& block = Spawn(prefab, gameObject);
        block.transform.localPosition = CellToWorld(cell);
        Service<NavBoard>().Block(cell.column, cell.row);
        return block;
    };
    const Figures* ofTheme = themeObstacles.Find(gameObject.Get<Room>()->theme);
    const auto findObstacle = [&](char sign) {
        const std::string* figure = ofTheme ? ofTheme->Find({sign}) : nullptr;
        return figure ? figure : obstacles.Find({sign});
    };
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const char sign = map[rows - 1 - row].at(column);
            if (sign == '~') addBlock(Prefabs::water, {row, column});
            if (const std::string* figure = findObstacle(sign))
                addBlock(Prefabs::obstacle, {row, column}).GetInChildren<Figure>()->recipe = *figure;
        }
}

void BoardBuilder::BuildTraps() {
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const std::string* prefab = traps.Find({map[rows - 1 - row].at(column)});
            if (!prefab) continue;
            GameObject& trap = Spawn(*prefab, gameObject);
            trap.transform.localPosition = CellToWorld({row, column});
            trapPlaces.push_back(CellToWorld({row, column}));
            if (trap.Get<FallZone>()) Service<NavBoard>().Block(column, row);
            for (const auto& each : trap.GetAllInChildren<TrapHazard>())  // as fast on a short way as from wall to wall
                each->moveDuration *= std::abs(trap.transform.localPosition.x) / CellToWorld({0, columns - 1}).x;
        }
}

void BoardBuilder::ReadSpawnPoints() {
    spawnPointSets.clear();
    for (const std::string& layout : layouts) {
        auto& points = spawnPointSets.emplace_back();
        for (const char sign : layout)
            for (int row = 0; row < rows; ++row)
                if (const auto column = map[rows - 1 - row].find(sign); column != std::string::npos)
                    points.push_back(CellToWorld({row, static_cast<int>(column)}));
        if (points.size() != layout.size())
            Log(fmt::format("{}: layout {}: not every digit stands once on the map", Describe(), layout));
    }
}

void BoardBuilder::PlaceLevelObjects(const RoomConfig& room) {
    const auto* objects = LevelController::get_Instance().levelData.Find(room.map);
    if (!objects || !room.showFloorDecor) return;
    GameObject& decor = gameObject.AddChild("Decor");
    for (const LevelDataEntry& each : *objects) {
        GameObject& object = decor.AddChild("Object");
        ApplyPrefab(object, each);
        if (room.mirrored) object.transform.localPosition.x *= -1;
    }
}

// Beside the gate: the room's number, or the boss who waits behind it. On the floor: how a new hero is played.
void BoardBuilder::ShowFloorSign() {
    const LevelController& run = LevelController::get_Instance();
    const int level = run.level, interval = LevelController::bossInterval;
    if (const auto words = gameObject.Find(Parts::words); words && run.isIntroduction) {
        words->SetActive(true);
        words->Get<Text>()->text = Localization::Get(fmt::format(Texts::introduction, run.roomId));
        Analytics::LogSceneEvent(fmt::format("introduction_{}", level));
    }
    const auto sign = gameObject.Find(Parts::sign);
    if (!sign) return;
    const bool isBeforeBoss = level % interval == interval - 1;
    sign->SetActive(level > 0);
    sign->Find(Parts::signBoss)->SetActive(isBeforeBoss);
    const auto number = sign->Find(Parts::signNumber)->Get<Text>();
    number->gameObject.SetActive(!isBeforeBoss);
    number->text = std::to_string(level);
}

void BoardBuilder::OpenExit() {
    LevelController& controller = LevelController::get_Instance();
    door->SetActive(false);
    Room& room = *gameObject.Get<Room>();
    Tweens::Start(this).Append(ValueTo(Ref(room), &Room::gateOpen, 1.0f).In(0.6f));
    if (const auto lock = gameObject.Find(Parts::lock)) lock->SetActive(false);
    if (const auto light = gameObject.Find(Parts::gateLight)) light->SetActive(true);
    if (controller.isIntroduction && controller.currentRoom->HasFight())  // it has been learnt
        Tweens::Start(this).Append(FadeTo(gameObject.Find(Parts::words)->Get<Graphic>(), 0).In(0.4f));
    if (controller.level >= 1) SoundManager::PlaySound(Sounds::exitOpens);
}

void BoardBuilder::FreeCellAt(GameObject& obstacle) {
    const Vec3 place = obstacle.transform.Position();
    if (const auto cell = CellAt(place)) Service<NavBoard>().Block(cell->column, cell->row, false);
    EffectPlayer::SpawnAndPlay(Effects::obstacle, place);
    obstacle.Destroy();
}
