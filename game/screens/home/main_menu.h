#pragma once

#include "engine/ui/rect.h"
#include "game/progress/shop/price.h"
#include "game/run/heroes_and_modes.h"
#include "game/save/saved_value.h"
#include "game/ui/shows.h"
#include "game/ui/widgets/scroll_snap_list.h"

// One of the boards that the player leafs through.
struct ChapterNode {
    int chapter = 0;
    std::string board;  // its picture
    bool isSelected = false;
    bool isOpen = false;     // and the player has seen that
    bool isComing = false;   // in a later version
    bool isNew = false;      // and he has not
    bool isOpening = false;  // while he watches
};

// A hero who has finished the chapter stands on its card.
struct StageRecordView {
    int hero = 0;
    std::string picture;
    std::int64_t time = 0;  // seconds since 1970
    bool isNew = false;     // he has not been celebrated
};

struct ModeButton {
    GameMode mode = GameMode::Adventure;
    int number = 0;  // of the mode: texts and pictures are called so
    std::string emblem;
    bool isOpen = false;     // and the player has seen that
    bool isNew = false;      // he has not been there
    bool isOpening = false;  // while he watches
};

// The battle page of the home screen: choose a series of chapters or endless play, a chapter, and start a run.
class MainMenu : public Screen {
public:
    Ref<ScrollSnapList> modeList;  // its boards
    GameMode currentMode = GameMode::Adventure;
    int selectedIndex = 0;  // chapter - 1
    std::vector<ChapterNode> nodes;
    bool hasPrevious = false, hasNext = false;
    std::string figure;  // of the hero who would play
    bool isFestival = false;

    // The card below the boards.
    std::string title, name;  // text keys
    int chapter = 1, hero = 1;
    int bestRoom = 0;
    int reachedRoom = 0, roomCount = 0;  // how full the bar is; in endless play, a new season empties it
    std::string progressText;            // text key
    std::string chapterInfoText;
    int goal = 0;  // the room of the next reward; 0: there is none any more
    int rewardsWaiting = 0;
    std::vector<StageRecordView> rewardViews;
    bool canReplay = false, isReplay = false;  // for nothing
    int replayMeeples = 0;                     // that the hero would bring home
    std::string replayText;                    // text key

    // The Play button.
    bool canPlay = false;
    bool hasPrice = false;  // there is something to say about it
    Price price;
    std::string costText;  // text key; none: the number of the price

    // The series.
    ModeButton shownMode, endless;
    int endlessRewards = 0;               // that wait there
    std::string modeOneLabel;             // text key: there, or back
    std::vector<ModeButton> modeButtons;  // the series that are not shown
    bool hasNewMode = false;
    Ref<RectTransform> modeDropDown;

    void Start() override;
    void Refresh() override;

    void NextChapter();
    void PreviousChapter();
    // The clip of a chapter that opens calls these.
    void OnUnlockStarted();
    void OnUnlockShown();
    bool HasLockToOpen() const;  // as soon as nothing covers the page
    void StartRun();
    void OnMilestoneButton();
    void ShowModeTip();
    void ShowFinisher(int finisher);
    void ShowHero(int board);  // who he is; he stands on each of them

    void OnModeListButton();
    void SwitchMode(int button);
    void OnEndlessButton();
    void OnEndlessShown();    // by its clip
    void CollapseModeList();  // also when the player leaves the page

private:
    void ShowSeries();
    void LeadOn();
    void FollowSelection();
    void RefreshNodes();
    void RefreshChapterInfo();
    void RefreshEndlessInfo();
    void RefreshCost();
    void RefreshModes();
    ModeButton ButtonOf(GameMode mode) const;
    void PlayModeTransition(GameMode next);
    void ApplyMode(GameMode next);

    SavedDictionary<GameMode, int> savedSelections{"menu_chapters"};
    SavedValue<bool> savedFreeReplay{"free_replay"};
    SavedSet<GameMode> visitedModes{"menu_series_visited"};
    SavedValue<GameMode> modeBeforeEndless{"menu_series"};
    SavedValue<bool> endlessShown{"endless_shown"};  // that it is open
    bool isStarting = false;
    bool leadsOn = false;  // to a chapter that is new
    Ref<GameObject> lid;   // closes and opens
};

// The lid of the game's box, while the series changes below it.
class BoxLid : public Screen {
public:
    ModeButton next;
};
