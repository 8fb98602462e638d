#include "game/ui/popups/gifts/level_cell_view.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/progress/config_table_loader.h"
#include "game/ui/popups/gifts/gift_views.h"
#include "game/ui/popups/rewards/names.h"

void LevelCellView::OnEnter() {
    BasePanel::OnEnter();
    SoundManager::PlaySound(Sounds::rareReward);
    finish = ConfigTableLoader::FindPendingEntry();
    if (!finish) return;
    picture = HeroPicture(finish->entryId);
    heroName = HeroName(finish->entryId);
    chapterName = Localization::Get(fmt::format("chapter_name_{}", finish->level));
    amount = CountMeeples(*finish);
}

void LevelCellView::Claim() {
    if (finish) ShowGiven(ClaimFinish(*finish));
    CloseTop();
}
