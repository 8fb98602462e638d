#include "game/data/app_config.h"
#include "game/data/resource_version.h"

void AppConfigJson::SetUp() { root = ResourceVersion::LoadJsonFromResources("config.json"); }
