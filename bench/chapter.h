#pragma once

#include "app/stage.h"
#include "engine/base/assets.h"
#include "engine/scene/scene.h"
#include "game/combat/hero/player_controller.h"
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

// What a hero has gained when he comes to each chapter. A new one meets the first.
struct ChapterComer {
    int attack, health;
};
constexpr ChapterComer chapterComers[] = {{0, 0},      {46, 390},   {61, 440},  {126, 790},
                                          {166, 1090}, {276, 1790}, {376, 2490}};

inline void EnterAsComer(Stage& stage, int chapter, int hero) {
    stage.Root();
    EnterChapter(stage, chapter, hero);
    const ChapterComer& comer = chapterComers[chapter - 1];
    Hero().attack.baseValue += comer.attack;
    Hero().stats.maxHpBase += comer.health;
    Hero().RefreshHp();
    Hero().SetHp(Hero().maxHp);
}
