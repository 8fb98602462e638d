#include "app/simple_player.h"
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/physics/navigation.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "engine/scene/scene.h"
#include "engine/system/input.h"
#include "engine/ui/ui.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/shots/explosive.h"
#include "game/combat/shots/lobbed_bomb.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/entity_list.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "game/level/trap_hazard.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"
#include "game/ui/popups/abilities/sliding_choice_panel.h"
#include "game/ui/popups/run/revive_panel.h"
#include "game/ui/popups/run/run_result_panel.h"

#include <glm/geometric.hpp>

using namespace std::chrono_literals;

constexpr float heroRadius = 0.7f;

static Vec2 OnBoard(Vec3 way) { return {way.x, way.z}; }

void SimplePlayer::Play(std::chrono::duration<double> time) {
    for (long frames = std::lround(time / 0.02s); frames > 0; --frames) {
        stage->Root();
        Step(0.02f);
        stage->Run(0.02s);
    }
}

void SimplePlayer::Step(float seconds) {
    if ((secondsLeft -= seconds) < 0) Decide();
    const Vec2 pad{360, 300}, finger = touches ? pad + 60.0f * way : pad;
    if (runs || touches) Service<Input>().Touch(finger, runs);
    touches = runs;
}

void SimplePlayer::Answer(BasePanel& panel) {
    if (const auto results = PanelManager::Top<RunResultPanel>()) {
        if (panel.canvasGroup->interactable) results->GoHome();
    } else if (const auto choice = PanelManager::Top<SkillChoicePanel>()) {
        if (choice->canChoose) choice->OnChoicePicked(0);
    } else if (const auto element = PanelManager::Top<SlidingChoicePanel>()) {
        element->OnChoose(0, 0);
    } else if (const auto offer = PanelManager::Top<RevivePanel>(); offer && offer->isFree) {
        offer->OnReviveClicked();
    } else if (panel.panelKey != NameOf<BasePanel>()) {  // that one is the lid, between two scenes
        BasePanel::CloseTop();
    }
}

static void BeginNextRun() {
    for (const auto& each : Service<Scene>().root.GetAllInChildren<Button>(false))
        if (each->onClick.Calls("StartRun")) each->Press(), each->Release();
}

// Each decision holds for a moment, as people's do.
void SimplePlayer::Decide() {
    secondsLeft = 0.24f;
    const Ref<PlayerController> hero = GameRoot::get_Instance().hero;
    const Ref<BasePanel> panel = PanelManager::Top();
    const bool isDown = hero && hero->dead;
    if (hero && !isDown && !panel) return Move();
    runs = false;
    if (!hero && !panel) return BeginNextRun();
    if (panel && (!isDown || habit == Habit::Shoots)) Answer(*panel);  // the others stay on the floor
}

void SimplePlayer::Move() {
    if (touches && !Hero().moving) {  // the finger has come down on something else, so he lifts it
        runs = false;
        return;
    }
    const bool isCleared = LevelController::get_Instance().roomFinished;
    const bool takesStep = StepEarns(), isEarning = takesStep || WalkEarns();
    const bool isInVain = ShootsInVain(isEarning) || IsTooFar(),
               isTight = SafeTime(Hero().transform.Position()) < (runs ? 0.7f : 0.25f);
    runs = habit != Habit::Stands && (isCleared || isTight || isInVain || isEarning || habit == Habit::Flees);
    if (!runs) return;
    if (takesStep) secondsLeft = 0.05f;
    if (isCleared) way = WayOn();
    else if (isInVain && !isTight && habit != Habit::Flees) way = WayToMonster();
    else way = WayOut();
}

// What a sign does. A comet strikes about two monsters, a shield none, and he may get any of those that he has.
static float AttacksInSign(const PlayerController& hero) {
    float sum = 0;
    for (const auto& [number, sign] : hero.attacks.skillEffects)
        if (sign.kind != EffectKind::Shield) sum += sign.value * (sign.kind == EffectKind::Comet ? 2 : 1.5f);
    const int signs = ItemEffects::HasItem(Abilities::twinElements) ? 2 : 1;
    const int stars = 1 + ItemEffects::get_Instance().count2004;
    return sum / static_cast<float>(hero.attacks.skillEffects.Count()) * signs / stars;
}

// What a walk readies, as the gauge above him shows, strikes many at once. So in a crowd it is worth more than the attacks
// that he misses meanwhile. The lamplighter's strikes only one.
bool SimplePlayer::WalkEarns() {
    const PlayerController& hero = Hero();
    if (!hero.HasTarget() || hero.heroKind == HeroId::Lamplighter || !hero.hpBar->timerObject->IsActive()) return false;
    const float left = (1 - hero.hpBar->timerFill->fillAmount) * hero.attacks.specialCooldownBase;
    const bool isForSign = hero.heroKind == HeroId::Stargazer;
    const auto crowd = static_cast<float>(EntityList::get_Instance().units.size());
    return left < hero.actionInterval * (isForSign ? AttacksInSign(hero) : crowd);
}

// With a full gauge, the jester strikes all around him after a step. Right after a blow it costs no time.
bool SimplePlayer::StepEarns() const {
    const PlayerController& hero = Hero();
    return !runs && hero.HasTarget() && hero.charge.burstActive && !hero.channels.spinActive &&
           GameTime() - hero.attacks.lastAttackTime < 0.3f;
}

// Something stands in the way of the shots, so it walks a little nearer, and tries again.
bool SimplePlayer::ShootsInVain(bool isEarning) {
    int health = 0;
    for (const Ref<Unit>& each : EntityList::get_Instance().units) health += each ? each->hp : 0;
    if (std::exchange(lastHealth, health) != health) vainDecisions = 0;
    else if (!isEarning) ++vainDecisions;
    return health > 0 && vainDecisions % 12 > 8;
}

// Blades must come near. A leap or a dash begins as soon as he stops.
bool SimplePlayer::IsTooFar() const {
    const PlayerController& hero = Hero();
    if (!hero.HasTarget() || hero.targeting.DistanceTo(*hero.currentTarget) <= hero.attackRange.current) return false;
    return !runs || (hero.heroKind != HeroId::Jester && !hero.currentTarget->IsTargetMarkShown());
}

Vec2 SimplePlayer::WayTo(Vec3 goal) {
    const Vec3 place = Hero().transform.Position();
    const Vec2 way = OnBoard(Service<NavBoard>().NextCorner(place, goal, heroRadius) - place);
    return glm::length(way) > 0.01f ? glm::normalize(way) : Vec2(0, 1);
}

Vec2 SimplePlayer::WayToMonster() {
    for (const Ref<Unit>& each : EntityList::get_Instance().units)  // the nearest first
        if (each) return WayTo(each->transform.Position());
    return {0, 1};
}

// To whoever waits in the room, and then to the gate.
Vec2 SimplePlayer::WayOn() {
    if (!GameRoot::get_Instance().levelObject) return {0, 1};  // the first frame of a run that goes on
    for (const Ref<GameObject>& each : LevelController::get_Instance().blockers)
        if (each) return WayTo(each->transform.Position());
    const Vec3 place = Hero().transform.Position(), inFront = BoardBuilder::get_Instance().RowPosition(1);
    if (std::abs(place.x - inFront.x) < 2 && place.z > inFront.z - 1) return {0, 1};
    return WayTo(inFront);
}

// To where he can stand longest before something hits him; where all ways are equal, on as before.
Vec2 SimplePlayer::WayOut() const {
    const Vec3 place = Hero().transform.Position();
    Vec2 best = -way;
    float longest = 0;
    for (int angle = 0; angle < 360; angle += 45)
        for (const float length : {2.3f, 4.6f}) {
            const Vec3 ahead = FromEuler({0, angle, 0}) * Vec3(0, 0, 1), end = place + length * ahead;
            if (!HeroFooting::CanStandAt(end) || !Hero().footing.CanGo(end - place)) continue;
            const float time = SafeTime(end) + 0.1f + 0.05f * glm::dot(OnBoard(ahead), way) - 0.02f * length;
            if (time > longest) longest = time, best = OnBoard(ahead);
        }
    return best;
}

// How far something that moves straight ahead gets until it hits whoever stands at this place.
static float WayUntilHit(const Transform& mover, Vec3 place) {
    const Vec3 way = GameUtil::WithY(place - mover.Position(), 0), ahead = GameUtil::Forward(mover);
    const float along = glm::dot(way, ahead);
    return along > 0 && glm::length(way - ahead * along) < 1.4f ? along : 100;
}

static bool IsInBeam(const Monster& monster, Vec3 place) {
    return std::ranges::any_of(monster.beamLines, [place](const Ref<Line>& each) {
        if (!each->gameObject.IsActive() || each->points.empty()) return false;
        const Vec3 start = each->points.front(), way = GameUtil::Direction(each->points.back() - start);
        const Vec3 there = GameUtil::WithY(place, start.y) - start;
        return glm::dot(there, way) > 0 && glm::length(glm::cross(there, way)) < 2;
    });
}

// Seconds until whoever stands at this place is hit.

static float TimeUntilHit(const Monster& monster, Vec3 place) {
    const float way = WayUntilHit(monster.transform, place),
                distance = glm::distance(place, monster.transform.Position());
    if (IsInBeam(monster, place) || (monster.animator->State() == "windup" && way < 9)) return 0;
    const bool leaps = !monster.hitCollider->IsActive();
    const bool rushes = monster.moveSpeed > 5 || monster.skill.isDashing || leaps;
    return std::min((distance - 1.7f) / 3.2f, rushes ? way / 14 : 100);
}

static float TimeUntilHit(const Explosive& bomb, Vec3 place) {
    if (glm::distance(place, bomb.transform.Position()) > 2.2f) return 100;
    return bomb.delay - static_cast<float>(GameTime() - bomb.spawnTime);
}

// None in puddles and where a bomb is about to land.
float SimplePlayer::SafeTime(Vec3 place) {
    float time = 1.5f;  // is long enough
    for (const Ref<Unit>& each : EntityList::get_Instance().units)
        if (each && !each->dead && each->gameObject.IsActive())
            time = std::min(time, TimeUntilHit(dynamic_cast<const Monster&>(*each), place));
    const GameObject& things = *PooledEffectGroup::get_Instance().effectHolder;
    for (const auto& each : things.GetAllInChildren<ProjectileBase>(false)) {
        if (each->gameObject.layer != Layers::monsterShot) continue;
        const bool isBomb = dynamic_cast<const LobbedBomb*>(each.Get());
        if (!isBomb) time = std::min(time, WayUntilHit(each->transform, place) / each->speed);
        else if (glm::distance(place, each->targetPoint) < 2.5f) return 0;
    }
    for (const auto& each : things.GetAllInChildren<Explosive>(false))
        time = std::min(time, TimeUntilHit(*each, place));
    for (const auto& each : things.GetAllInChildren<DamageZone>(false))
        if (each->targetTag == Tags::hero && glm::distance(place, each->transform.Position()) < 2.2f) return 0;
    const Ref<BoardBuilder>& board = GameRoot::get_Instance().levelObject;
    if (!board) return time;
    for (const auto& each : board->gameObject.GetAllInChildren<TrapHazard>(false))
        if (glm::distance(place, each->transform.Position()) < 2) return 0;
    return time;
}
