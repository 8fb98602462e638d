#include "engine/ui/controls.h"
#include "game/screens/battle_hud.h"
#include "game/screens/developer/sdk_test_panel.h"
#include "game/screens/developer/small_pieces.h"
#include "game/screens/gallery.h"
#include "game/screens/home/main_menu.h"
#include "game/screens/launch_screen.h"
#include "game/screens/splash_screen.h"

static void RegisterMainMenu(Types& types) {
    types.Add<ChapterNode>()
        .Fields<&ChapterNode::chapter, &ChapterNode::board, &ChapterNode::isSelected, &ChapterNode::isOpen>()
        .Fields<&ChapterNode::isComing, &ChapterNode::isOpening>();
    types.Add<StageRecordView>().Fields<&StageRecordView::hero, &StageRecordView::picture, &StageRecordView::isNew>();
    types.Add<ModeButton>()
        .Fields<&ModeButton::number, &ModeButton::emblem>()
        .Fields<&ModeButton::isOpen, &ModeButton::isNew, &ModeButton::isOpening>();
    types.Add<MainMenu>()
        .Fields<&MainMenu::modeList, &MainMenu::currentMode, &MainMenu::nodes, &MainMenu::figure>()
        .Fields<&MainMenu::isFestival>()
        .Fields<&MainMenu::hasPrevious, &MainMenu::hasNext, &MainMenu::title, &MainMenu::name>()
        .Fields<&MainMenu::chapter, &MainMenu::hero, &MainMenu::bestRoom, &MainMenu::reachedRoom,
                &MainMenu::roomCount>()
        .Fields<&MainMenu::progressText, &MainMenu::chapterInfoText, &MainMenu::goal, &MainMenu::rewardsWaiting>()
        .Fields<&MainMenu::rewardViews, &MainMenu::canReplay, &MainMenu::isReplay, &MainMenu::canPlay>()
        .Fields<&MainMenu::replayMeeples, &MainMenu::replayText>()
        .Fields<&MainMenu::hasPrice, &MainMenu::price, &MainMenu::costText, &MainMenu::shownMode>()
        .Fields<&MainMenu::endless, &MainMenu::endlessRewards, &MainMenu::modeOneLabel, &MainMenu::modeButtons,
                &MainMenu::hasNewMode>()
        .Fields<&MainMenu::modeDropDown>()
        .Methods<&MainMenu::NextChapter, &MainMenu::PreviousChapter, &MainMenu::OnUnlockStarted>()
        .Methods<&MainMenu::OnUnlockShown, &MainMenu::StartRun, &MainMenu::OnMilestoneButton>()
        .Methods<&MainMenu::ShowModeTip, &MainMenu::ShowFinisher, &MainMenu::ShowHero, &MainMenu::OnModeListButton>()
        .Methods<&MainMenu::SwitchMode, &MainMenu::OnEndlessButton, &MainMenu::OnEndlessShown>();
    types.Add<BoxLid>().Fields<&BoxLid::next>();
}

static void RegisterSmallPieces(Types& types) {
    types.Add<SmallPieces::Material>().Fields<&SmallPieces::Material::picture>();
    types.Add<SmallPieces::Quality>().Fields<&SmallPieces::Quality::ground, &SmallPieces::Quality::step>();
    types.Add<SmallPieces::Pick, RewardCell>().Fields<&SmallPieces::Pick::by, &SmallPieces::Pick::isOwned>();
    types.Add<SmallPieces>()
        .Fields<&SmallPieces::shooter, &SmallPieces::drummer>()
        .Fields<&SmallPieces::materials, &SmallPieces::qualities, &SmallPieces::picks>()
        .Methods<&SmallPieces::PickGear, &SmallPieces::Strike>()
        .Methods<&SmallPieces::PlayLoopFor, &SmallPieces::PlayOneShotWithPitch>();
}

void RegisterScreens(Types& types) {
    RegisterMainMenu(types);
    RegisterSmallPieces(types);
    types.Add<VersionRecord>().Fields<&VersionRecord::version, &VersionRecord::message, &VersionRecord::address>();
    types.Add<LaunchScreen>()
        .Fields<&LaunchScreen::nextScene, &LaunchScreen::fillSpeed, &LaunchScreen::versionRecord, &LaunchScreen::phase,
                &LaunchScreen::progress, &LaunchScreen::percent, &LaunchScreen::tip, &LaunchScreen::isBoardSeen,
                &LaunchScreen::canSkip, &LaunchScreen::received, &LaunchScreen::whole>()
        .Methods<&LaunchScreen::OnSkipPressed, &LaunchScreen::StartDownload, &LaunchScreen::ShowDownloadOffer,
                 &LaunchScreen::ShowUpdatePrompt>();
    types.Add<SplashScreen>()
        .Fields<&SplashScreen::tintBackground, &SplashScreen::logoSprite, &SplashScreen::nextScene>();
    types.Add<SdkTestPanel::TestAnswer>().Fields<&SdkTestPanel::TestAnswer::text>();
    types.Add<SdkTestPanel::TestCounter>()
        .Fields<&SdkTestPanel::TestCounter::name, &SdkTestPanel::TestCounter::value>();
    types.Add<SdkTestPanel>()
        .Fields<&SdkTestPanel::page, &SdkTestPanel::backEnd, &SdkTestPanel::lines, &SdkTestPanel::counters>();
    types.Add<Gallery>()
        .Fields<&Gallery::page>()
        .Methods<&Gallery::OpenChest, &Gallery::TakeOffer, &Gallery::ShowMessage>();
    types.Add<BattleHud, Screen>()
        .Fields<&BattleHud::healthBar, &BattleHud::roomBar, &BattleHud::healthText, &BattleHud::roomText,
                &BattleHud::coinText, &BattleHud::levelText, &BattleHud::expBar, &BattleHud::bossGroup,
                &BattleHud::bossBar, &BattleHud::bossTrailBar, &BattleHud::statuses, &BattleHud::notice>()
        .Fields<&BattleHud::modifiers, &BattleHud::noticeTitle, &BattleHud::noticeText, &BattleHud::bossPicture,
                &BattleHud::isOnBrightFloor, &BattleHud::showsRoom>()
        .Methods<&BattleHud::OnPausePressed>();
}
