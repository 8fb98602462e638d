#include "game/screens/battle_hud.h"
#include "engine/motion/tweens.h"
#include "engine/picture/room.h"
#include "engine/system/application.h"
#include "engine/system/input.h"
#include "engine/ui/controls.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/names.h"
#include "game/core/object_pool.h"
#include "game/data/tables/localization.h"
#include "game/data/tables/number_text.h"
#include "game/framework/event_bus.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/screens/names.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/gained_token.h"
#include "game/ui/popups/rewards/buff_icon_view.h"
#include "game/ui/popups/run/pause_panel.h"

// Skills that will be used up, or strike now and then: their icons stay in sight.
static constexpr int watchedSkills[] = {Skills::survival,  Skills::block,          Skills::curseBreaker,
                                        Skills::sureCrits, Skills::critEverySixth, Skills::stumbling};

void BattleHud::Awake() {
    Service<Application>().onFocusLost.Add(this, [this] { isPauseDue = true; });
    EventBus::Listen(this, Events::heroProgress, [this] { RefreshExperience(); });
    EventBus::Listen(this, Events::bossHealth, [this] { RefreshBossBar(); });
    EventBus::Listen(this, Events::skillGained, [this](int id) {
        ShowStatuses();
        GainedToken::Show(SkillCell(id));
    });
    EventBus::Listen(this, Events::abilityGained, [this](int id) {
        ShowStatuses();
        if (DataTable<AbilityRow>::Need(id).kind == AbilityRow::RoomReward) return;
        const RewardCell gained = AbilityCell(id);
        GainedToken::Show(gained);
        QueueNotice(gained.name, gained.about);
    });
}

void BattleHud::Start() {
    ShowExpBar();
    if (!GameRoot::get_Instance().hero) return;
    shownCoins = Hero().experience.runCoins;
    coinText->text = NumberText(shownCoins);
    RefreshExperience();
    power.current = power.target;
    power.Start();
}

void BattleHud::Refresh() {
    const LevelController& run = LevelController::get_Instance();
    if (shownModifiers != run.offers) {
        shownModifiers = run.offers;
        modifiers.clear();
        for (const int id : run.offers) modifiers.push_back(ModifierCell(id));
    }
    if (run.level >= 0) showsRoom = !run.isIntroduction;  // else it is over
    const auto board = GameRoot::get_Instance().levelObject;
    isOnBrightFloor = board && board->gameObject.Get<Room>()->theme == brightTheme;
}

// Not over a hero who is falling: he is about to be paid, and giving up would cost him that.
void BattleHud::OnPausePressed() {
    const bool isFalling = GameRoot::get_Instance().hero && Hero().dead;
    if (PanelManager::Top() || LevelController::get_Instance().isLeaving || isFalling) return;
    PanelManager::PushPanel(PanelId::Pause);
}

void BattleHud::Update() {
    if (Input::WentDown("Escape")) {
        if (PanelManager::Top<PausePanel>()) BasePanel::CloseTop();
        else OnPausePressed();
    }
    isPauseDue |= !Service<Application>().IsFocused();  // a panel may have closed by itself meanwhile
    if (!LevelController::get_Instance().isLeaving && std::exchange(isPauseDue, false)) OnPausePressed();
    if (!GameRoot::get_Instance().hero) return;
    ShowHealth();
    ShowRoom();
    ShowCoins();
    expBar->value = static_cast<float>(power.current - std::floor(power.current));
}

void BattleHud::ShowHealth() {
    const PlayerController& hero = Hero();
    healthBar->max = static_cast<float>(hero.maxHp);
    healthBar->value = static_cast<float>(hero.hp);
    healthText->text = NumberText(std::max(hero.hp, 0));
}

void BattleHud::ShowRoom() {
    const LevelController& run = LevelController::get_Instance();
    if (run.level < 0 || std::exchange(shownRoom, run.level) == run.level) return;
    ShowStatuses();  // a run that goes on brings them with its first room
    roomText->text = Localization::Fill(Texts::room, shownRoom);
    const LevelRow* chapter = DataTable<LevelRow>::Get(run.chapterId);
    roomBar->gameObject.SetActive(chapter && run.mode != GameMode::Endless);
    if (chapter) roomBar->max = static_cast<float>(chapter->stageCount);
    roomBar->value = static_cast<float>(shownRoom);
}

void BattleHud::ShowCoins() {
    const int coins = Hero().experience.runCoins;
    if (shownCoins == coins) return;
    shownCoins = std::min(shownCoins + 1, coins);
    coinText->text = NumberText(shownCoins);
}

void BattleHud::RefreshExperience() {
    const HeroExperience& hero = Hero().experience;
    const bool isHighest = LevelController::get_Instance().mode != GameMode::Endless && hero.runLevel > hero.levelCap;
    power.target = hero.runLevel + (isHighest ? 0 : hero.exp / std::max(hero.expNeeded, 1.0f));
    levelText->text = isHighest ? Localization::Get(Texts::fullPower) : Localization::Fill(Texts::power, hero.runLevel);
}

void BattleHud::ShowExpBar() {
    expBar->gameObject.SetActive(true);
    bossGroup->SetActive(false);
}

// The bar comes down from the upper edge, and fills.
void BattleHud::ShowBossBar(int fullHealth) {
    expBar->gameObject.SetActive(false);
    bossGroup->SetActive(true);
    const GameMode mode = LevelController::get_Instance().mode;
    bossPicture = mode == GameMode::Heroic ? Pictures::heroicBoss
                  : mode == GameMode::Hard ? Pictures::hardBoss
                                           : Pictures::boss;
    const float place = expBar->transform.localPosition.y;
    bossGroup->transform.localPosition.y = place + 150;
    Tweens::Start(bossGroup).Append(MoveLocalYTo(bossGroup, place).In(0.35f).With(Ease::OutBack));
    for (const auto& each : {bossBar, bossTrailBar}) {
        each->max = static_cast<float>(fullHealth);
        each->value = 0;
        Tweens::Start(each).Interval(0.25f).Append(SlideTo(each, each->max).In(0.6f));
    }
}

void BattleHud::RefreshBossBar() {
    const EntityList& monsters = EntityList::get_Instance();
    const int health = monsters.BossHealth(false);
    if (health <= 0) return ShowExpBar();
    if (!bossGroup->IsActiveSelf()) return ShowBossBar(monsters.BossHealth(true));
    Tweens::Kill(bossBar);
    bossBar->value = static_cast<float>(health);
    Tweens::Start(bossTrailBar).Interval(0.3f).Callback([this] {  // to where it is by then
        Tweens::Start(bossTrailBar).Append(SlideTo(bossTrailBar, bossBar->value).In(0.3f));
    });
}

void BattleHud::ShowStatuses() {
    for (const auto& each : statuses->GetAllInChildren<BuffIconView>(false)) ObjectPool::Recycle(each->gameObject);
    const auto show = [&](BuffIconView::Kind kind, int id) {
        ObjectPool::Spawn(Prefabs::buffIcon, statuses)->Get<BuffIconView>()->Show(kind, id);
    };
    for (const int id : watchedSkills)
        if (PlayerSkillSet::Has(id)) show(BuffIconView::Kind::Skill, id);
    if (ItemEffects::HasItem(Abilities::spareLife)) show(BuffIconView::Kind::Item, Abilities::spareLife);
    statuses->Get<Layout>()->Rebuild();  // the pool may have brought the same icons back to its middle
}

void BattleHud::QueueNotice(const std::string& title, const std::string& text) {
    if (LevelController::get_Instance().pendingJumpLevel > 0) return;  // there are many, for the rooms left out
    notices.emplace_back(title, text);
    if (!notice->IsActiveSelf()) ShowNotice();
}

// The notice comes in from the left, and leaves on the right.
void BattleHud::ShowNotice() {
    notice->SetActive(!notices.empty());
    if (notices.empty()) return;
    std::tie(noticeTitle, noticeText) = notices.front();
    notices.pop_front();
    const float outside = gameObject.Get<RectTransform>()->Size().x / 2 + 300;
    notice->transform.localPosition.x = -outside;
    Tweens::Start(notice)
        .Append(MoveLocalXTo(notice, 60).In(0.5f))
        .Append(MoveLocalXTo(notice, 0).In(0.05f))
        .Interval(3)
        .Append(MoveLocalXTo(notice, -60).In(0.05f))
        .Append(MoveLocalXTo(notice, outside).In(0.5f))
        .Callback([this] { ShowNotice(); });
}
