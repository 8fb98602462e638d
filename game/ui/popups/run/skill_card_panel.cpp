#include "game/ui/popups/run/skill_card_panel.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/core/sound_manager.h"
#include "game/save/save_store.h"
#include "game/ui/names.h"
#include "game/ui/popups/run/names.h"

void SkillCardPanel::Offer() {
    stage = Stage::Choosing;
    picked = -1;
    isTurned = false;
    Draw();
    skill = CellOf(drop);
}

// The first card of all is always a good one.
void SkillCardPanel::Draw() {
    const RoomEntryRow& row = LevelDropTable::GetLevelRow();
    const bool isFirst = !SaveStore::Load<bool>(SaveKeys::cardsKnown) && !PlayerSkillSet::Has(Skills::blankCard);
    isGood = isFirst || row.DrawFlag();
    std::vector<int> skills = row.DrawSkills(Hero().heroKind, isGood ? SkillRow::Boon : SkillRow::Pact, 1);
    if (isFirst) skills = {Skills::blankCard};
    drop = skills.empty() ? LevelDrop{{}, LevelDrop::Ability, row.DrawAbilities(Hero().heroKind, 1).at(0)}
                          : LevelDrop{{}, LevelDrop::Skill, skills[0]};
}

void SkillCardPanel::Pick(int card) {
    if (stage != Stage::Choosing) return;
    SoundManager::PlaySound(Sounds::card);
    SaveStore::Save(SaveKeys::cardsKnown, true);
    stage = Stage::Turning;
    GameObject& object = *content->Find(Parts::feltCards)->Children()[card];
    Tweens::Start(object)
        .Unscaled()
        .Append(ScaleXTo(object, 0).In(0.3f))
        .Callback([this, card] { picked = card; })
        .Append(ScaleXTo(object, 1).In(0.3f))
        .Callback([this] {
            stage = isGood ? Stage::Good : Stage::Bad;
            isTurned = true;
        });
}

void SkillCardPanel::Decline() { stage = Stage::Declined; }

void SkillCardPanel::Confirm() { isTurned ? Take({drop}) : CloseTop(); }
