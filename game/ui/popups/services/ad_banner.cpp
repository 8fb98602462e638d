#include "game/ui/popups/services/ad_banner.h"
#include "engine/picture/pictures.h"
#include "engine/ui/ui.h"
#include "game/services/library.h"
#include "game/services/sdk_bridge.h"
#include "game/ui/popups/services/ad_show.h"

void AdBanner::Show(const Brindlekit::Rectangle& frame, std::function<void()> whenTapped) {
    tapped = std::move(whenTapped);
    number = NextShow();
    if (const ShowRow* row = DataTable<ShowRow>::Get(std::to_string(number))) figure = row->figure;
    const Vec2 size = Vec2(frame.width, frame.height) * Library::unitsPerPoint;
    const Vec2 corner = Vec2(frame.x, frame.y) * Library::unitsPerPoint - VisibleSize() / 2.0f;  // the upper left one
    const auto rect = gameObject.Get<RectTransform>();
    rect->SetSize(size);
    rect->SetAnchoredPosition((corner + size / 2.0f) * Vec2(1, -1));
}

void AdBanner::Tap() { tapped(); }

void AdBanner::Close() { SdkBridge::HideBannerAd(); }

void AdBanner::Hide() { gameObject.Parent()->Destroy(); }  // with its canvas
