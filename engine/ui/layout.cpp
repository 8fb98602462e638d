#include "engine/ui/controls.h"

std::vector<Ref<RectTransform>> Layout::Items() const {
    std::vector<Ref<RectTransform>> items;
    for (const auto& child : gameObject.Children()) {
        const auto rect = child->IsActiveSelf() ? child->Get<RectTransform>() : nullptr;
        if (!rect) continue;
        items.push_back(rect);
        if (cell != Vec2(0)) rect->SetSize(cell);
        if (const auto inner = child->Get<Layout>(); inner && inner->fitsContent) inner->LateUpdate();
        if (const auto list = child->Get<ScrollView>()) list->LateUpdate();
        if (const auto text = child->Get<Text>(); text && text->grows) {
            const Vec2 needed = text->PreferredSize();
            rect->SetSize({text->wraps ? rect->Size().x : needed.x, needed.y});
        }
    }
    return items;
}

void Layout::LateUpdate() {
    const auto items = Items();
    if (SizesOf(items) != arranged) Arrange(items);
}

Layout::Sizes Layout::SizesOf(const std::vector<Ref<RectTransform>>& items) const {
    const auto own = gameObject.Get<RectTransform>();
    Sizes sizes = {{own.Get(), own->Size()}};
    for (const auto& each : items) sizes.emplace_back(each.Get(), each->Size());
    return sizes;
}

void Layout::Rebuild() { Arrange(Items()); }

// Everything is a block of rows: one row, rows of one, or as many in a row as fit.
void Layout::Arrange(const std::vector<Ref<RectTransform>>& items) {
    struct Row {
        std::vector<Ref<RectTransform>> items = {};
        Vec2 size{0, 0};
    };
    const auto own = gameObject.Get<RectTransform>();
    const float width = own->Size().x - 2 * padding;
    std::vector<Row> rows;
    for (const auto& each : items) {
        const Vec2 size = each->Size();
        const bool fits = kind == LayoutKind::Horizontal || (kind == LayoutKind::Grid && !rows.empty() &&
                                                             rows.back().size.x + spacing.x + size.x <= width + 0.01f);
        if (rows.empty() || !fits) rows.emplace_back();
        Row& row = rows.back();
        row.size = {row.size.x + size.x + (row.items.empty() ? 0 : spacing.x), std::max(row.size.y, size.y)};
        row.items.push_back(each);
    }
    Vec2 block{0, rows.empty() ? 0 : -spacing.y};
    for (const Row& row : rows) block = {std::max(block.x, row.size.x), block.y + row.size.y + spacing.y};

    if (fitsContent) {
        const Vec2 needed = block + 2 * padding;
        own->SetSize(kind == LayoutKind::Horizontal ? Vec2(needed.x, own->Size().y) : Vec2(own->Size().x, needed.y));
    }
    const RectTransform::Corners box = own->Box();
    const Vec2 space = box.max - box.min - 2 * padding;
    const float right = kind == LayoutKind::Vertical || centered ? 0.5f : 0;  // shares of the space that is left
    const float down = kind == LayoutKind::Horizontal || (kind == LayoutKind::Vertical && centered) ? 0.5f : 0;
    float top = box.max.y - padding - (space.y - block.y) * down;
    for (const Row& row : rows) {
        float left = box.min.x + padding + (space.x - row.size.x) * right;
        for (const auto& each : row.items) {
            each->FollowAnchors();
            const Vec2 size = each->Size(), lowerLeft{left, top - (row.size.y + size.y) / 2};
            each->transform.localPosition = Vec3(lowerLeft + each->pivot * size, each->transform.localPosition.z);
            left += size.x + spacing.x;
        }
        top -= row.size.y + spacing.y;
    }
    arranged = SizesOf(items);
}
