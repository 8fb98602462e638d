#include "game/online/switches/cached_condition.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/online/switches/condition_evaluator.h"
#include "game/online/switches/config_switches.h"
#include "game/online/switches/names.h"

bool CachedCondition::Evaluate() {
    CachedCondition& own = OnDemand<CachedCondition>();
    const double now = PerFrameCallbacker::get_PlayTimeSeconds();
    if (own.last != 0 && now - own.last <= 10) return own.value;
    own.last = now + 0.1f;
    const std::string condition = ConfigSwitches::Get<std::string>(Switches::adFreeWhen);
    const bool isOff = condition.empty() || condition == "off";
    return own.value = !isOff && ConditionEvaluator::Evaluate(condition).value_or(false);
}
