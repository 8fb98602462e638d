#include "game/ui/widgets/scroll_snap_list.h"

void ScrollSnapList::Start() {
    if (!view) Setup(pageCount);
}

void ScrollSnapList::Setup(int pages) {
    pageCount = pages;
    view = gameObject.Get<ScrollView>();
    const Vec2 window = gameObject.Get<RectTransform>()->Size();
    view->content->SetSize({(itemWidth > 0 ? itemWidth : window.x) * static_cast<float>(pages), window.y});
    view->snap = pages > 1 ? view->Room().x / static_cast<float>(pages - 1) : 0;
    currentIndex = 0;
}

void ScrollSnapList::SnapTo(int page) {
    if (page < 0 || page >= pageCount) return;
    view->GlideTo(PlaceOf(page));
    SetIndex(page);
}

void ScrollSnapList::JumpTo(int page) {
    if (page < 0 || page >= pageCount) return;
    view->Stop();
    view->SetOffset(PlaceOf(page));
    SetIndex(page);
}

void ScrollSnapList::SetIndex(int page) {
    if (std::exchange(currentIndex, page) != page) onIndexChanged.Send(page);
}

void ScrollSnapList::Update() {
    if (!view->IsHeld()) SetIndex(view->Page());
}
