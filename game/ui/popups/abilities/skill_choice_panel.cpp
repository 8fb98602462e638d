/*
 * Finds the choice that the hero has yet to make, draws and deals its cards, and applies the one
 * he picks. The run's counters and the hero's drawn cards hold the state, not the panel: FindDue
 * reads them, DrawCards fills the cards, and CountAsMade clears them and moves a counter on. After
 * a pick the same panel is built again for the next choice, and it closes when none is due.
 */
#include "game/ui/popups/abilities/skill_choice_panel.h"
#include "engine/picture/picture.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/core/sound_manager.h"
#include "game/run/level_controller.h"
#include "game/services/analytics.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/names.h"
#include "game/ui/popups/rewards/reward_video_offer.h"

#include <set>

static bool IsEndless() { return LevelController::get_Instance().mode == GameMode::Endless; }

// The first of the choices that the hero has yet to make. HeroGains::cards belongs to it, also after a restart.
std::optional<SkillChoicePanel::Choice> SkillChoicePanel::FindDue() {
    const LevelController& run = LevelController::get_Instance();
    const HeroExperience& experience = Hero().experience;
    using enum Occasion;
    // The order of these tests is the order of the choices: skills, then blank cards, then levels.
    if (run.skillChoices > 0) return Choice{Kind::Skill, run.pendingJumpLevel > 0 ? RunStart : Boss};
    if (PlayerSkillSet::HasPositive(Skills::blankCard)) return Choice{Kind::Ability, BlankCard};
    // Each level is a choice of its own. With pickedLevel 2 and runLevel 4 two are due, one after
    // the other; at 4 there are none.
    if (experience.pickedLevel >= experience.runLevel || experience.levelUpPending) return {};
    if (experience.pickedLevel == 0) return Choice{Kind::Ability, RunStart};
    return Choice{Kind::Ability, experience.pickedLevel >= experience.levelCap ? LastLevel : LevelUp};
}

void SkillChoicePanel::OpenIfDue() {
    if (PanelManager::Top<SkillChoicePanel>()) return;  // it goes on by itself
    if (Hero().dead || !FindNext()) return;             // RevivePanel asks again
    PanelManager::PushPanel<SkillChoicePanel>(PanelId::SkillChoice).Build();
}

// A set keeps one of each: 4, 7, 4 shrinks from three to two, so there is a repeat.
static bool HasRepeats(const std::vector<int>& drawn) {
    return std::set(drawn.begin(), drawn.end()).size() < drawn.size();
}

void SkillChoicePanel::DrawCards(const Choice& due, bool unique) {
    std::vector<int>& drawn = Hero().experience.cards;
    // Cards once drawn stay until they are cleared, so opening the panel again can't bring better
    // ones.
    if (!drawn.empty()) return;
    drawn = due.kind == Kind::Skill ? PlayerSkillSet::RollChoices(3, unique)
                                    : ItemEffects::RollChoices(ItemEffects::OfferCount(), Hero().heroKind, unique);
    if (HasRepeats(drawn)) Analytics::LogEventName("same_cards");
}

// Both steps belong together. With the cards left in place, the next choice would show the old
// ones; with the counter left as it was, FindDue would return the same choice for ever.
void SkillChoicePanel::CountAsMade(const Choice& choice) {
    Hero().experience.cards.clear();
    if (choice.kind == Kind::Skill) --LevelController::get_Instance().skillChoices;
    else if (choice.occasion == Occasion::BlankCard) PlayerSkillSet::Consume(Skills::blankCard);
    else ++Hero().experience.pickedLevel;
}

// Late in endless play, only a meal is left to choose. Then he eats without being asked, if he is hungry.
std::optional<SkillChoicePanel::Choice> SkillChoicePanel::FindNext() {
    auto due = FindDue();
    for (; due; due = FindDue()) {
        DrawCards(*due, false);
        // The whole list is compared, so a meal beside other cards is still a question. With three
        // levels due and only the meal left, the loop settles all three and returns none.
        if (due->kind == Kind::Skill || Hero().experience.cards != std::vector{Abilities::healing}) break;
        CountAsMade(*due);
        if (Hero().hp < Hero().maxHp) ItemEffects::Apply(Abilities::healing);
    }
    return due;
}

// Something must be due, or value() throws. The callers see to that: they come from FindNext, or
// they clear the cards without counting the choice.
void SkillChoicePanel::Build(bool unique) {
    const Choice due = FindDue().value();
    kind = due.kind, occasion = due.occasion;
    nextLevel = Hero().experience.pickedLevel + 1;
    DrawCards(due, unique);
    cards.clear();
    for (const int id : Hero().experience.cards) cards.push_back(kind == Kind::Skill ? SkillCell(id) : AbilityCell(id));
    hero = Hero().stats.row->figure;
    SetupOwnedStrip();
    // No pick counts until Deal has run to its end.
    canChoose = canRedraw = false;
    isNew = true;
}

void SkillChoicePanel::SetupOwnedStrip() {
    owned.clear();
    if (!IsEndless()) return;
    if (kind == Kind::Ability)
        for (const int id : ItemEffects::get_Instance().ListedIds()) owned.push_back(AbilityCell(id));
    else
        for (const auto& [id, count] : PlayerSkillSet::get_Instance().skills) owned.push_back(OwnedSkillCell(id));
}

void SkillChoicePanel::Animate() {
    BasePanel::Animate();
    // Only the first call after a Build deals, so animating the panel again leaves the cards on
    // the table.
    if (std::exchange(isNew, false)) Deal();
}

// The cards fall onto the table one after the other, and the last one the hardest.
void SkillChoicePanel::Deal() {
    const float pause = IsEndless() ? 0.1f : 0.3f;  // seconds
    GameObject& table = *content->Find(Parts::cards);
    for (std::size_t i = 0; i < cards.size(); ++i) {
        GameObject& card = *table.Children()[i];
        card.Get<RectTransform>()->sizeDelta.x = cards.size() > 3 ? 163 : 221;
        const Ref<CanvasGroup> group = card.Get<CanvasGroup>();
        const float strength = i + 1 == cards.size() ? 23 : 15;
        // The same card objects serve every choice, so what still moves them from the last deal
        // has to stop first.
        Tweens::Kill(card);
        card.transform.localScale = Vec3(3);
        group->alpha = 0;
        Tweens::Start(card)
            .Unscaled()
            .Interval(pause * static_cast<float>(i + 1) + 0.1f)
            .Callback([] { SoundManager::PlaySound(Sounds::card); })
            .Append(ScaleTo(card, 1).In(0.15f).With(Ease::OutBack))
            .Join(FadeTo(group, 1).In(0.15f))
            .Append(ShakePosition(table, {strength, strength, 0}, strength).In(0.1f));
    }
    Tweens::Kill(this);
    Tweens::Start(this).Unscaled().Interval(pause * static_cast<float>(cards.size() + 2)).Callback([this] {
        canChoose = true;
        canRedraw = HasRepeats(Hero().experience.cards);
    });
}

void SkillChoicePanel::OnExit() {
    // Otherwise the timer from Deal could still allow a choice on a closed panel.
    Tweens::Kill(this);
    canChoose = canRedraw = false;
    BasePanel::OnExit();
}

void SkillChoicePanel::OnChoicePicked(int index) {
    // Only the first tap gets through; the next one counts after the next deal.
    if (!std::exchange(canChoose, false)) return;
    // Read before CountAsMade, which clears the list.
    const int id = Hero().experience.cards.at(index);
    Analytics::LogEvent(kind == Kind::Skill ? "skill_pick" : "ability_pick", id, LevelController::get_Instance().level);
    CountAsMade({kind, occasion});
    if (kind == Kind::Skill) PlayerSkillSet::Add(id);
    else ItemEffects::Apply(id);
    // The pick is applied by now, so a blank card that was just taken is found here. FindNext has
    // drawn the cards already, and Build keeps them.
    if (FindNext()) Build();
    else CloseTop();
}

void SkillChoicePanel::OnRedrawClick() {
    RewardVideoOffer::Start(this, Offers::abilitiesAgain, [this] {
        // The choice isn't counted, so Build finds the same one again and draws for it, this time
        // asking for cards that differ.
        Hero().experience.cards.clear();
        Build(true);
    });
}
