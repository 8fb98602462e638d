#include "game/data/program/region_variants.h"
#include "game/data/program/app.h"
#include "game/data/program/resource_version.h"

#include <sstream>

void RegionVariants::Reload() {
    regionByCountry.Clear();
    JsonField regions = ResourceVersion::LoadJsonFromFile(ResourceVersion::get_CacheDir() + "regions.txt");
    if (!ResourceVersion::get_Current().hasUpdate || regions.get_IsNull())
        regions = ResourceVersion::LoadJsonFromResources("regions.txt");
    regions.ForEachMember([&](const std::string& region, const JsonField& settings) {
        std::istringstream countries(settings.Get("countries").ToStringValue());
        for (std::string each; countries >> each;) {
            while (each.ends_with(',')) each.pop_back();
            if (!regionByCountry.Find(each)) regionByCountry[each] = region;
        }
        return true;
    });
}

std::string RegionVariants::InsertVariant(const std::string& path) {
    const std::string* region = Service<RegionVariants>().regionByCountry.Find(App::GetCountryCode());
    return region ? std::string(path).insert(path.find('/') + 1, *region + '/') : path;
}
