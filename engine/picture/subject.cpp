#include "engine/picture/subject.h"
#include "engine/base/services.h"
#include "engine/picture/picture_cache.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>

namespace Workshop {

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

Subject::Subject(const Recipes& recipes, const std::string& recipe, const std::string& pose)
    : Subject(recipes, recipe, recipes.Build(recipe, pose)) {}

Subject::Subject(const Recipes& recipes, const std::string& recipe, Model built)
    : look(Hash(built.mesh.vertices) + built.hasOutline),
      recipes(recipes),
      recipe(recipe),
      pose(built.pose),
      model(std::move(built)) {}

std::string Subject::NameOf(int heading) const {
    std::string name = recipe + (pose.empty() ? "" : '.' + pose);
    std::replace(name.begin(), name.end(), '/', '.');  // the cache has no folders
    return fmt::format("{}.{}-{}.{:016x}", name, heading, LightVersion(), look);
}

bool Subject::IsKnown(int heading) const { return OnDemand<PictureCache>().Has(NameOf(heading)); }

std::optional<Photo> Subject::Load(int heading) const {
    const std::optional<std::string> bytes = OnDemand<PictureCache>().Load(NameOf(heading));
    return bytes ? Unpack(*bytes) : std::nullopt;
}

std::future<Negative> Subject::Expose(int heading) {
    if (!sitter.valid()) {
        if (!model) model = recipes.Build(recipe, pose);
        sitter = std::async(std::launch::async, [model = *std::exchange(model, {})] { return Sitter(model); });
    }
    return std::async(std::launch::async, [sitter = sitter, heading] { return Negative(sitter.get(), heading); });
}

Photo Subject::Develop(Studio& studio, int heading, const Negative& negative) const {
    Photo photo = studio.Print(negative);
    OnDemand<PictureCache>().Save(NameOf(heading), Pack(photo));
    return photo;
}

void Subject::Leave() {
    model = {};
    sitter = {};
}

}
