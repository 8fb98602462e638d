#pragma once

// What rooms above tell the services, and what these tell in turn.

namespace Events {
constexpr auto uploadWanted = "upload_wanted";      // enough has changed to send the save to the cloud
constexpr auto sessionChanged = "session_changed";  // a login has ended
}
