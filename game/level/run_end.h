#pragma once

#include "game/level/run_record.h"
#include "game/progress/gear/equip_rows.h"
#include "game/progress/heroes/hero_records.h"

// How a run went, for the panel that shows it. All in it has been paid already.
struct RunResult {
    int heroKind = 0;
    GameMode mode = GameMode::Adventure;
    int chapterId = 1;
    int level = 0;  // the last room that was cleared
    bool isWon = false;
    bool isRecord = false;
    bool isNew = false;    // the player hasn't read it to its end
    Rewards rewards = {};  // what the player got
    int meeples = 0;       // that the hero hands over at home
    int experience = 0;    // for the player and, if he has him, for this hero
    PlayerLevelState playerBefore = {};
    IdLevelState heroBefore = {};
    HeroGains gains = {};  // time, monsters, rooms
    std::vector<int> abilities = {}, skills = {};
};

class RunEnd {
public:
    static const RunResult& FinishRun(bool isWon);  // pays all that was found, once, and leaves nothing of the run
    static void FinishIntroduction();               // pays as well; the chapter itself begins
    static void GiveUp();                           // how far he came counts; what he found is lost
    static void PayWhatIsDue();  // when the game starts: the run was over, or an update has taken its chapter away

    static void MarkRead();  // by the player, to its end

    SavedValue<RunResult> last{"last_run"};
};
