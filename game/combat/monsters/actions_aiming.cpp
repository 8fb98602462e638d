#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/picture/picture.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/units/action_text.h"
#include "game/combat/units/names.h"
#include "game/core/rays.h"

#include <algorithm>

// Aiming.

void Read(const Value& from, AimTime& to, const Place& at) { ReadFirstParts(from, to, at); }
void Read(const Value& from, AimLeads& to, const Place& at) { ReadFirstParts(from, to, at); }

// Returns what ends it. An attack whose clip was cut off then goes on just after the event that has called this.
static std::function<void()> HoldPose(Monster& monster, const AimTime& time) {
    const std::string attack = monster.skill.attacking ? monster.animator->State() : "";
    const float share = monster.animator->StateShare() + 0.1f;
    if (time.clip.empty()) monster.animator->SetFloat(Parameters::attackSpeed, 0);
    else monster.PlayClip(time.clip, time.seconds + 0.1f);  // so that it still plays at the end
    return [=, clip = time.clip, self = Ref(monster)] {
        if (!self) return;
        self->animator->SetFloat(Parameters::attackSpeed, 1);
        if (!attack.empty() && !self->dead && self->animator->State() == clip) self->animator->Play(attack, share);
    };
}

// As many as there are angles.
static std::vector<Ref<Line>> TakeLines(Monster& monster, GameObject& eye, std::size_t count, unsigned mask) {
    auto& lines = monster.aimLines;
    while (lines.size() < count) {
        const auto line = GameUtil::CreateAimLine(eye, mask, 0, 1);
        if (!line) break;  // nothing stands there that it could end at
        lines.push_back(line);
    }
    return {lines.begin(), lines.begin() + std::min(count, lines.size())};
}

void AimAndCast(Monster& monster, const AimTime& time, const std::string& action, const std::string& argument,
                const AimLeads& leads, int mask, const std::vector<float>& angles) {
    if (monster.dead) return;
    std::vector<float> yaws{0};
    yaws.insert(yaws.end(), angles.begin(), angles.end());
    GameObject& eye = monster.aimFromMuzzle ? *monster.firePoint : monster.gameObject;
    const auto lines = TakeLines(monster, eye, yaws.size(), mask);
    for (const auto& each : lines) each->startWidth = each->endWidth = time.width;

    const auto until = [&](float moment) -> Timeline& {
        return Tweens::Start(monster.gameObject).Interval(std::max(moment, 0.0f));
    };
    until(time.seconds - leads.turn).OnUpdate([&monster] { monster.TurnToHero(); });
    until(time.seconds - leads.lines)
        .OnUpdate([=, &eye, bounces = monster.bounceCount] {
            for (std::size_t i = 0; i < lines.size(); ++i)
                GameUtil::DrawBounceLine(eye, *lines[i], bounces, mask, yaws[i]);
        })
        .OnKill([lines] {
            for (const auto& each : lines)
                if (each) each->gameObject.SetActive(false);
        });
    until(time.seconds).OnKill(HoldPose(monster, time));
    until(time.seconds + leads.delay).OnComplete([=, &monster] {
        if (monster.aiState->state == MonsterState::Attacking) CallAction(monster, action, argument);
        else monster.skill.attacking = false;
    });
}

// Chaining.

void RepeatAction(Monster& monster, float interval, Repeats count, const std::string& action,
                  const std::string& argument, bool atOnce, bool ends) {
    std::string text = argument;
    std::replace(text.begin(), text.end(), '+', '_');
    const auto call = [=, &monster] {
        if (!CallAction(monster, action, text)) ThrowBadData("there is no action " + action);
    };
    if (atOnce) call();
    Timeline& row = Tweens::Start(monster.gameObject);
    for (int i = atOnce ? 1 : 0; i < count; ++i) row.Interval(interval).Callback(call);
    row.OnUpdate([&row, &monster] {
        if (monster.aiState->state != MonsterState::Attacking) row.Kill();
    });
    if (ends) row.OnComplete([&monster] { monster.EndAction(); });
}

void PlayStateThen(Monster& monster, const std::string& clip, float seconds, const std::string& next) {
    if (seconds <= 0) return monster.animator->Play(next);
    monster.animator->Play(clip);
    Tweens::Start(monster.gameObject).Interval(seconds).OnKill([=, self = Ref(monster)] {
        if (self && self->animator->State() == clip) self->animator->Play(next);
    });
}
