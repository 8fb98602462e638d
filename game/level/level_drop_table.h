#pragma once

#include "game/combat/run/player_skill_set.h"
#include "game/run/run_rows.h"
#include "game/run/run_state.h"

enum class PanelId : int;

// What the stranger of a room may have with him.
enum class RoomEvent {
    None,
    Wheel,
    HealthTrade,  // skills and abilities, paid with maximum health
    Gift,         // an ability
    SideDoor,     // to a harder room with a skill in it
    Cards,
    Altar,
    Pact,
    SkillTrade = 9,  // one for gems
    GemTrade,        // gear and materials
};

// A room's event: tables/room_events.json. It draws from its lists; an empty one means all that there is.
struct RoomEntryRow : ConfigRow {
    RoomEvent event = RoomEvent::Gift;
    int eventValue = 0;  // of a side door: the room behind it; 0: one that the chapter has for it
    std::vector<WeightedId> abilities, skills;
    std::vector<WeightedId> items;        // EquipSlot: what raises its gear
    std::vector<WeightedId> tieredItems;  // gear of the first tier; the player's level raises it
    std::vector<LevelDrop> dropKinds;     // without ids
    std::vector<WeightedId> flags;        // id 1: something special

    bool TakesHealth() const { return event == RoomEvent::HealthTrade || event == RoomEvent::Altar; }

    // At most this many, each only once. Whoever pays with health gets nothing that brings less health than it costs.
    // Ability 1 fills the gaps for everybody else. `skillsBeside` are sold together with them.
    std::vector<int> DrawAbilities(int heroKind, int count, const std::vector<int>& skillsBeside = {}) const;
    std::vector<int> DrawSkills(int heroKind, int kind, int count) const;  // SkillRow::Kind; 0: any
    // These may come again and again.
    std::vector<int> DrawItems(int count) const;
    std::vector<int> DrawTieredItems(int count) const;
    LevelDrop::Kind DrawKind() const;
    bool DrawFlag() const;
};

// What goes on between the hero and the stranger. Its panels ask here for all that they offer.
class LevelDropTable {
public:
    static PanelId EnterRoom();                // begins the event, or goes on with it after a restart
    static const RoomEntryRow& GetLevelRow();  // of the event that goes on, or of the room
    static int RoomBehindSideDoor();
    static std::vector<LevelDrop> BuildLevelDrops();
};
