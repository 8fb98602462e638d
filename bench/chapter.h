#pragma once

#include "app/stage.h"
#include "engine/base/assets.h"
#include "engine/scene/scene.h"
#include "game/run/game_root.h"

#include <fmt/core.h>

// Begins a run in a chapter, with a hero who has no second life.
inline void EnterChapter(Stage& stage, int chapter, int hero) {
    Service<Assets>().Add("scenes/chapter.json", fmt::format(R"({{ "from": "scenes/run.json", "children": {{
        "Run": {{ "LevelSceneSetup": {{ "chapter": {}, "heroKind": {} }} }} }} }})",
                                                             chapter, hero));
    Service<Scene>().Load("scenes/chapter.json");
    stage.Run(std::chrono::milliseconds(40));
    GameRoot::get_Instance().revivesLeft = 0;
}
