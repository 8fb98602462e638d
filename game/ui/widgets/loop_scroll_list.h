#pragma once

#include "engine/ui/controls.h"
#include "game/ui/shows.h"

enum class ScrollDirection { Up, Down, Left, Right };

// Rows for a long list, in the ScrollView beside it, upright or sideways. It has no more cells than the view can show,
// and a few to spare: one that leaves the view comes back at the other end, as another entry. With several columns, a row
// has a cell in each.
class LoopScrollList : public CellList {
public:
    std::string size;  // field of the entries: their length along the list; none: all are as long as the cell
    float paddingStart = 10, paddingEnd = 10, spacing = 2;
    int columns = 1;

    void JumpTo(int index, ScrollDirection from = ScrollDirection::Up);  // from Down and Right, the last one is 0
    void ScrollTo(ScrollDirection end);                                  // glides; not twice within half a second

    void Awake() override;
    void ShowFacts() override;

private:
    std::vector<float> ComputeStarts() const;
    float LengthOf(int index) const;
    float StartOf(int index) const { return index < count ? starts[index / columns] : starts.back(); }
    void LayOut();
    int CellsNeeded() const;
    void AddItem();
    void Jump();
    void PlaceCells(bool all);

    Ref<ScrollView> view;
    int axis = 1;  // 0: sideways
    int count = 0;
    float cellLength = 0;
    std::vector<float> starts{0};  // of each row, from the start of the content, and of one more
    std::vector<Ref<Row>> cells;   // entry i is shown by number i modulo their count
    std::optional<std::pair<int, ScrollDirection>> wanted;  // by JumpTo
    double lastScrollTo = -1;
};
