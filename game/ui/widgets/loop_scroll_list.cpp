#include "game/ui/widgets/loop_scroll_list.h"
#include "engine/base/clock.h"
#include "engine/base/rounding.h"

#include <algorithm>

void LoopScrollList::Awake() {
    view = gameObject.Get<ScrollView>();
    axis = view->horizontal ? 0 : 1;
}

void LoopScrollList::JumpTo(int index, ScrollDirection from) { wanted = {index, from}; }

void LoopScrollList::ScrollTo(ScrollDirection end) {
    const double now = Service<Clock>().unscaledTime;
    if (now - lastScrollTo < 0.5) return;
    lastScrollTo = now;
    view->GlideTo(end == ScrollDirection::Down || end == ScrollDirection::Right ? view->Room() : Vec2(0));
}

void LoopScrollList::ShowFacts() {
    if (!gameObject.IsActive()) return;
    const int before = std::exchange(count, static_cast<int>(Count()));
    if (cells.empty() && count > 0) AddItem();  // it tells how long it is
    std::vector<float> now = ComputeStarts();
    const bool changed = now != starts || count != before;  // the last row may have room
    starts = std::move(now);
    if (changed) LayOut();
    if (wanted && count > 0) Jump();
    PlaceCells(changed);
    for (const auto& each : cells) each->ShowFacts();
}

void LoopScrollList::Jump() {
    const auto [index, from] = *std::exchange(wanted, {});
    const bool fromStart = from == ScrollDirection::Up || from == ScrollDirection::Left;
    const int first = std::clamp(fromStart ? index : count - index, 0, count);
    Vec2 offset{0, 0};
    offset[axis] = fromStart ? StartOf(first) - paddingStart : view->Room()[axis] - (starts.back() - StartOf(first));
    view->Stop();
    view->SetOffset(glm::clamp(offset, Vec2(0), view->Room()));
}

std::vector<float> LoopScrollList::ComputeStarts() const {
    std::vector<float> places = {paddingStart};
    for (int i = 0; i < count; i += columns) places.push_back(places.back() + LengthOf(i) + spacing);
    return places;
}

void LoopScrollList::LayOut() {
    Vec2 whole = view->content->Size();
    whole[axis] = starts.back() - (count > 0 ? spacing : 0) + paddingEnd;
    view->content->SetSize(whole);
    view->SetOffset(glm::clamp(view->Offset(), Vec2(0), view->Room()));

    for (const int needed = CellsNeeded(); std::ssize(cells) < needed;) AddItem();
    for (int i = 0; i < std::ssize(cells); ++i) cells[i]->gameObject.SetActive(i < count);
}

float LoopScrollList::LengthOf(int index) const {
    if (size.empty()) return cellLength;
    const Scope::Source entry = Entries()->Entry(index);
    void* owner = const_cast<void*>(entry.data);
    const Type::Field* field = entry.type->FindField(owner, size);
    if (!field) ThrowBadData("the entries have no " + size);
    Value length;
    field->kind->copy(field->find(owner), length);
    return length.As<float>();
}

int LoopScrollList::CellsNeeded() const {
    if (count == 0) return 0;
    const int rows = static_cast<int>(starts.size()) - 1;
    const float window = gameObject.Get<RectTransform>()->Size()[axis];
    const float average = (starts[rows] - starts[0]) / static_cast<float>(rows) - spacing;
    int needed = RoundToInt(window / std::max(average, 1.0f)) + 4;
    for (int first = 0, next = 0; first < rows; ++first) {  // where many short ones stand together
        while (next < rows && starts[next] < starts[first + 1] - spacing + window) ++next;
        needed = std::max(needed, next - first + 2);
    }
    return std::min(needed * columns, count);
}

void LoopScrollList::AddItem() {
    Row& cell = AddCell(view->content->gameObject, static_cast<int>(cells.size()));
    RectTransform& rect = *cell.gameObject.Get<RectTransform>();
    cellLength = rect.Size()[axis];
    rect.pivot[axis] = rect.anchorMin[axis] = rect.anchorMax[axis] = static_cast<float>(axis);
    cells.push_back(cell);
}

void LoopScrollList::PlaceCells(bool all) {
    const int spare = static_cast<int>(cells.size());
    const auto next = std::upper_bound(starts.begin(), starts.end(), view->Offset()[axis]);
    const int inView = static_cast<int>(next - starts.begin()) - 1;  // the first one
    const int first = std::clamp((inView - 1) * columns, 0, std::max(0, count - spare));
    for (int i = first; i < std::min(count, first + spare); ++i) {
        Row& cell = *cells[i % spare];
        if (cell.index == i && !all) continue;
        cell.index = i;
        cell.gameObject.name = std::to_string(i);
        RectTransform& rect = *cell.gameObject.Get<RectTransform>();
        Vec2 length = rect.Size();
        const int row = i / columns;
        length[axis] = starts[row + 1] - spacing - starts[row];
        rect.SetSize(length);
        Vec2 place = rect.AnchoredPosition();
        place[axis] = axis == 1 ? -starts[row] : starts[row];
        const float fromMiddle = static_cast<float>(i % columns) - static_cast<float>(columns - 1) / 2;
        if (columns > 1) place[1 - axis] = (axis == 1 ? 1 : -1) * fromMiddle * (length[1 - axis] + spacing);
        rect.SetAnchoredPosition(place);
    }
}
