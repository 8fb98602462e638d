/*
 * Checks what the kit does for and with the player: scores and saved games, logins, notices on the
 * desktop, sharing and web pages. The tests call a manager as the game would, then check the lines
 * from Heard, what the player saw or the commands that were run. Saved games are also tested
 * directly on PlayerFolder, with two computers writing to one place. Heard and seen grow until
 * they are taken, so they are emptied where only the next step should count.
 */
#include "framework/platform/notification_center.h"
#include "framework/platform/player_folder.h"
#include "framework/push_manager.h"
#include "tests/framework/library.h"

#include <fstream>

TEST(Players, ScoresAndGamesAreFoundAgain) {
    Library library;
    GameCenterManager::shareM().downLoadHighScoreWithTime(2, "rooms");
    EXPECT_NE(library.Heard().find("-2"), std::string::npos);
    GameCenterManager::shareM().fetchAllSavedGames();
    library.Run(0.1);
    EXPECT_NE(library.Heard().find("nobody is signed in"), std::string::npos);
    GameCenterManager::shareM().authPlayer();
    library.Run(0.3);  // he is asked for a place
    // Both boards get the same two scores, and each has its own idea of the better one: further
    // down rooms still shows 12 and fastest shows 8.
    for (const auto& [board, score] : {std::pair("rooms", 12), {"rooms", 8}, {"fastest", 12}, {"fastest", 8}})
        GameCenterManager::shareM().saveHighScoreWithLeaderboardId(board, score);
    // The name looks like a path, but has to work as a plain name and find the same save after the
    // restart.
    GameCenterManager::shareM().uploadAcriveWithDataStr("heroes", "../../a name");
    library.Run(0.1);

    // Three days later the 12 is out of today's scores but still in this week's, so the new 9
    // leads today while 12 leads the week.
    library.date += 3 * 86400;
    library.Restart();
    GameCenterManager& center = GameCenterManager::shareM();
    center.authPlayer();
    library.Run(0.1);
    library.Heard();
    center.saveHighScoreWithLeaderboardId("rooms", 9);
    center.ShowSystomGameCenterWithLeaderboardId("", 2);
    center.loadSaveData("../../a name");
    center.loadSaveData("nothing");
    center.downLoadHighScoreWithTime(0, "rooms", 10);
    library.Run(0.1);
    ASSERT_EQ(library.boards.size(), 2u);
    EXPECT_EQ(library.boards[0].today, 9);
    EXPECT_EQ(library.boards[0].thisWeek, 12);
    EXPECT_EQ(library.boards[1].ever, 8);
    const std::string heard = library.Heard();
    EXPECT_NE(heard.find(R"("Data":"heroes")"), std::string::npos);
    EXPECT_NE(heard.find(R"("Msg":"未找到对应名称的存档","Data":"")"), std::string::npos);
    EXPECT_NE(heard.find(R"("RawScore":9)"), std::string::npos);
}

// Two computers with the same folder: neither loses what the other has saved.
TEST(Players, ConflictsLastUntilTheyAreResolved) {
    Library library;
    const std::string place = library.folder + "/shared";
    const PlayerFolder one(place, "one", "Desk"), other(place, "other", "Laptop");
    const auto texts = [](const std::vector<SavedGame>& games) {
        std::string all;
        for (const SavedGame& each : games) all += each.device + ":" + each.data.value_or("?") + " ";
        return all;
    };
    // Both computers save under the same name, and both copies stay in the list. The last argument
    // orders it, oldest first: a at 1, b at 2, c at 3.
    one.Save("game", "a", 1), other.Save("game", "b", 2), one.Save("else", "c", 3);
    EXPECT_EQ(texts(one.Games()), "Desk:a Laptop:b Desk:c ");
    // Gets the whole list, yet replaces only the copies named game; c belongs to else and stays.
    one.Replace("game", "both", 4, one.Games());
    EXPECT_EQ(texts(other.Games()), "Desk:c Desk:both ");
    one.Save("game", "more", 5);  // what was replaced doesn't come back
    EXPECT_EQ(texts(other.Games()), "Desk:c Desk:more ");
    other.Save("game", "new", 6);
    // No data means that the game is deleted, including the copy that the other computer has just
    // written.
    one.Replace("game", {}, 7, one.Games());
    EXPECT_EQ(texts(other.Games()), "Desk:c ");

    // One byte too many makes the data unreadable. The save must then still be listed, as ?, and
    // not vanish.
    for (const auto& file : std::filesystem::recursive_directory_iterator(place + "/computers/one/games"))
        std::filesystem::resize_file(file, std::filesystem::file_size(file) + 1);  // a broken disk
    EXPECT_EQ(texts(other.Games()), "Desk:? ");
    std::ofstream(place + "/computers/one/games/odd") << "{\"name\": 5}\n";
    EXPECT_EQ(texts(other.Games()), "Desk:? ");
    one.Make("Anna"), other.Make("Tom");
    EXPECT_EQ(one.Open().name, "Anna");
    EXPECT_EQ(one.Open().id, other.Open().id);
}

TEST(Players, SayWhoTheyAre) {
    Library library;
    LoginManager& login = LoginManager::shareM();
    login.loginUseFacebook();
    login.loginUseFacebook();  // is not asked again
    EXPECT_EQ(library.seen.size(), 1u);
    login.logOutFacebook();
    library.saysYes = false;
    library.Heard();
    login.loginUseFacebook();
    login.loginUseAppleSign();
    EXPECT_EQ(library.Heard(),
              "loginUseFacebookDidCompleteWithDic {\"Code\":0,\"Msg\":\"Facebook login is cancelled\"}\n"
              "loginUseAppleSignDidCompleteWithDic {\"Code\":1001,\"Msg\":\"登录失败\"}\n");
    library.isBroken = true;  // a question that fails counts as no
    login.loginUseAppleSign();
    EXPECT_NE(library.Heard().find("1001"), std::string::npos);
    EXPECT_EQ(library.TakeLog(), "Brindlekit: mistake in a view: it is broken\n");
}

TEST(Notices, AreTimersOfTheDesktop) {
    // These stand before the library, since its command writes to them for as long as it lives.
    std::vector<std::string> commands;
    double date = 0;
    Library library({.identifier = "game", .command = [&](const std::vector<std::string>& words) {
                         std::string line;
                         // The time differs with every run, so it goes into date to be compared
                         // with a tolerance, and the other words are compared exactly.
                         for (const std::string& each : words)
                             if (std::sscanf(each.c_str(), "--on-calendar=@%lf", &date) != 1) line += each + '|';
                         commands.push_back(line);
                         return CommandResult{.code = 0};
                     }});
    // systemd-run expands a dollar and notify-send reads markup, so the command must carry a
    // doubled dollar and backslash, and entities in place of the brackets and the ampersand.
    PushManager::shareManager().setLocalNotificationWithID("7", "It is $HOME", R"(<b>5 & 6</b>\n)", 60);
    PushManager::shareManager().setLocalNotificationWithID("8", "", "", 0);
    PushManager::shareManager().cancleAllLocalNotification();
    EXPECT_EQ(commands,
              (std::vector<std::string>{"systemctl|--user|stop|game-notice-37.timer|",
                                        "systemd-run|--user|--quiet|--collect|--unit=game-notice-37|"
                                        "--timer-property=AccuracySec=1s|notify-send|--app-name=Game|--|It is $$HOME|"
                                        "&lt;b&gt;5 &amp; 6&lt;/b&gt;\\\\n|",
                                        "systemctl|--user|stop|game-notice-*.timer|"}));
    const auto now = static_cast<double>(std::time(nullptr));
    EXPECT_NEAR(date, now + 60, 5) << "the machine's clock counts, not the game's";
    // A time that passed three seconds ago is moved a little into the future, not dropped.
    Shared<NotificationCenter>().Add("9", "", "", now - 3, [](auto&) {});
    EXPECT_GT(date, now) << "a disk had to wake up first";
    EXPECT_LE(date, now + 5);
    EXPECT_NE(library.TakeLog(), "");  // that 0 seconds are too few
}

TEST(Sharing, ATextIsNoPicture) {
    Library library;
    const std::string file = library.folder + "/picture";
    for (const auto& [content, isPicture] :
         {std::pair("\x89PNG\r\n", true), {"\xFF\xD8\xFF\xE0", true}, {"text", false}}) {
        // The temporary stream closes at the end of this statement, so the file is complete when
        // it is shared. Its first bytes decide, since the name has no ending.
        std::ofstream(file) << content;
        UnitlsManager::shareM().shareImageToFacebookGamingWithImagePath(file, "");
        UnitlsManager::shareM().shareToFacebookWithUrl("link ", file);
        const auto seen = isPicture ? std::vector{file, "link " + file} : std::vector<std::string>{"link "};
        EXPECT_EQ(std::exchange(library.seen, {}), seen) << content;
        EXPECT_EQ(library.Heard().find("图片为空") == std::string::npos, isPicture);
    }
    library.TakeLog();
}

TEST(Pages, FollowTheirRules) {
    Library library;
    UnitlsManager& pages = UnitlsManager::shareM();
    pages.loadForumWebViewVCWithGameId("1", "", "a+b@c.de");
    EXPECT_EQ(library.page->loadUrlStr, "https://forum.test/bbs/#/?game_id=1&email=a%2Bb%40c.de");
    EXPECT_TRUE(library.page->decidePolicyForNavigationAction("https://forum.test/other"));
    EXPECT_FALSE(library.page->decidePolicyForNavigationAction("https://store.test/app/1"));
    // Only the host counts; store.test in the query changes nothing.
    EXPECT_TRUE(library.page->decidePolicyForNavigationAction("https://other.host/?store.test"));
    EXPECT_EQ(library.seen, std::vector<std::string>{"https://store.test/app/1"});

    bool isOpen = true;
    KRApisManager::sharedManager().openWebViewVcWithLoadUrl("https://publisher.test/check",
                                                            "https://publisher.test/done");
    library.page->dismiss = [&] { isOpen = false; };
    // This page has a closing address instead of the forum's rules, so the same store link is
    // allowed to load.
    EXPECT_TRUE(library.page->decidePolicyForNavigationAction("https://store.test/app/1"));
    EXPECT_FALSE(library.page->decidePolicyForNavigationAction("https://publisher.test/done?x=1"));
    EXPECT_FALSE(isOpen);
    EXPECT_EQ(library.Heard(), "webviewDidOpen\nwebviewDidOpen\nwebviewDidClose\n");
    library.page.reset();
    pages.showOneWebViewWithUrlStr("file:///etc/passwd");
    pages.loadFeedbackViewController();
    EXPECT_EQ(library.page, nullptr);
    EXPECT_EQ(library.Heard().find("showViewComplete {\"state\":-1"), 0u);
    library.TakeLog();
}
