#include "game/progress/heroes/hero_guests.h"
#include "game/progress/game_data_manager.h"

namespace {
struct Invitations {
    SavedDictionary<int, int> starts{"hero_guests"};  // of each hero, when he was invited
};
}

static int CountStartsOf(int hero) {
    return Shortcuts::GetOrDefault(GameDataManager::get_Instance().startsByHero.Value(), hero);
}

void HeroGuests::Invite(int hero) {
    auto& starts = OnDemand<Invitations>().starts;
    starts.Value()[hero] = CountStartsOf(hero);
    starts.Save();
}

bool HeroGuests::IsInvited(int hero) {
    const int* before = OnDemand<Invitations>().starts.Value().Find(hero);
    return before && *before == CountStartsOf(hero);
}

// Older games knew one guest at a time, and not whether he had played.
static void ReadFormerGuest(SavedDictionary<int, int>& starts) {
    constexpr auto key = "hero_guest";
    const auto guest = SaveStore::TryLoad<int>(key);
    if (!guest) return;
    if (*guest > 0) starts.Value()[*guest] = -1;
    starts.Save();
    SaveStore::Delete(key);
}

std::vector<int> HeroGuests::SayGoodbye() {
    auto& starts = OnDemand<Invitations>().starts;
    ReadFormerGuest(starts);
    std::vector<int> gone;
    for (const auto& [hero, before] : starts.Value())
        if (!IsInvited(hero) && hero != GameDataManager::get_Instance().selection) gone.push_back(hero);
    for (const int hero : gone) starts.Value().Remove(hero);
    if (!gone.empty()) starts.Save();
    return gone;
}
