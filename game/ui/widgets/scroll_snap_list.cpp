#include "game/ui/widgets/scroll_snap_list.h"

#include <algorithm>

void ScrollSnapList::Setup(int pages) {
    pageCount = pages;
    LayOut(pages);
    view->Stop();
    view->SetOffset({0, 0});
    currentIndex = 0;
}

void ScrollSnapList::LayOut(int pages) {
    laidOut = pages;
    const Vec2 window = gameObject.Get<RectTransform>()->Size();
    view->content->SetSize({(itemWidth > 0 ? itemWidth : window.x) * static_cast<float>(pages), window.y});
    view->snap = pages > 1 ? view->Room().x / static_cast<float>(pages - 1) : 0;
}

void ScrollSnapList::SnapTo(int index) {
    if (index < 0 || index >= laidOut) return;
    view->GlideTo(PlaceOf(index));
    SetIndex(index);
}

void ScrollSnapList::JumpTo(int index) {
    if (index < 0 || index >= laidOut) return;
    view->Stop();
    view->SetOffset(PlaceOf(index));
    SetIndex(index);
}

void ScrollSnapList::SetIndex(int index) {
    if (std::exchange(currentIndex, index) == index) return;
    if (fact) {
        fact->Set(index);
        fact->Update();
    }
    onIndexChanged.Send(index);
}

void ScrollSnapList::FollowFact() {
    if (!std::exchange(isBound, true)) {
        fact.emplace(gameObject, page);
        JumpTo(fact->value.As<int>());
    } else if (fact && fact->Update()) SnapTo(fact->value.As<int>());
}

void ScrollSnapList::LateUpdate() {
    const auto& children = view->content->gameObject.Children();
    const auto shown = std::ranges::count_if(children, [](const auto& each) { return each->IsActiveSelf(); });
    if (const int pages = pageCount > 0 ? pageCount : static_cast<int>(shown); pages != laidOut) LayOut(pages);
    if (!page.empty()) FollowFact();
    if (!view->IsHeld()) SetIndex(view->Page());
}
