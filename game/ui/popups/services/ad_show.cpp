#include "game/ui/popups/services/ad_show.h"
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/picture/pictures.h"
#include "game/core/sound_manager.h"
#include "game/save/saved_value.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

int NextShow() {
    SavedValue<int> seen("shows_seen");
    const int turn = seen, count = static_cast<int>(DataTable<ShowRow>::get_RowsByKey().Count());
    seen = turn + 1;
    return turn % std::max(count, 1) + 1;
}

// Each pose that somebody takes.
static std::vector<std::string> PicturesOf(const Animator& act) {
    std::vector<std::string> all;
    for (const Clip& clip : act.AllClips())
        for (const auto& [key, track] : clip.keys)
            if (key.ends_with("Image.sprite"))
                for (const ClipKey& each : track) all.push_back(each.value.As<std::string>());
    std::ranges::sort(all);
    all.erase(std::ranges::unique(all).begin(), all.end());
    return all;
}

void AdShow::Begin(float newLength, bool withPrize) {
    number = NextShow();
    length = left = newLength;
    hasPrize = withPrize;
    const ShowRow* row = DataTable<ShowRow>::Get(std::to_string(number));
    if (!row) return;
    Guard(this, "act", [&] {  // newer tables may name one that isn't there: then only its words are shown
        const std::string act = fmt::format("prefabs/ui/services/acts/{}.json", row->figure);
        pictures = PicturesOf(*Spawn(act, gameObject.Find("Stage")).Get<Animator>());
    });
}

void AdShow::PlaySound(const std::string& sound) { SoundManager::PlaySound(sound); }

void AdShow::Refresh() {
    if (!pictures.empty()) {
        PreparePicture(pictures.back());
        pictures.pop_back();
    }
    left = std::max(0.0f, left - Service<Clock>().unscaledDelta);
    share = left / length;
    seconds = static_cast<int>(std::ceil(left));
    isWatched = left == 0;
    isOver |= isWatched;
}
