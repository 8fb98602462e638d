#pragma once

namespace Offers {  // of tables/video_offers.json
constexpr auto otherTasks = "task_again";
}
