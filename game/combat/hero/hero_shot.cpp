#include "game/combat/hero/hero_shot.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/run/names.h"

#include <glm/geometric.hpp>

constexpr float jumpRange = 10;

void HeroShot::Launch() {
    ProjectileBase::Launch();
    const StatusId shown = statusIds.empty() ? StatusId::None : Service<Random>().Pick(statusIds);
    for (const StatusId each : {StatusId::None, StatusId::Poison, StatusId::Burn, StatusId::Frost, StatusId::Lightning})
        if (const auto look = gameObject.Find(MemberName(each))) look->SetActive(each == shown);
}

void HeroShot::OnCollisionEnter(const Collision& collision) {
    if (!IsActive()) return;
    GameObject& struck = collision.other.gameObject;
    if (struck.tag != Tags::monster) return HitObstacle(collision);
    Unit& monster = *struck.Get<Unit>();
    Hit(monster, ItemEffects::HasItem(Abilities::strongPush) ? 4.5f : 1);
    End();
    if (ItemEffects::get_Instance().projectileBonusB != 0) return ChainToNearest(monster);
    if (penetration > 0) damage.Scale(penetration);
    else ObjectPool::Recycle(gameObject);
}

void HeroShot::Hit(Unit& monster, float push) {
    PlayerController& hero = Hero();
    if (hero.heroKind == HeroId::Lamplighter) SoundManager::PlaySound(Sounds::sparkHit);
    if (hero.heroKind == HeroId::Stargazer) SoundManager::PlaySound(Sounds::starHit);
    if (ItemEffects::HasItem(Abilities::extraHit)) {
        DamageInfo extra = hero.CreateDamage();
        extra.Scale(ItemEffects::ValueOf(Abilities::extraHit) * (statusIds.size() + 1)).SetKind(HitKind::Attack);
        monster.TakeHit(extra);
    }
    monster.TakeHit(damage);
    monster.ApplyStatusHits(statusIds);
    monster.Knockback(GameUtil::Forward(transform) * (push * hero.stats.pushForce));
}

void HeroShot::HitObstacle(const Collision& collision) {
    const int before = bounceCount;
    if (Bounce(collision)) {
        if (bounceCount > before && damage.source) damage.RollModifiers();
        return;
    }
    PlayHitEffect(collision.point);
    ObjectPool::Recycle(gameObject);
}

void HeroShot::ChainToNearest(const Unit& from) {
    Ref<Unit> next;
    float nearest = jumpRange;
    for (const Ref<Unit>& each : EntityList::get_Instance().Seen()) {
        if (each.Get() == &from) continue;
        const float distance = glm::distance(each->transform.Position(), from.transform.Position());
        if (distance > nearest || (next && distance == nearest)) continue;
        nearest = distance;
        next = each;
    }
    if (!next || bounceCount >= ItemEffects::get_Instance().projectileBonusB) return ObjectPool::Recycle(gameObject);
    GameUtil::LookAt(transform, next->transform.Position());
    ++bounceCount;
    damage.Scale(ItemEffects::ValueOf(Abilities::jumpingShots)).RollModifiers();
}
