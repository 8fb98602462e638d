#include "game/online/switches/cached_condition.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/online/switches/condition_evaluator.h"
#include "game/online/switches/config_switches.h"
#include "game/online/switches/names.h"

bool CachedCondition::Evaluate() {
    constexpr double pause = 10.1;  // seconds of play
    CachedCondition& own = OnDemand<CachedCondition>();
    const double now = PerFrameCallbacker::get_PlayTimeSeconds();
    if (own.last && now - *own.last <= pause) return own.value;
    own.last = now;
    const std::string condition = ConfigSwitches::Get<std::string>(Switches::adFreeWhen);
    const bool isOff = condition.empty() || condition == "off";
    return own.value = !isOff && ConditionEvaluator::Evaluate(condition).value_or(false);
}
