#include "game/ui/toast.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "tests/test_world.h"

namespace {
class ToastTest : public testing::Test {
protected:
    std::string Shown() {
        std::string shown;
        for (const auto& each : world.Root().GetAllInChildren<Toast>(false)) shown += each->text->text + ' ';
        return shown;
    }
    TestWorld world;
};
}

TEST_F(ToastTest, ANewMessageReplacesALoudOne) {
    PanelManager::ShowToast("quiet", Toast::Quiet);
    PanelManager::ShowToast("first");
    PanelManager::ShowToast("second");
    EXPECT_EQ(Shown(), "quiet second ");
    EXPECT_EQ(world.Root().GetAllInChildren<Toast>().size(), 2);
}

TEST_F(ToastTest, TheNextPanelHasNoneFromBeforeAcrossIt) {
    PanelManager::ShowToast("quiet", Toast::Quiet);
    PanelManager::ShowToast("loud");
    PanelManager::PushPanel(PanelId::Plain);
    EXPECT_EQ(Shown(), "");
    PanelManager::ShowToast("about the panel");
    PanelManager::PopPanel();
    EXPECT_EQ(Shown(), "about the panel ");
}

TEST_F(ToastTest, RisesAndGoesWhileTheGameStandsStill) {
    PanelManager::PushPanel(PanelId::Plain);
    const Text& text = PanelManager::ShowToast("hello");
    world.Run(2.3s);
    EXPECT_NEAR(text.transform.Position().y, 350, 0.1);
    world.Run(0.2s);
    EXPECT_EQ(Shown(), "");
}

TEST_F(ToastTest, ALongMessageStaysOnTheScreen) {
    const Text& text =
        PanelManager::ShowToast("The game could not be saved, since there is no room left on this disk.");
    const Vec2 card = text.gameObject.Parent()->Get<RectTransform>()->Size();
    EXPECT_LT(card.x, 720);
    EXPECT_GT(card.y, 200);
}
