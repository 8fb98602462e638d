#include "game/data/app.h"
#include "game/data/game_progress.h"
#include "game/data/level_row.h"
#include "game/data/regen_resource.h"
#include "game/data/sample_flag.h"
#include "game/data/saved_data_manager.h"

void RegisterData(Types& types) {
    types.Add<AppSettingsRow>()
        .Fields<&AppSettingsRow::name, &AppSettingsRow::version, &AppSettingsRow::service>()
        .Fields<&AppSettingsRow::identifier, &AppSettingsRow::timeUrl, &AppSettingsRow::fallbackTimeUrl>()
        .Fields<&AppSettingsRow::serverUrl, &AppSettingsRow::updateUrl>()
        .Fields<&AppSettingsRow::analyticsId, &AppSettingsRow::trackerKey, &AppSettingsRow::applicationKey>();
    types.Add<LevelRow>()
        .Fields<&LevelRow::stageCount, &LevelRow::open, &LevelRow::roomExperience, &LevelRow::statusDamage>()
        .Fields<&LevelRow::itemDropChance, &LevelRow::roomClearChance>()
        .Fields<&LevelRow::capsKind4, &LevelRow::capsKind5, &LevelRow::capsKind6, &LevelRow::capsKind7>();
    types.Add<MilestoneRow>().Fields<&MilestoneRow::level, &MilestoneRow::stage>();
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
