#pragma once

#include "game/combat/run/player_skill_set.h"
#include "game/progress/heroes/abilities.h"

// What strangers leave out, since the hero would pay for it in vain. What would do nothing for him in any case, nobody
// offers: ItemEffects::FilterCandidates and PlayerSkillSet::IsUseless know that.

constexpr float altarShare = 0.2f;  // of the full health, without what the run has added: an altar takes that
constexpr int furtherCost = 50;     // health that each further thing costs more, when he buys several at once

bool AreAtOdds(int ability, int other);     // one of them would do nothing
bool IsCoveredBy(int skill, int ability);   // it would do nothing beside this skill
bool IsSoldAtALoss(const AbilityRow& row);  // to whoever pays with health
bool IsSoldAtALoss(const SkillRow& row);
