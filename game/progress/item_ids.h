#pragma once

// The player's items, and what else he counts. His save, tables/items.json and texts/items.json have these numbers, and
// other assets these names.
namespace ItemIds {
enum Item : int {
    None,
    Ticket,
    LampOil,
    Thread,
    Bead,
    Felt,
    Wick,
    Scroll,
    Die,
    Plank,
    Lace,
    Meeple,
    Coins = 101,
    Gems,
    Energy,
    AnyMaterial = 117  // only in rewards: a mixture of what raises gear
};
constexpr int format_as(Item item) { return item; }  // for fmt

constexpr int materials[] = {LampOil, Thread, Bead, Felt, Plank, Lace};  // that raise gear, by its slot
}
