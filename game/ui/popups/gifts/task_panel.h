#pragma once

#include "game/progress/tasks.h"
#include "game/ui/base_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"
#include "game/ui/popups/rewards/reward_video_offer.h"

// A task of today or an achievement, as it stands in its list.
struct TaskEntryView {
    int id = 0;
    std::string name = {}, about = {};
    int progress = 0, target = 1, points = 0;
    TaskStatus status = TaskStatus::InProgress;
    RewardCell reward = {};
};

// A chest that the points of the day open.
struct TaskItemView {
    int points = 0;
    TaskStatus status = TaskStatus::InProgress;
};

struct TaskCategory {  // of achievements
    std::string name;
    int waiting = 0;  // to be claimed
};

// Panel 66: the tasks of the day, the chests that they open, and the achievements.
class TaskPanel : public BasePanel {
public:
    enum class Page { Today, Achievements };

    Page page = Page::Today;
    std::vector<TaskEntryView> tasks;
    int points = 0, mostPoints = 1;
    float shownPoints = 0;  // the bar follows
    std::vector<TaskItemView> chests;
    int waitingToday = 0;

    std::vector<TaskCategory> categories;
    int category = 0;
    std::vector<TaskEntryView> achievements;  // of this category
    int waitingAchievements = 0;

    int rerollsLeft = 0;
    RewardVideoOffer::Pay pay = RewardVideoOffer::Pay::Gems;  // for the next reroll
    Price price;
    bool canReroll = false;

    void Awake() override;
    void OnEnter() override;
    void Refresh() override;

    void ClaimTask(int entry);
    void ClaimAchievement(int entry);
    void OpenChest(int chest);
    void TellAboutDone();
    void OnRerollClicked();

private:
    void Read();
    void ReadTasks();
    void ReadChests();
    void ReadAchievements();
    void ReadReroll();
    void PlayReroll();

    int day = 0, shownCategory = 0;
    bool isChanging = false;  // the old tasks go and new ones come
};
