#include "game/ui/panel_manager.h"
#include "engine/base/clock.h"
#include "engine/ui/controls.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/small_panels.h"
#include "tests/test_world.h"

namespace {
class PanelManagerTest : public testing::Test {
protected:
    bool IsPaused() { return Service<Clock>().isPaused; }
    std::size_t CountObjects() { return world.Root().GetAllInChildren<RectTransform>().size(); }

    TestWorld world;
};
}

TEST_F(PanelManagerTest, OnlyTheTopPanelListensAndDarkens) {
    BasePanel& below = PanelManager::PushPanel(PanelId::Plain);
    BasePanel& above = PanelManager::PushPanel(PanelId::Logged);
    EXPECT_FALSE(below.canvasGroup->interactable || below.shade->IsActive());
    EXPECT_TRUE(above.canvasGroup->interactable && above.shade->IsActive());
    EXPECT_TRUE(PanelManager::PopPanel());
    EXPECT_TRUE(below.canvasGroup->interactable && below.shade->IsActive());
    EXPECT_TRUE(above.gameObject.IsActive() && !above.shade->IsActive());  // still closing
    EXPECT_FALSE(above.canvasGroup->blocksTouches);                        // a panel that closes is out of the way

    PanelManager::SwitchPanel(PanelId::Logged, true);  // again, while it is still closing
    world.Run(1s);
    EXPECT_TRUE(above.gameObject.IsActive());
    EXPECT_FALSE(below.gameObject.IsActive());
    Service<Clock>().slowMotion = 0.5f;
    above.SetPausesGame(false);
    EXPECT_EQ(Service<Clock>().TimeScale(), 0.5f);  // a pause does not end it
    PanelManager::PopAll();
    EXPECT_FALSE(PanelManager::PopPanel());
    BasePanel::CloseTop();
    EXPECT_EQ(world.Sounds(), "open close ") << "whatever opens by itself is heard";
    PanelManager::PushPanel(PanelId::LevelReward);
    EXPECT_EQ(world.Sounds(), "reward_rare ") << "this one has a sound of its own";
}

TEST_F(PanelManagerTest, AskedWithinAQuestionGetsABoxOfItsOwn) {
    std::string answers;
    const auto ask = [&](const std::string& name, const auto& then) {
        auto& box = PanelManager::PushPanel<MessagePopup>(PanelId::Message);
        box.Show([=, &answers] { then(), answers += name; }, nullptr, name, "");
        return Ref<MessagePopup>(box);
    };
    Ref<MessagePopup> second;
    const Ref<MessagePopup> first = ask("first ", [&] { second = ask("second ", [] { PanelManager::PopPanel(); }); });
    world.Click(*first->okButton);
    EXPECT_EQ(first->messageText->text, "first ");
    world.Click(*second->okButton);
    EXPECT_EQ(answers, "first second ");
    EXPECT_TRUE(first->canvasGroup->interactable);

    PanelManager::PopAll();
    world.Run(1s);
    const Ref<MessagePopup> again = ask("", [] {});
    EXPECT_TRUE(again == first || again == second);
}

TEST_F(PanelManagerTest, APanelThatFailsLeavesTheOneBelowAwake) {
    BasePanel& panel = PanelManager::PushPanel(PanelId::Plain);
    EXPECT_THROW(PanelManager::PushPanel(PanelId(63)), std::exception);
    EXPECT_TRUE(panel.canvasGroup->interactable);

    const BasePanel& broken = PanelManager::PushPanel(PanelId::RewardList);
    broken.content->GetInChildren<ScrollView>()->gameObject.DestroyNow();
    PanelManager::PopPanel();
    world.Run(1s);
    EXPECT_THROW(PanelManager::PushPanel(PanelId::RewardList), std::exception);
    EXPECT_TRUE(panel.canvasGroup->interactable);
    EXPECT_FALSE(broken.gameObject.IsActive()) << "nobody could close it";

    PanelManager::PushPanel(PanelId::Logged).whenClosed = [] { throw std::runtime_error("it broke"); };
    PanelManager::PopPanel();
    EXPECT_TRUE(panel.canvasGroup->interactable);
    EXPECT_NE(world.Log().find("it broke"), std::string::npos);
}

TEST_F(PanelManagerTest, TimeGoesOnInTheNextScene) {
    PanelManager::PushPanel(PanelId::Loading);
    EXPECT_TRUE(IsPaused());
    Service<Scene>().Load("scenes/stage.json");
    world.Run(0.02s);
    EXPECT_FALSE(IsPaused());
    PanelManager::PushPanel(PanelId::Loading);
    EXPECT_TRUE(IsPaused());
}

TEST_F(PanelManagerTest, AClipMayOpenAndCloseIt) {
    Service<Pointer>().lastClick.age = 0;  // a button opens it
    const BasePanel& panel = PanelManager::PushPanel(PanelId::Loading);
    const float& place = panel.content->Find("Upper")->transform.localPosition.y;
    world.Run(0.1s);
    EXPECT_GT(place, 1300);
    const Vec2 gap{360, 640};
    EXPECT_TRUE(Pointer::IsOverInterface(gap)) << "who presses Play again loses the run that goes on";
    world.Run(0.4s);  // and now it covers the whole screen
    EXPECT_EQ(place, 1200);
    PanelManager::PopPanel();
    world.Run(0.3s);
    EXPECT_TRUE(panel.gameObject.IsActive() && place > 1300);
    EXPECT_FALSE(Pointer::IsOverInterface(gap));
    world.Run(0.1s);
    EXPECT_FALSE(panel.gameObject.IsActive());
}

TEST_F(PanelManagerTest, TheOverlayLiesAboveAllAndStopsNothing) {
    PanelManager::HideOverlay();  // there is none yet
    PanelManager::ShowOverlay();
    auto& overlay = world.The<WaitingPanel>();
    PanelManager::PushPanel(PanelId::Plain).SetPausesGame(false);
    world.Run(0.2s);
    EXPECT_FALSE(IsPaused());
    EXPECT_TRUE(Pointer::IsOverInterface({360, 640}));
    EXPECT_GT(std::abs(ToEuler(overlay.spinnerA->transform.localRotation).z), 10);
    PanelManager::HideOverlay();
    world.Run(0.2s);
    EXPECT_FALSE(overlay.gameObject.IsActive());
    PanelManager::ShowOverlay();
    EXPECT_TRUE(overlay.shade->IsActive());
    world.Run(31s);
    EXPECT_FALSE(overlay.gameObject.IsActive()) << "nobody could touch anything any more";
}

TEST_F(PanelManagerTest, TheOverlayTakesNoPanelAway) {
    const BasePanel& panel = PanelManager::PushPanel(PanelId::Waiting);
    PanelManager::ShowOverlay();
    PanelManager::HideOverlay();
    world.Run(0.2s);
    EXPECT_TRUE(panel.gameObject.IsActive());
}

TEST_F(PanelManagerTest, OpeningAgainCreatesNothing) {
    const auto openAll = [&] {
        for (const auto& [name, id] : TypeOf<PanelId>().members) {
            PanelManager::PushPanel(PanelId(id));
            world.Run(0.2s);
        }
        const std::size_t count = CountObjects();
        PanelManager::PopAll();
        world.Run(1s);
        return count;
    };
    const std::size_t first = openAll();
    EXPECT_EQ(openAll(), first);
}
