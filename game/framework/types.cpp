#include "game/framework/per_frame_callbacker.h"

void RegisterFramework(Types& types) { types.Add<RunnerObject>().Methods<&RunnerObject::OnPlatformMessage>(); }
