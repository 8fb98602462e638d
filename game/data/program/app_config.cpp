#include "game/data/program/app_config.h"
#include "game/data/program/resource_version.h"

void AppConfigJson::SetUp() { root = ResourceVersion::LoadJsonFromResources("config.json"); }
