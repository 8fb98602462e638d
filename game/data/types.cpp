#include "engine/system/application.h"
#include "game/data/player/counter_store.h"
#include "game/data/player/game_progress.h"
#include "game/data/player/regen_resource.h"
#include "game/data/player/saved_data_manager.h"
#include "game/data/program/app.h"
#include "game/data/program/app_config.h"
#include "game/data/program/region_variants.h"
#include "game/data/program/resource_version.h"
#include "game/data/program/sample_flag.h"
#include "game/data/program/settings_values.h"
#include "game/data/tables/level_row.h"
#include "game/data/tables/localization.h"

void RegisterData(Types& types) {
    types.Add<AppSettingsRow>()
        .Fields<&AppSettingsRow::name, &AppSettingsRow::version, &AppSettingsRow::service>()
        .Fields<&AppSettingsRow::identifier, &AppSettingsRow::timeUrl, &AppSettingsRow::fallbackTimeUrl>()
        .Fields<&AppSettingsRow::serverUrl, &AppSettingsRow::gameServerUrl, &AppSettingsRow::updateUrl>()
        .Fields<&AppSettingsRow::updatePassword, &AppSettingsRow::reportUrl, &AppSettingsRow::trackerUrl>()
        .Fields<&AppSettingsRow::identityUrl, &AppSettingsRow::websiteUrl>()
        .Fields<&AppSettingsRow::communityUrl, &AppSettingsRow::supportUrl>()
        .Fields<&AppSettingsRow::analyticsId, &AppSettingsRow::trackerKey, &AppSettingsRow::applicationKey>();
    types.Add<LevelRow>()
        .Fields<&LevelRow::theme, &LevelRow::stageCount, &LevelRow::open, &LevelRow::roomExperience,
                &LevelRow::statusDamage>()
        .Fields<&LevelRow::itemDropChance, &LevelRow::roomClearChance, &LevelRow::meeples>()
        .Fields<&LevelRow::capsKind4, &LevelRow::capsKind5, &LevelRow::capsKind6, &LevelRow::capsKind7>();
    types.Add<SamplingRow>().Fields<&SamplingRow::percent>();

    types.Add<DataObject>().Saved<&DataObject::key>();
    types.Add<NoticeRow>().Fields<&NoticeRow::initialState>();
    types.Add<NoticeRecord, DataObject>().Saved<&NoticeRecord::seen, &NoticeRecord::state>();

    types.Add<OwnedItem>().Saved<&OwnedItem::count, &OwnedItem::amount, &OwnedItem::floatAmount>();

    types.Add<RegenAmount>().Saved<&RegenAmount::value, &RegenAmount::anchorMs>();
    types.Add<RegenResourceDef>()
        .Saved<&RegenResourceDef::id, &RegenResourceDef::max, &RegenResourceDef::intervalSeconds>()
        .Saved<&RegenResourceDef::requiresTrustedClock>();
    types.Add<RegenResource>().Saved<&RegenResource::definition, &RegenResource::primary, &RegenResource::trusted>();
}

void StartData(Services& services) {
    services.Start(&AppConfigJson::SetUp);
    services.Add<CounterStore>();
    services.Start(&ResourceVersion::SetUp);
    services.Start(&RegionVariants::Reload);  // before the first table
    services.Start(&App::SetUp);
    services.Start(&SavedDataManager::SetUp);
    services.Add<Localization>().SetUp(Application::Language());
    services.Start(&RegenResourceRegistry::SetUp);
    services.Start(&SettingsValues::SetUp);
    services.Add<GameProgress>();
}
