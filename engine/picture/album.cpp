#include "engine/picture/album.h"
#include "engine/base/log.h"
#include "engine/picture/flat_picture.h"

#include <algorithm>
#include <chrono>

namespace Workshop {

constexpr int endless = std::numeric_limits<int>::max();
constexpr int loadsInFrame = 8;

void Album::BeginFrame(int photographs) {
    loads = std::max(loadsInFrame, photographs);
    shots = photographs;
    isComplete = true;
    wasSomeoneMissing = std::exchange(isSomeoneMissing, false);
    if (order && order->negative.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
        Order done = *std::exchange(order, {});
        Add(*done.page, done.heading, done.page->subject.Develop(studio, done.heading, done.negative.get()));
    }
    if (!isFull) return;
    Grow();
    Empty();
    loads = shots = endless;  // so that nobody in view vanishes
}

void Album::Grow() {
    if (texture.size.x == wholeSize) return;
    texture = Texture(glm::ivec2(wholeSize));
    Empty();
}

void Album::BeginRoom(const Room& room) {
    Grow();
    for (auto& [name, page] : pages) page.subject.Leave();
    if (nextPlace.y > texture.size.y / 2) Empty();  // rather now than in the middle of a fight
    loads = endless;                                // also for the rest of this frame
    for (const std::string& picture : room.pictures) Find(picture);
}

void Album::Empty() {
    for (auto& [name, page] : pages) page.prints = {};  // the cache has them all
    flats.clear();
    ++edition;
    nextPlace = {0, 0};
    rowHeight = 0;
    isFull = false;
}

std::unique_ptr<Album::Print> Album::Add(const Pixels& pixels, const View& view) {
    const glm::ivec2 size = pixels.size + 1;  // a gap, so that neighbours do not mix
    if (nextPlace.x + size.x > texture.size.x) {
        nextPlace = {0, nextPlace.y + rowHeight};
        rowHeight = 0;
    }
    if (nextPlace.y + size.y > texture.size.y) {
        isFull = true;  // the next frame starts anew
        return nullptr;
    }
    texture.Write(nextPlace, pixels.size, pixels.bytes.data());
    // Half a pixel is left out all round: nothing beyond the edge shines in.
    const glm::vec2 scale(texture.size), low = glm::vec2(nextPlace) + 0.5f, high = low + glm::vec2(pixels.size) - 1.0f;
    const glm::vec2 margin = (view.high - view.low) / glm::vec2(pixels.size) / 2.0f;
    nextPlace.x += size.x;
    rowHeight = std::max(rowHeight, size.y);
    return std::make_unique<Print>(Print{{low.x / scale.x, high.y / scale.y, high.x / scale.x, low.y / scale.y},
                                         {view.low + margin, view.high - margin}});
}

Album::Page& Album::PageOf(const std::string& recipe, const std::string& pose) {
    const std::string name = recipe + ':' + pose;
    const auto known = pages.find(name);
    return known != pages.end() ? known->second : pages.try_emplace(name, recipes, recipe, pose).first->second;
}

const Album::FigurePrint* Album::Page::Nearest(int heading) const {
    for (int away = 0; away <= headings / 2; ++away)
        for (const int way : {away, headings - away})
            if (const auto& print = prints[static_cast<std::size_t>((heading + way) % headings)]) return print.get();
    return nullptr;
}

void Album::Add(Page& page, int heading, const Photo& photo) {
    const auto figure = Add(photo.figure, photo.figureView), shadow = Add(photo.shadow, photo.shadowView);
    if (figure && shadow)
        page.prints[static_cast<std::size_t>(heading)] = std::make_unique<FigurePrint>(*figure, *shadow);
}

void Album::Fill(Page& page, int heading) {
    if (const std::optional<Photo> known = page.subject.Load(heading)) {
        --loads;
        Add(page, heading, *known);
    } else if (shots > 0) {
        --shots;
        Add(page, heading, page.subject.Develop(studio, heading, page.subject.Expose(heading).get()));
    } else if (!order) {
        if (sitting && sitting != &page) sitting->subject.Leave();
        sitting = &page;
        order = Order{&page, heading, page.subject.Expose(heading)};
    }
}

const Album::FigurePrint* Album::FindFigure(const std::string& recipe, const std::string& pose, int heading) {
    Page& page = PageOf(recipe, pose);
    const FigurePrint* nearest = page.Nearest(heading);
    const bool isThere = nearest == page.prints[static_cast<std::size_t>(heading)].get();
    if (loads > 0 && (!nearest || (!isThere && !wasSomeoneMissing))) {  // a figure that has only turned can wait
        Fill(page, heading);
        nearest = page.Nearest(heading);
    }
    isSomeoneMissing |= !nearest;
    isComplete &= !!page.prints[static_cast<std::size_t>(heading)];
    return nearest || pose.empty() ? nearest : FindFigure(recipe, "", heading);
}

const Album::Print* Album::Find(const std::string& path) {
    if (path.starts_with(figureFolder)) {
        const auto [recipe, pose, heading] = SplitFigure(path.substr(figureFolder.size()));
        const FigurePrint* prints = FindFigure(recipe, pose, std::clamp(heading, 0, headings - 1));
        return prints ? &prints->figure : nullptr;
    }
    const auto [place, isNew] = flats.try_emplace(path);
    if (isNew)
        Guard(nullptr, "picture", [&] {
            const Pixels pixels = DrawFlat(path);
            const glm::vec2 half = glm::vec2(pixels.size) / static_cast<float>(pixels.size.y) / 2.0f;
            place->second = Add(pixels, {-half, half});
        });
    return place->second.get();
}

}
