#pragma once

namespace Offers {  // of tables/video_offers.json
constexpr auto otherTasks = "task_again";
}

namespace Texts {
constexpr auto achievementStage = "achievement_with_stage";                           // {}: name, number
constexpr auto chestOpened = "tasks_chest_open", chestLocked = "tasks_chest_locked";  // {}: points that it takes
constexpr auto tasksDone = "tasks_done_today";
constexpr auto newTasksTitle = "tasks_new_title", newTasksQuestion = "tasks_new_question";  // {}: gems
}
