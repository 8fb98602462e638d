#include "game/ui/popups/run/skill_offer_panel.h"
#include "engine/base/rounding.h"
#include "game/combat/hero/player_controller.h"
#include "game/services/analytics.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/run/names.h"

static int Gift() { return RoundToInt(0.15 * Hero().maxHp); }

void SkillOfferPanel::Offer() { health = std::min(Hero().HealingOf(Gift()), Hero().maxHp - Hero().hp); }

// The first one ever is always a good one.
LevelDrop SkillOfferPanel::DrawPact() {
    constexpr int openCoat = 501;
    if (TakeFirstTime(SaveKeys::pactKnown) && !PlayerSkillSet::Has(openCoat) && !PlayerSkillSet::IsUseless(openCoat))
        return {{}, LevelDrop::Skill, openCoat};
    return DrawSkill(SkillRow::Pact);
}

void SkillOfferPanel::Claim() {
    RewardVideoOffer::Start(this, Offers::pact, [this] {
        if (!PanelManager::IsOpen<SkillOfferPanel>()) return;  // he walked on before the video began
        Hero().Heal(Gift());
        Take({DrawPact()});
    });
}

void SkillOfferPanel::Decline() {
    Analytics::LogEventName("pact_declined");
    CloseTop();
}
