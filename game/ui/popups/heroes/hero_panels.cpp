#include "game/ui/popups/heroes/hero_panels.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/number_text.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/heroes/hero_numbers.h"
#include "game/progress/names.h"
#include "game/progress/run_start.h"
#include "game/run/game_root.h"
#include "game/services/analytics.h"
#include "game/ui/popups/heroes/names.h"

static int Chosen() { return GameDataManager::get_Instance().selection; }

void HeroLevelUpPanel::OnEnter() {
    BasePanel::OnEnter();
    const IdLevelState& state = GameDataManager::get_Instance().idLevels.Value()[Chosen()];
    Show(Chosen(), state.shownLevel, state.level);
}

void HeroLevelUpPanel::Show(int hero, int from, int to) {
    name = HeroName(hero);
    picture = HeroPicture(hero) + ":joy";
    fromLevel = from, toLevel = to;
    unlocks.clear();
    for (const UnlockCell& each : UnlocksOf(hero))
        if (each.level > from && each.level <= to) unlocks.push_back(each);
    auto& levels = GameDataManager::get_Instance().idLevels;
    IdLevelState& state = levels.Value()[hero];
    state.shownLevel = state.level;
    levels.Save();
    SoundManager::PlayOneShot(Sounds::levelUp);
}

void FirstHeroPanel::OnEnter() {
    BasePanel::OnEnter();
    options.clear();
    canStart = false;
    for (const int hero : {HeroId::Squire, HeroId::Lamplighter, HeroId::Smith})
        options.push_back({hero, HeroPicture(hero)});
}

void FirstHeroPanel::SelectOption(int option) {
    for (HeroOptionView& each : options) each.isSelected = false;
    HeroOptionView& chosen = options.at(option);
    chosen.isSelected = true;
    canStart = true;
    GameDataManager::SelectItem(chosen.heroId);
    if (!Analytics::HasLoggedOnce("first_hero", true))
        Analytics::LogSceneEvent(fmt::format("first_hero_{}", chosen.heroId));
}

// Whoever goes first belongs to the player.
void FirstHeroPanel::StartRun(bool playSound) {
    GameDataManager::UnlockRecord(Chosen());
    Analytics::LogEvent("first_hero", Chosen());
    if (playSound) SoundManager::PlaySound(Sounds::heroChosen);
    StartFirstLevel();
}

void FirstHeroPanel::SelectDefaultAndStart() {
    SelectOption(0);
    StartRun(false);
}

namespace {
struct StatSource {
    AffixStat affix;
    EquipType main = EquipType::None;  // with it the number is flat, else a share
};
}

static constexpr StatSource sources[] = {
    {AffixStat::Lightning},
    {AffixStat::Poison},
    {AffixStat::Burn},
    {AffixStat::Frost},
    {AffixStat::WalkerDamage, EquipType::WalkerDamage},
    {AffixStat::FlyerDamage, EquipType::FlyerDamage},
    {AffixStat::ShotGuard, EquipType::ShotGuard},
    {AffixStat::TouchGuard, EquipType::TouchGuard},
    {AffixStat::LethalChance},
    {AffixStat::CritDamage},
    {AffixStat::CritChance},
    {AffixStat::Dodge},
};

void EquipStatLine::Show(int newKind, int hero) {
    kind = newKind;
    const StatSource& source = sources[kind];
    const StatBonus bonus = EquipData::GetAffixTotals()[static_cast<std::size_t>(source.affix)];
    double share = bonus.ratio;
    if (source.affix == AffixStat::CritChance) share += DataTable<HeroRow>::Need(hero).critChance;
    if (source.affix == AffixStat::Dodge) share += HeroNumbers::dodgeChance;
    const bool isFlat = source.main != EquipType::None;
    value = BonusText(isFlat ? NumberText(EquipData::GetMainTotals()[source.main].value + bonus.value)
                             : PercentText(share));
}

void HeroStatsPanel::OnEnter() {
    BasePanel::OnEnter();
    Show(Chosen());
}

void HeroStatsPanel::Show(int hero) {
    rows.resize(std::size(sources));
    for (std::size_t i = 0; i < rows.size(); ++i) rows[i].Show(static_cast<int>(i), hero);
}
