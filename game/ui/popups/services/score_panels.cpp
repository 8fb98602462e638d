#include "game/ui/popups/services/score_panels.h"
#include "game/data/tables/localization.h"
#include "game/services/accounts/cloud_save_manager.h"

#include <algorithm>

static std::string NameOf(const Brindlekit::Board& board) {
    for (const auto& [key, row] : DataTable<LeaderboardRow>::get_RowsByKey())
        if (row.platformId == board.leaderboardId)
            return Localization::Fill(row.name, Localization::Get(fmt::format("hero_{}", row.hero)));
    return board.leaderboardId;
}

void ScoresPanel::Show(std::vector<Brindlekit::Board> all, int firstPeriod) {
    boards = std::move(all);
    period = firstPeriod;
    shownPeriod = -1;
    lines.clear();
}

void ScoresPanel::Refresh() {
    if (boards.empty() || std::exchange(shownPeriod, period) == period) return;
    static constexpr std::optional<std::int64_t> Brindlekit::Board::*scores[] = {
        &Brindlekit::Board::today, &Brindlekit::Board::thisWeek, &Brindlekit::Board::ever};
    lines.clear();
    for (const Brindlekit::Board& each : boards)
        if (const auto score = each.*scores[period]) lines.push_back({NameOf(each), *score});
}

// "Beat 3 bosses", but "Beat a boss".
static std::string AboutOf(const AwardRow& row) {
    const std::string one = row.threshold == 1 ? Localization::Get(row.description + "_one") : "";
    return one.empty() ? Localization::Fill(row.description, row.threshold) : one;
}

void AwardsPanel::Show(const std::vector<std::string>& achieved) {
    awards.clear();
    for (const auto& [key, row] : DataTable<AwardRow>::get_RowsByKey())
        awards.push_back({Localization::Get(row.name), AboutOf(row), std::ranges::count(achieved, row.platformId) > 0});
    std::ranges::stable_partition(awards, &AwardLine::isWon);
}
