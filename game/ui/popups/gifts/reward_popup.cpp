#include "game/ui/popups/gifts/reward_popup.h"
#include "game/core/sound_manager.h"
#include "game/progress/game_data_manager.h"
#include "game/ui/popups/rewards/names.h"

void RewardPopup::OnEnter() {
    BasePanel::OnEnter();
    const LevelRewardRecord* waiting = GameDataManager::FindPendingLevelReward();
    gift = waiting ? LevelGift::Of(*waiting) : LevelGift();
    SoundManager::PlaySound(Sounds::rareReward);
}

void RewardPopup::OnOkClicked() {
    ShowGiven(ClaimLevel(gift.level));
    CloseTop();
}
