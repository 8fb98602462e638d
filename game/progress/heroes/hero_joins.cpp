#include "game/progress/heroes/hero_joins.h"
#include "game/data/player/counter_store.h"
#include "game/framework/trusted_clock.h"
#include "game/progress/game_data_manager.h"

static constexpr auto announced = "hero_joins_announced";
static constexpr auto answers = "hero_joins";  // of today

int HeroJoins::GetNext() {
    for (const int hero : {HeroId::Squire, HeroId::Smith})
        if (!GameDataManager::HasIdInList(hero)) return hero;
    return 0;
}

std::optional<int> HeroJoins::DaysUntil(int hero) {
    if (GameDataManager::HasIdInList(hero) || (hero != HeroId::Squire && hero != HeroId::Smith)) return {};
    return (ComesToday() ? 0 : 1) + (hero == GetNext() ? 0 : 1);
}

bool HeroJoins::HasNews() {
    return GetNext() && GameDataManager::CountStarts() > 0 && TrustedClock::IsSynced() &&
           CounterStore::Get(answers) == 0;
}

bool HeroJoins::ComesToday() { return SaveStore::Load<bool>(announced) && CounterStore::Get(answers) == 0; }

bool HeroJoins::Answer(int hero) {
    const bool comes = ComesToday();
    SaveStore::Save(announced, true);
    CounterStore::Add(answers, 1);
    return comes && GameDataManager::UnlockRecord(hero);
}
