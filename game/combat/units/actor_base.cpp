#include "game/combat/units/actor_base.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "game/combat/units/names.h"
#include "game/combat/units/skill_timeline.h"

void ActorBase::Awake() { animator = gameObject.GetInChildren<Animator>(); }

void ActorBase::RunSchedule() { schedule.Advance(DeltaTime() * (animator ? animator->speed : 1), this); }

void ActorBase::SetAnimSpeed(float speed) {
    animator->speed = speed;
    Tweens::SetSpeed(gameObject, speed);
}

void ActorBase::SetAttackSpeed(float factor) { animator->SetFloat(Parameters::attackSpeed, factor); }

void ActorBase::EndAction() {
    schedule.Clear();
    if (!animator) return;
    SetAttackSpeed(1);
    animator->Play(States::idle);
}

void ActorBase::PlayClip(const std::string& name, float duration) {
    const Clip* clip = animator->FindClip(name);
    if (!clip) Log(fmt::format("{}: {} has no clip {}", Describe(), animator->clips, name));
    if (!clip || clip->length <= 0) return;
    animator->Play(name);
    if (duration < 0) duration = clip->length;
    SetAttackSpeed(clip->loop ? 1 : clip->length / duration);
    if (!clip->loop) return;
    schedule.Add(
        [this, name] {
            if (animator->State() == name) animator->Play(States::idle);
        },
        duration);
}

void ActorBase::PlayTimeline(int id) {
    const SkillTimeline* timeline = SkillTimelineLibrary::Find(id);
    if (!timeline) return;
    for (const SkillTimeline::Moment& moment : timeline->moments)
        schedule.Add([this, &moment] { moment.Run(*this); }, moment.time);
}
