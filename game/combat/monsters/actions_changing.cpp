#include "engine/base/clock.h"
#include "engine/base/rounding.h"
#include "engine/physics/physics.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/core/sound_manager.h"

// As it weakens.

void Monster::CheckHpTriggers() {
    for (HpTrigger& each : hpTriggers) {
        if (GameTime() - each.lastTime < each.cooldown || HealthShare() > each.hpFraction) continue;
        if (each.hpFraction <= 0) attack.current = RoundToInt(row->beamFactor * attack.baseValue);
        each.lastTime = GameTime();
        each.onTrigger.Send();
    }
}

void QueueEvent(Monster& monster, int skill) { monster.pendingEvents.push_back(skill); }
void ClearEvents(Monster& monster) { monster.pendingEvents.clear(); }

void ApplyEnrage(Monster& monster) {
    if (monster.hp < 1) return;
    const float steps = std::trunc((1 - monster.HealthShare()) / monster.enrage.hpStep);
    monster.moveSpeed = monster.row->moveSpeed + monster.enrage.speedStep * steps;
}

void ScaleStateTimesByHealth(Monster& monster, float low, float high) {
    const float share = monster.HealthShare();
    if (share <= low || share >= high) return;
    const float seconds = monster.row->aiParameters.at(0) * (1 - (1 - share - low) / (high - low));
    for (const MonsterState each : {MonsterState::Idle, MonsterState::Moving})
        monster.aiState->durations[static_cast<int>(each)] = std::max(seconds, 0.0f);
}

void SetAiState(Monster& monster, MonsterState state) { monster.aiState->EnterState(state); }

// What it is like.

void SetPushImmune(Monster& monster, bool immune) { monster.pushImmune = immune; }
void PlaySoundByName(Monster&, const std::string& sound) { SoundManager::PlaySound(sound); }

void SetHitStatus(Monster& monster, EffectKind kind, float seconds) {
    monster.shot.effect = Unit::LastingEffect(kind, seconds);
}

void SetHitEffect(Monster& monster, EffectKind kind, float seconds) { SetHitStatus(monster, kind, seconds); }

void Hide(Monster& monster) {
    monster.isShown = false;
    monster.hitCollider->SetEnabled(false);
    monster.hpBar->gameObject.SetActive(false);
    if (monster.auraEffect) monster.auraEffect->SetActive(false);
}

void HideAll(Monster& monster) {
    monster.body->SetActive(false);
    Hide(monster);
}

void Show(Monster& monster) {
    monster.isShown = true;
    monster.body->SetActive(true);
    monster.hitCollider->SetEnabled(true);
    monster.hpBar->gameObject.SetActive(true);
}
