#include "game/ui/popups/run/revive_panel.h"
#include "engine/base/random.h"
#include "engine/system/application.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/units/names.h"
#include "game/core/sound_manager.h"
#include "game/data/player/counter_store.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/names.h"
#include "game/progress/prices.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/services/analytics.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/reward_cells.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/run/event_panel.h"
#include "game/ui/popups/run/names.h"
#include "game/ui/popups/shop/shop_panel.h"
#include "game/ui/screen_input_blocker.h"
#include "game/ui/toast.h"

#include <algorithm>

static int CostInGems() {
    const LevelController& run = LevelController::get_Instance();
    if (run.mode != GameMode::Endless) return GetPrice(Prices::revival);
    return GetPrice(Prices::endlessRevival,
                    run.level + run.roomFinished);  // after a restart he lies in the room before
}

// Each stands for a usual revival.
static int CostInWicks() { return (CostInGems() - 1) / std::max(GetPrice(Prices::revival), 1) + 1; }

// Every other time, and three times a day.
static bool DrawVideoOffer() {
    constexpr int perDay = 3;
    const bool mayBe = RewardVideoOffer::HowToPay(Offers::revive) != RewardVideoOffer::Pay::Gems;
    if (!mayBe || CounterStore::Get(SaveKeys::videoRevives) >= perDay || !Service<Random>().Chance(0.5f)) return false;
    CounterStore::Add(SaveKeys::videoRevives, 1);
    Analytics::LogEvent("revive_offered");
    return true;
}

// Drawn once for each fall, so a restart changes nothing.
static bool DrawVideoOfferOnce(HeroGains& gains) {
    using enum HeroGains::VideoOffer;
    if (gains.reviveVideo == NotDrawn) gains.reviveVideo = DrawVideoOffer() ? Yes : No;
    return gains.reviveVideo == Yes;
}

void RevivePanel::OnEnter() {
    BasePanel::OnEnter();
    const GameRoot& root = GameRoot::get_Instance();
    if (root.hero) picture = HeroPicture(root.hero->heroKind);
    revivesLeft = root.revivesLeft;
    isNewPlayer = GameDataManager::CountStarts() < 6;
    isVideoOffered = !isNewPlayer && root.hero && DrawVideoOfferOnce(root.hero->experience);
    seconds = 5;
    constexpr float delay = 1;  // the thumb still steers
    ScreenInputBlocker::GuardPanel(gameObject, delay);
    Tweens::Start(this).Unscaled().Interval(delay).Callback([this] { CountDown(); });
}

void RevivePanel::Refresh() {
    const int owned = GameDataManager::GetItemCount(ItemIds::Wick);
    wicks = owned >= CostInWicks() ? owned : 0;
    price = wicks > 0 ? Price::Of(ItemIds::Wick, CostInWicks()) : Price::Of(ItemIds::Gems, CostInGems());
    using enum RewardVideoOffer::Pay;
    const auto pay = isVideoOffered ? RewardVideoOffer::HowToPay(Offers::revive) : Gems;
    hasVideo = pay == Video;
    isFree = isNewPlayer || pay == Free;  // nobody is asked to pay beside it
}

void RevivePanel::CountDown() {
    GameObject& number = *content->Find(Parts::countdown);
    number.transform.localScale = Vec3(1);
    SoundManager::PlaySound(Sounds::tick);
    Tweens::Start(this).Unscaled().Append(PunchScale(number, 0.15f).In(0.3f)).Interval(0.7f).Callback([this] {
        EndSecond();
    });
}

// The seconds wait for whoever has turned to another window.
void RevivePanel::EndSecond() {
    if (!Service<Application>().IsFocused())
        Tweens::Start(this).Unscaled().Interval(0.5f).Callback([this] { EndSecond(); });
    else if (--seconds > 0) CountDown();
    else CloseTop();
}

// While the player buys gems, say.
void RevivePanel::OnPause() {
    BasePanel::OnPause();
    Tweens::Kill(this);
}

void RevivePanel::OnResume() {
    BasePanel::OnResume();
    CountDown();
}

void RevivePanel::OnExit() {
    Tweens::Kill(this);
    BasePanel::OnExit();
}

bool RevivePanel::Pay() const {
    if (isNewPlayer) return true;
    if (wicks > 0) return GameDataManager::ConsumeItem(ItemIds::Wick, CostInWicks());
    if (Price::Of(ItemIds::Gems, CostInGems()).isDear) {
        ShopPanel::OpenAt("Gems");
        PanelManager::Refuse(Localization::Get(Texts::notEnoughGems), Toast::aboveCard);
        return false;
    }
    GameDataManager::AddGems(-CostInGems(), true);
    Analytics::LogEvent("paid_revives", DayCounterKeys::Add(Counter::PaidRevives));
    return true;
}

void RevivePanel::OnReviveClicked() {
    if (isFree && !isNewPlayer) OnVideoClicked();  // the offer, without its video
    else if (Pay()) StandUp("revive");
}

// Whoever doesn't see it to its end has as much time left as before.
void RevivePanel::OnVideoClicked() {
    Tweens::Kill(this);
    RewardVideoOffer::Start(
        this, Offers::revive, [this] { StandUp("revive_video"); }, [this] { CountDown(); }, WhereInTheRun());
}

void RevivePanel::StandUp(const char* how) {
    if (!PanelManager::IsOpen<RevivePanel>()) return;  // he gave up before the video began
    const LevelController& run = LevelController::get_Instance();
    Analytics::LogEvent(how, static_cast<int>(run.mode), run.chapterId, run.level);
    Hero().Revive();
    CloseTop();
    EventBus::Send(Events::choiceDue);  // by a boss who fell together with him
}
