#include "game/screens/battle_hud.h"
#include "engine/motion/tweens.h"
#include "engine/scene/scene.h"
#include "engine/ui/controls.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/level/names.h"
#include "game/level/run_end.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/screens/names.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/reward_panels.h"

// What the run has brought; behind it the next one begins.
static void ShowResults() {
    const RunResult& run = OnDemand<RunEnd>().last;
    auto& panel = PanelManager::PushPanel<RewardListPanel>(PanelId::RewardList);
    panel.Show(run.rewards, Localization::Fill(Texts::room, run.level),
               run.rewards.empty() ? Localization::Get(Texts::emptyPockets) : "");
    panel.whenClosed = [] { Service<Scene>().Load(Service<Scene>().current); };
}

void BattleHud::Awake() {
    EventBus::Listen(this, Events::heroProgress, [this] { RefreshExperience(); });
    EventBus::Listen(this, Events::bossHealth, [this] { RefreshBoss(); });
    EventBus::Listen(this, Events::runOver, ShowResults);
}

void BattleHud::Start() {
    ShowExpBar();
    if (!GameRoot::get_Instance().hero) return;
    shownCoins = Hero().experience.runCoins;
    coinText->text = std::to_string(shownCoins);
    RefreshExperience();
}

void BattleHud::Update() {
    if (!GameRoot::get_Instance().hero) return;
    ShowHealth();
    ShowRoom();
    ShowCoins();
}

void BattleHud::ShowHealth() {
    const PlayerController& hero = Hero();
    healthBar->max = static_cast<float>(hero.maxHp);
    healthBar->value = static_cast<float>(hero.hp);
    healthText->text = std::to_string(std::max(hero.hp, 0));
}

void BattleHud::ShowRoom() {
    const LevelController& run = LevelController::get_Instance();
    if (run.GetLevel() < 0 || std::exchange(shownRoom, run.GetLevel()) == run.GetLevel()) return;
    roomText->text = Localization::Fill(Texts::room, shownRoom);
    const LevelRow* chapter = DataTable<LevelRow>::Get(run.chapterId);
    roomBar->gameObject.SetActive(chapter && run.mode != Mode::Endless);
    if (chapter) roomBar->max = static_cast<float>(chapter->stageCount);
    roomBar->value = static_cast<float>(shownRoom);
}

void BattleHud::ShowCoins() {
    const int coins = Hero().experience.runCoins;
    if (shownCoins == coins) return;
    shownCoins = std::min(shownCoins + 1, coins);
    coinText->text = std::to_string(shownCoins);
}

void BattleHud::RefreshExperience() {
    const HeroExperience& hero = Hero().experience;
    const bool isHighest = LevelController::get_Instance().mode != Mode::Endless && hero.runLevel > hero.levelCap;
    expBar->max = hero.expNeeded;
    expBar->value = isHighest ? 0 : hero.exp;
    levelText->text =
        isHighest ? Localization::Get(Texts::highestLevel) : Localization::Fill(Texts::level, hero.runLevel);
}

void BattleHud::ShowExpBar() {
    expBar->gameObject.SetActive(true);
    bossGroup->SetActive(false);
}

void BattleHud::ShowBossBar(int fullHealth) {
    expBar->gameObject.SetActive(false);
    bossGroup->SetActive(true);
    for (const auto& each : {bossBar, bossTrailBar}) each->max = each->value = static_cast<float>(fullHealth);
}

void BattleHud::RefreshBoss() {
    const EntityList& monsters = EntityList::get_Instance();
    const int health = monsters.BossHealth(false);
    if (health <= 0) return ShowExpBar();
    if (!bossGroup->IsActiveSelf()) ShowBossBar(monsters.BossHealth(true));
    bossBar->value = static_cast<float>(health);
    Tweens::Start(bossTrailBar).Interval(0.3f).Callback([this] {  // to where it is by then
        Tweens::Start(bossTrailBar).Append(SlideTo(bossTrailBar, bossBar->value).In(0.3f));
    });
}
