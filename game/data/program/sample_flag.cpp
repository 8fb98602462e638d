#include "game/data/program/sample_flag.h"
#include "engine/base/random.h"
#include "engine/system/application.h"
#include "game/data/program/app.h"
#include "game/save/save_store.h"

static const std::string flag = "sample_flag";

void SampleFlag::Prepare() {
    if (SaveStore::Has(flag)) return;
    DataTable<SamplingRow>::Load("sampling", true);
    const SamplingRow* row = DataTable<SamplingRow>::Get(App::GetCountryCode());
    if (!row) row = DataTable<SamplingRow>::Get("default");
    Random chance(std::hash<std::string>()(Application::DeviceId()));  // not that of the game
    SaveStore::Save(flag, chance.Range(0, 100) < (row ? row->percent : 100));
}

bool SampleFlag::get_Value() { return SaveStore::Load<bool>(flag); }
