#include "game/ui/popups/run/pause_panel.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/core/sound_manager.h"
#include "game/data/program/app.h"
#include "game/data/tables/localization.h"
#include "game/level/run_end.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/settings_record.h"
#include "game/run/game_root.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/run/names.h"

void PausePanel::OnEnter() {
    BasePanel::OnEnter();
    if (!GameRoot::get_Instance().hero) return;
    const PlayerController& hero = Hero();
    heroKind = hero.heroKind;
    picture = HeroPicture(heroKind);
    hp = hero.hp, maxHp = hero.maxHp, attack = hero.attack.current;
    gained = GainedCells(ItemEffects::get_Instance().ownedIds, {});
    for (const auto& [id, count] : PlayerSkillSet::get_Instance().skills) gained.push_back(OwnedSkillCell(id));
}

void PausePanel::Refresh() {
    isLoud = SoundManager::IsOn();
    canShake = App::hasHaptics;
    shakes = App::IsHapticsOn();
}

void PausePanel::ToggleSound() {
    SettingsRecord chosen = SettingsRecord::Get();
    chosen.musicOn = chosen.soundOn = !isLoud;
    SettingsRecord::Set(chosen);
}

void PausePanel::ToggleHaptics() {
    App::SetHapticsOn(!shakes);
    App::Haptic(1);
}

void PausePanel::AskQuit() {
    const auto quit = [] {
        PanelManager::PopPanel();
        RunEnd::GiveUp();
        GameDataManager::get_Instance().firstSession = false;  // the first gift of the day cheers him up
        GameRoot::get_Instance().GoHome();
    };
    PanelManager::PushPanel<MessagePopup>(PanelId::Message)
        .Show(Localization::Get(Texts::giveUpBody), Texts::giveUpTitle, {Texts::playOn, PanelManager::PopPanel},
              {Texts::giveUp, quit});
}
