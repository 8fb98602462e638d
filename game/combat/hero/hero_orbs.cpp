#include "game/combat/hero/hero_orbs.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "engine/motion/tweens.h"
#include "engine/picture/picture.h"
#include "game/combat/hero/motion_step.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"

#include <fmt/format.h>

static constexpr struct {
    int ability;
    StatusId status;  // none: shields
} givers[] = {{14, StatusId::Poison},    {15, StatusId::Burn},        {16, StatusId::Frost},
              {17, StatusId::Lightning}, {1006, StatusId::Poison},    {1007, StatusId::Burn},
              {1008, StatusId::Frost},   {1009, StatusId::Lightning}, {5001, StatusId::Burn},
              {5002, StatusId::Frost},   {5003, StatusId::Lightning}, {5004, StatusId::Poison},
              {1011, StatusId::None},    {5010, StatusId::None}};

bool HeroOrbs::HasAny(StatusId id) {
    return std::ranges::any_of(
        givers, [=](const auto& each) { return each.status == id && ItemEffects::HasItem(each.ability); });
}

void HeroOrbs::Refresh() {
    GameObject& middle = *hero.gameObject.Find(Parts::orbits);
    std::vector<Ref<GameObject>> pairs;
    for (const auto& child : middle.Children())
        if (child->IsActiveSelf()) pairs.push_back(*child);
    for (const auto& each : pairs) ObjectPool::Recycle(*each);
    pairs.clear();

    for (const auto& [ability, status] : givers) {
        if (!ItemEffects::HasItem(ability)) continue;
        const auto pair = ObjectPool::Spawn(fmt::format(Prefabs::orbit, MemberName(status)), middle);
        if (!pair) continue;
        pairs.push_back(pair);
        const int damage = RoundToInt(ItemEffects::ValueOf(ability) * hero.attack.current);
        for (const Ref<MotionStep>& each : pair->GetAllInChildren<MotionStep>()) each->Apply(status, hero, damage);
    }
    for (std::size_t i = 0; i < pairs.size(); ++i)  // over half a turn, since each has two sides
        pairs[i]->transform.localRotation = FromEuler({0, 180.0f * i / pairs.size(), 0});
}

void HeroOrbs::SendAway(float seconds) {
    const Ref<GameObject> orbits = hero.gameObject.Find(Parts::orbits);
    Tweens::Kill(orbits);  // the end of the last time
    orbits->SetActive(false);
    Tweens::Start(orbits).Interval(seconds).Callback([orbits] { orbits->SetActive(true); });
}

// Two of each element that he holds fly through the target, one after the other. Each further element makes them
// stronger.
void HeroOrbs::LaunchElementOrbs(const Unit& target, float factor) {
    constexpr float interval = 0.05f, flight = 0.7f;  // seconds
    std::vector<StatusId> orbs;                       // each status has the number of the ability that brings its orbs
    for (const StatusId each : {StatusId::Poison, StatusId::Burn, StatusId::Frost, StatusId::Lightning})
        if (ItemEffects::HasItem(static_cast<int>(each))) orbs.insert(orbs.end(), 2, each);
    if (orbs.empty()) return;
    const auto count = static_cast<float>(orbs.size());
    SendAway(count * interval + flight);
    const int damage = static_cast<int>(hero.attack.current * (factor * (count / 2 + 1) / count));
    float delay = 0;
    for (const StatusId each : orbs) {
        const auto orb = PooledEffectGroup::Spawn(fmt::format(Prefabs::orb, MemberName(each)));
        if (!orb) return;
        orb->Get<MotionStep>()->Apply(each, hero, damage, MotionStep::Mode::Still);
        const Quat turn = FromEuler({0, static_cast<float>(Service<Random>().Range(-30, 30)), 0});
        const Vec3 way = turn * GameUtil::Forward(hero.transform);
        const Vec3 start = GameUtil::WithY(target.transform.Position() - way * 20.0f, 2);
        orb->transform.SetPosition(start);
        orb->SetActive(false);
        orb->Get<Sprite>()->turn = GameUtil::YawTo(Vec3(0), way);
        Tweens::Start(orb)
            .Interval(delay)
            .Callback([orb] { orb->SetActive(true); })
            .Append(MoveTo(orb, start + way * 30.0f).In(flight).With(Ease::Linear))
            .Callback([orb] { ObjectPool::Recycle(*orb); });
        Tweens::Start(orb)  // it grows long while it is fast
            .Interval(delay)
            .Append(ScaleTo(orb, Vec3(0.4f, 2, 1)).In(flight / 2).With(Ease::Linear))
            .Append(ScaleTo(orb, 1).In(flight / 2).With(Ease::Linear));
        delay += interval;
    }
}
