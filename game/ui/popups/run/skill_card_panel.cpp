#include "game/ui/popups/run/skill_card_panel.h"
#include "game/combat/hero/names.h"
#include "game/core/sound_manager.h"
#include "game/run/level_controller.h"
#include "game/ui/names.h"
#include "game/ui/popups/run/names.h"

// The first card of all is always a good one.
std::vector<LevelDrop> SkillCardPanel::Draw() {
    if (TakeFirstTime(SaveKeys::cardsKnown) && !PlayerSkillSet::Has(Skills::blankCard))
        return {{{}, LevelDrop::Skill, Skills::blankCard}};
    return {DrawSkill(LevelDropTable::GetLevelRow().DrawFlag() ? SkillRow::Boon : SkillRow::Pact)};
}

void SkillCardPanel::Offer() {
    skill = CellOf(Goods().at(0));
    stage = Stage::Choosing;
    picked = -1;
    isTurned = false;
    if (LevelController::get_Instance().picked >= 0) TurnOver();
}

void SkillCardPanel::Pick(int card) {
    if (stage != Stage::Choosing) return;
    SoundManager::PlaySound(Sounds::card);
    LevelController::get_Instance().picked = card;
    stage = Stage::Turning;
    GameObject& object = *content->Find(Parts::feltCards)->Children()[card];
    Tweens::Start(object)
        .Unscaled()
        .Append(ScaleXTo(object, 0).In(0.3f))
        .Callback([this, card] { picked = card; })
        .Append(ScaleXTo(object, 1).In(0.3f))
        .Callback([this] { TurnOver(); });
}

void SkillCardPanel::TurnOver() {
    const LevelDrop& drop = Goods().at(0);
    const bool isBad = drop.kind == LevelDrop::Skill && DataTable<SkillRow>::Need(drop.id).kind == SkillRow::Pact;
    picked = LevelController::get_Instance().picked;
    stage = isBad ? Stage::Bad : Stage::Good;
    isTurned = true;
}

void SkillCardPanel::Decline() { stage = Stage::Declined; }

void SkillCardPanel::Confirm() {
    if (isTurned) Take(Goods());
    else CloseTop();
}
