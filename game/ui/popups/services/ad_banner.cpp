#include "game/ui/popups/services/ad_banner.h"
#include "engine/picture/picture.h"
#include "engine/ui/ui.h"
#include "game/ui/popups/services/ad_show.h"

static constexpr float unitsPerPoint = 2;  // the library's window has 360 x 640 points, seen from the upper left

void AdBanner::Show(const Brindlekit::Rectangle& frame, std::function<void()> whenTapped) {
    tapped = std::move(whenTapped);
    number = NextShow();
    if (const ShowRow* row = DataTable<ShowRow>::Get(std::to_string(number))) figure = row->figure;
    const Vec2 size = Vec2(frame.width, frame.height) * unitsPerPoint;
    const Vec2 corner = Vec2(frame.x, frame.y) * unitsPerPoint - Camera::canvasSize / 2.0f;
    const auto rect = gameObject.Get<RectTransform>();
    rect->SetSize(size);
    rect->SetAnchoredPosition((corner + size / 2.0f) * Vec2(1, -1));
}

void AdBanner::Tap() { tapped(); }

void AdBanner::Hide() { gameObject.Parent()->Destroy(); }  // with its canvas
