#include "game/screens/developer/sdk_test_panel.h"
#include "game/ui/option_list_popup.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/account/place_question.h"
#include "game/ui/popups/services/ad_show.h"
#include "tests/test_world.h"

// Each button, with the real library behind it: whatever it does, nothing goes wrong.
TEST(SdkTestPanel, TriesEveryService) {
    TestWorld world{Stage::Settings{.asset = "scenes/services.json", .withLibrary = true}};
    auto& panel = world.The<SdkTestPanel>();
    world.Run(2s);
    std::set<std::string> silent;
    for (const int page : {0, 1, 2}) {
        panel.page = page;
        world.Run(0.1s);
        for (const auto& option : std::vector(world.The<OptionListPopup>().options)) {
            if (option.text == "Screenshot" || option.text == "Keep a picture") continue;  // there is no picture here
            panel.lines.clear();
            panel.OnButtonClick(option.text);
            world.Run(0.7s);
            while (world.Root().GetInChildren<AdShow>()) world.Run(1s);
            if (const auto question = world.Root().GetInChildren<PlaceQuestion>()) question->Decline();
            PanelManager::PopAll();  // he closes whatever asks him
            world.Run(0.1s);
            const bool isSilent = panel.lines.size() == 1;          // there is only what was asked
            if (isSilent && page != 2) silent.insert(option.text);  // nothing comes back from most events
        }
    }
    EXPECT_EQ(silent,
              (std::set<std::string>{"A link", "Event", "Facebook sign-out", "No banner", "No notices",
                                     "Not that notice", "Notice in 5 s", "Remote notice", "Scores", "Share a text"}));
}
