#include "game/data/program/region_variants.h"
#include "game/data/program/app.h"
#include "game/data/program/resource_version.h"
#include "game/save/keyed_value.h"

#include <algorithm>
#include <sstream>

void RegionVariants::Reload() {
    regionByCountry.Clear();
    JsonField regions = ResourceVersion::LoadJsonFromFile(ResourceVersion::get_CacheDir() + "regions.txt");
    if (!ResourceVersion::get_Current().hasUpdate || regions.get_IsNull())
        regions = ResourceVersion::LoadJsonFromResources("regions.txt");
    regions.ForEachMember([&](const std::string& region, const JsonField& settings) {
        std::string list = settings.Get("countries").ToStringValue();
        std::ranges::replace(list, ',', ' ');
        std::istringstream countries(list);
        for (std::string each; countries >> each;) Shortcuts::TryAdd(regionByCountry, each, region);
        return true;
    });
}

std::string RegionVariants::InsertVariant(const std::string& path) {
    const std::string* region = Service<RegionVariants>().regionByCountry.Find(App::GetCountryCode());
    return region ? std::string(path).insert(path.find('/') + 1, *region + '/') : path;
}
