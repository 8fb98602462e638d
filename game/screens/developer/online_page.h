#pragma once

// The developers' window on all that is online. Each service shows itself in a section of its own, in a file of its own.
void DrawOnlinePage();
