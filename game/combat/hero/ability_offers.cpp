#include "game/combat/hero/ability_offers.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/names.h"
#include "game/data/tables/random_util.h"
#include "game/progress/game_data_manager.h"
#include "game/run/level_controller.h"
#include "game/save/saved_value.h"

#include <algorithm>

// What the player may choose from, and all that would bring the hero nothing.

namespace {
struct Candidate : WeightedEntry {
    int id, kind;
};
}

constexpr int oneMoreCard = 102;  // a skill

int ItemEffects::OfferCount() { return 3 + PlayerSkillSet::Has(oneMoreCard); }

std::vector<int> ItemEffects::FirstElements() {
    const int step = PlayerSkillSet::Has(Skills::earlyStars);
    return {Abilities::comets + step, Abilities::shields + step, Abilities::rings + step, Abilities::beams + step};
}

static bool Contains(const std::vector<int>& list, int id) { return std::ranges::find(list, id) != list.end(); }
static bool IsOwned(int id) { return ItemEffects::HasItem(id); }

static bool IsForNow(const AbilityRow& row, int heroKind, bool allow99, int kindFilter) {
    const LevelController& run = LevelController::get_Instance();
    const bool suitsHero = kindFilter == ItemEffects::anyKind
                               ? row.kind == heroKind || row.kind == AbilityRow::Anybody ||
                                     (allow99 && row.kind == AbilityRow::SpecialRoom)
                               : row.kind == kindFilter;
    const AbilityRecord* record = TableRegistry<AbilityRecord>::Get(row.id);
    return suitsHero && record && record->unlocked && ForMode(row.enabledByMode, run.mode) != 0 &&
           (row.lastChapter == 0 || run.chapterId <= row.lastChapter);
}

bool AreAtOdds(int ability, int other) {
    return Contains(DataTable<AbilityRow>::Need(ability).excludes, other) ||
           Contains(DataTable<AbilityRow>::Need(other).excludes, ability);
}

// The same, but a spin that lasts earns mirror shields after all.
static bool ExcludeEachOther(const AbilityRow& one, const AbilityRow& other) {
    const auto [first, second] = std::minmax(one.id, other.id);
    const bool isOfMirror = first >= Abilities::mirrorShield && first <= Abilities::shieldThorns;
    if (second == Abilities::secondSpin && isOfMirror && Hero().channels.EarnsShields()) return false;
    return AreAtOdds(first, second);
}

// Skill 1004 begins each element with its second step; without it, nobody gets as far as the fifth.
static bool FitsWhatIsOwned(const AbilityRow& row) {
    const bool startsLater = PlayerSkillSet::Has(Skills::earlyStars);
    if (row.step == (startsLater ? 1 : 5)) return false;
    if (!row.needs.empty() && !std::ranges::any_of(row.needs, IsOwned) && !(startsLater && row.step == 2)) return false;

    const auto& counts = ItemEffects::get_Instance().counts;
    const int most = ForMode(row.maxCountByMode, LevelController::get_Instance().mode);
    if (const OwnedItem* owned = counts.Find(row.id); owned && most >= 0 && owned->count >= most) return false;
    return std::ranges::none_of(counts, [&](const auto& each) {
        const AbilityRow* other = DataTable<AbilityRow>::Get(each.first);
        const bool isFarther = other && row.step > 0 && other->group == row.group && other->step > row.step;
        return isFarther || (other && ExcludeEachOther(*other, row));
    });
}

static bool IsStopped(std::vector<int> ModifierRow::*useless, int id) {
    return std::ranges::any_of(LevelController::get_Instance().offers, [&](int rule) {
        const ModifierRow* row = DataTable<ModifierRow>::Get(rule);
        return row && Contains(row->*useless, id);
    });
}

// Outside of endless play, the hero's levels have an end.
static bool HasLevelsAhead() {
    return LevelController::get_Instance().mode == GameMode::Endless ||
           Hero().experience.runLevel <= Hero().experience.levelCap;
}

static bool HasStrikingSign() {
    const auto& signs = Hero().attacks.skillEffects;
    return std::ranges::any_of(signs, [](const auto& each) { return each.first != HeroElements::Shield; });
}

template <auto Sum>
static bool Adds(const AbilityRow& row) {
    return row.adds == NameOf<Sum>();
}

// An ability that would bring the hero nothing, as he is now.
static bool IsUseless(const AbilityRow& row) {
    const LevelController& run = LevelController::get_Instance();
    const bool isIdle = run.mode != GameMode::Endless && Contains(row.idleChapters, run.chapterId);
    const bool isCovered = std::ranges::any_of(PlayerSkillSet::get_Instance().skills, [&](const auto& each) {
        const SkillRow* skill = DataTable<SkillRow>::Get(each.first);
        return skill && Contains(skill->excludes, row.id);
    });
    if (isIdle || isCovered || IsStopped(&ModifierRow::uselessAbilities, row.id)) return true;
    if (Adds<&ItemBonuses::expFactorBonus>(row)) return !HasLevelsAhead();
    if (Adds<&ItemBonuses::attackIntervalCut>(row) || row.id == Abilities::elementSpeed)
        return Hero().stats.IsFastest();
    if (Adds<&ItemBonuses::roomFactor>(row) || Adds<&ItemBonuses::gemDropChance>(row))
        return GameDataManager::get_Instance().levelRewardsOff;
    switch (row.id) {
        case Abilities::healing: return Hero().hp >= Hero().maxHp;
        case Abilities::steadyFire:  // he would only get weaker
            return Hero().stats.UsualInterval() * ItemEffects::ValueOf(row.id) <= Hero().stats.minAttackInterval;
        case Abilities::elementDamage: return !HasStrikingSign();
        default: return false;
    }
}

bool PlayerSkillSet::IsUseless(int id) {
    const StatusId element = DataTable<SkillRow>::Need(id).statusKind;
    if (element != StatusId::None && !Hero().stats.HasElement(element)) return true;
    if (id == oneMoreCard) return !HasLevelsAhead() && Hero().experience.pickedLevel >= Hero().experience.runLevel;
    return (id == Skills::overObstacles && IsOwned(Abilities::overObstacles)) ||
           (id == Skills::overWater && IsOwned(Abilities::overWater)) || IsStopped(&ModifierRow::uselessSkills, id);
}

bool IsCoveredBy(int skill, int ability) {
    const SkillRow& row = DataTable<SkillRow>::Need(skill);
    return Contains(row.excludes, ability) || Contains(row.brings, ability);
}

// Whoever pays with health wants more of it than an altar takes, and no less than it costs beside something else.
static bool IsTooLittle(float health, float hpFactor) {
    const auto full = static_cast<float>(Hero().stats.maxHpBase);
    return health <= altarShare * full || health < hpFactor * full + furtherCost;
}

// If he lacks no more than an altar takes, paying makes him full again, and a meal brings nothing.
bool IsSoldAtALoss(const AbilityRow& row) {
    const int full = Hero().stats.maxHpBase;
    if (row.id == Abilities::healing) return Hero().maxHp - Hero().hp <= RoundToInt(altarShare * full);
    if (Adds<&ItemBonuses::maxHpFlat>(row)) return IsTooLittle(row.intValue, row.hpFactor);
    return Adds<&ItemBonuses::maxHpFactor>(row) && IsTooLittle(row.value * full, row.hpFactor);
}

bool IsSoldAtALoss(const SkillRow& row) {
    constexpr int bigBreakfast = 105, sundayRoast = 117;  // a share of his health
    return (row.id == bigBreakfast || row.id == sundayRoast) &&
           IsTooLittle(row.factor * Hero().stats.maxHpBase, row.hpFactor);
}

std::vector<int> ItemEffects::FilterCandidates(const std::vector<int>& ids, int heroKind, bool allow99,
                                               int kindFilter) {
    std::vector<int> left;
    for (const int id : ids) {
        const AbilityRow* row = DataTable<AbilityRow>::Get(id);
        if (row && !IsUseless(*row) && IsForNow(*row, heroKind, allow99, kindFilter) && FitsWhatIsOwned(*row))
            left.push_back(id);
    }
    return left;
}

// Whoever has one of a family finds its others twice as often.
static int CandidateWeight(const AbilityRow& row) {
    const bool isRelated = std::ranges::any_of(ItemEffects::get_Instance().ownedIds, [&](int id) {
        const AbilityRow* owned = DataTable<AbilityRow>::Get(id);
        return owned && owned->group == row.group;
    });
    return isRelated ? 200 : 100;
}

// A new player's first choice as squire or smith shows what the hero can do.
static std::vector<int> FirstOffer(int heroKind) {
    static const std::map<int, std::vector<int>> offers = {{HeroId::Squire, {1005, 1007, 1018, 1006}},
                                                           {HeroId::Smith, {3008, 3005, 3031, 3003}}};
    SavedValue<bool> isGiven("first_ability_offer");
    const auto offer = offers.find(heroKind);
    if (isGiven || offer == offers.end()) return {};
    isGiven = true;
    return offer->second;
}

std::vector<int> ItemEffects::RollChoices(int count, int heroKind, bool unique, int kindFilter) {
    const auto wanted = static_cast<std::size_t>(count);
    if (kindFilter == anyKind)
        if (std::vector<int> first = FirstOffer(heroKind); !first.empty()) {
            first.resize(std::min(first.size(), wanted));
            return first;
        }
    std::vector<int> all;
    for (const auto& [id, row] : DataTable<AbilityRow>::get_Rows()) all.push_back(id);
    std::vector<Candidate> candidates;
    for (const int id : FilterCandidates(all, heroKind, false, kindFilter)) {
        const AbilityRow& row = DataTable<AbilityRow>::Need(id);
        candidates.push_back({{CandidateWeight(row)}, id, row.kind});
    }
    // Late in endless play he has everything, and no choice may be empty.
    if (candidates.empty() && kindFilter == anyKind)
        candidates.push_back({{1}, Abilities::healing, AbilityRow::Anybody});
    const std::size_t most = std::min(wanted, candidates.size());
    // Except in endless play, one of the first two is for everybody, and one for this hero alone.
    const bool mixesKinds = kindFilter == anyKind && LevelController::get_Instance().mode != GameMode::Endless;
    std::vector<int> choices;
    int firstKind = 0;
    while (choices.size() < most) {
        std::vector<Candidate> others = candidates;
        if (mixesKinds && choices.size() == 1)
            std::erase_if(others, [=](const Candidate& each) { return each.kind == firstKind; });
        const Candidate& next = *RandomUtil::WeightedChoice(others.empty() ? candidates : others);
        choices.push_back(next.id);
        if (choices.size() == 1) firstKind = next.kind;
        if (unique) std::erase_if(candidates, [id = next.id](const Candidate& each) { return each.id == id; });
    }
    return choices;
}

std::vector<int> PlayerSkillSet::RollChoices(int count, bool unique) {
    std::vector<int> candidates;
    for (const auto& [id, row] : DataTable<SkillRow>::get_Rows()) {
        const bool isOffered = ForMode(row.enabledByMode, LevelController::get_Instance().mode) == 1;
        if (isOffered && !(row.kind == SkillRow::Boon && Has(id)) && !IsUseless(id)) candidates.push_back(id);
    }
    const std::size_t most = std::min(static_cast<std::size_t>(count), candidates.size());
    std::vector<int> choices;
    while (choices.size() < most) {
        choices.push_back(Service<Random>().Pick(candidates));
        if (unique) std::erase(candidates, choices.back());
    }
    return choices;
}
