#pragma once

namespace Prefabs {
constexpr auto flyReward = "fly reward";
}

namespace Sounds {
constexpr auto flight = "flight";
constexpr auto rareReward = "reward_rare";
}

namespace Texts {
constexpr auto videoFailed = "video_failed", noConnection = "no_connection_try_later", noVideo = "video_not_available";
}
