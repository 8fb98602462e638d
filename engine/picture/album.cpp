#include "engine/picture/album.h"
#include "engine/base/log.h"
#include "engine/picture/flat_picture.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>

namespace Workshop {

constexpr int endless = std::numeric_limits<int>::max();
constexpr int costOfPhotograph = 8;  // as long as it takes to load so many

namespace {
// A photograph as the cache keeps it: what it shows, then its pixels.
struct PhotoHead {
    glm::ivec2 figure, shadow;
    View figureView, shadowView;
};
}

static std::string Pack(const Photo& photo) {
    const PhotoHead head{photo.figure.size, photo.shadow.size, photo.figureView, photo.shadowView};
    std::string bytes(reinterpret_cast<const char*>(&head), sizeof head);
    for (const Pixels* each : {&photo.figure, &photo.shadow}) bytes.append(each->bytes.begin(), each->bytes.end());
    return bytes;
}

static std::optional<Photo> Unpack(const std::string& bytes) {
    PhotoHead head;
    if (bytes.size() < sizeof head) return {};
    std::memcpy(&head, bytes.data(), sizeof head);
    Photo photo{{head.figure}, {head.shadow}, head.figureView, head.shadowView};
    std::size_t at = sizeof head;
    for (Pixels* each : {&photo.figure, &photo.shadow}) {
        const auto [width, height] = std::pair(each->size.x, each->size.y);
        if (width < 1 || height < 1 || width > 1024 || height > 1024) return {};
        const std::size_t length = static_cast<std::size_t>(width * height) * 4;
        if (bytes.size() - at < length) return {};
        each->bytes.assign(bytes.begin() + static_cast<std::ptrdiff_t>(at),
                           bytes.begin() + static_cast<std::ptrdiff_t>(at + length));
        at += length;
    }
    return photo;
}

void Album::BeginFrame(int photographs) {
    allowed = photographs * costOfPhotograph;
    wasSomeoneMissing = std::exchange(isSomeoneMissing, false);
    if (!isFull) return;
    Grow();
    Empty();
    allowed = endless;  // so that nobody in view vanishes
}

void Album::Grow() {
    if (texture.size.x == wholeSize) return;
    texture = Texture(glm::ivec2(wholeSize));
    Empty();
}

void Album::BeginRoom(const Room& room) {
    Grow();
    for (auto& [name, subject] : subjects) subject.model = {}, subject.sitter = nullptr;
    if (nextPlace.y > texture.size.y / 2) Empty();  // rather now than in the middle of a fight
    allowed = endless;                              // also for the rest of this frame
    for (const std::string& figure : room.figures) Prepare(figure);
    for (const std::string& picture : room.pictures) Find(picture);
}

void Album::Empty() {
    for (auto& [name, subject] : subjects) subject.prints = {};  // the cache has them all
    flats.clear();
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

Album::Subject& Album::FindSubject(const std::string& recipe, const std::string& pose) {
    const auto [place, isNew] = subjects.try_emplace(recipe + ':' + pose);
    Subject& subject = place->second;
    if (isNew) {
        subject.recipe = recipe;
        subject.pose = pose;
        subject.model = recipes.Build(recipe, pose);
        subject.hash = Hash(subject.model->mesh.vertices) + subject.model->hasOutline;
    }
    return subject;
}

void Album::Add(Subject& subject, int heading, const Photo& photo) {
    const auto figure = Add(photo.figure, photo.figureView), shadow = Add(photo.shadow, photo.shadowView);
    if (figure && shadow)
        subject.prints[static_cast<std::size_t>(heading)] = std::make_unique<FigurePrint>(*figure, *shadow);
}

bool Album::Load(Subject& subject, int heading) {
    if (subject.prints[static_cast<std::size_t>(heading)]) return true;
    const std::optional<std::string> bytes = cache.Load(NameOf(subject, heading));
    const std::optional<Photo> photo = bytes ? Unpack(*bytes) : std::nullopt;
    if (photo) Add(subject, heading, *photo);
    return !!photo;
}

void Album::Take(Subject& subject, int heading) {
    if (!subject.sitter) {
        if (!subject.model) subject.model = recipes.Build(subject.recipe, subject.pose);
        subject.sitter = std::make_unique<Sitter>(*std::exchange(subject.model, {}));
    }
    const Photo photo = studio.Take(*subject.sitter, heading);
    cache.Save(NameOf(subject, heading), Pack(photo));
    Add(subject, heading, photo);
}

std::string Album::NameOf(const Subject& subject, int heading) {
    std::string name = subject.recipe + (subject.pose.empty() ? "" : '.' + subject.pose);
    std::replace(name.begin(), name.end(), '/', '.');  // the cache has no folders
    return fmt::format("{}.{}-{}.{:016x}", name, heading, lightVersion, subject.hash);
}

const Album::FigurePrint* Album::FindFigure(const std::string& recipe, const std::string& pose, int heading) {
    Subject& subject = FindSubject(recipe, pose);
    const FigurePrint* nearest = FindNearest(subject, heading);
    const bool isThere = nearest == subject.prints[static_cast<std::size_t>(heading)].get();
    if (allowed > 0 && (!nearest || (!isThere && !wasSomeoneMissing))) {  // who only turns can wait
        const bool isKnown = Load(subject, heading);
        if (!isKnown) Take(subject, heading);
        allowed -= isKnown ? 1 : costOfPhotograph;
        nearest = FindNearest(subject, heading);
    }
    isSomeoneMissing |= !nearest;
    return nearest || pose.empty() ? nearest : FindFigure(recipe, "", heading);
}

const Album::FigurePrint* Album::FindNearest(const Subject& subject, int heading) {
    for (int away = 0; away <= headings / 2; ++away)
        for (const int way : {away, headings - away})
            if (const auto& print = subject.prints[static_cast<std::size_t>((heading + way) % headings)])
                return print.get();
    return nullptr;
}

void Album::Prepare(const std::string& recipe) {
    Subject& subject = FindSubject(recipe, "");
    for (int heading = 0; heading < headings; ++heading)
        if (!Load(subject, heading) && heading % 4 == 0) Take(subject, heading);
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
