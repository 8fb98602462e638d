#pragma once

#include "engine/picture/recipe.h"
#include "engine/picture/studio.h"

#include <future>
#include <optional>

namespace Workshop {

// A figure in one of its poses, and its photographs, which the cache keeps.
class Subject {
public:
    Subject(const Recipes& recipes, const std::string& recipe, const std::string& pose);

    bool IsKnown(int heading) const;
    std::optional<Photo> Load(int heading) const;  // none: it must be taken
    std::future<Negative> Expose(int heading);     // takes a while, so another thread does it
    Photo Develop(Studio& studio, int heading, const Negative& negative) const;
    void Leave();  // its next photograph takes longer, but it needs no memory

    const std::uint64_t look;  // changes with all that can be seen of it

private:
    Subject(const Recipes& recipes, const std::string& recipe, Model built);
    std::string NameOf(int heading) const;  // in the cache

    const Recipes& recipes;
    const std::string recipe, pose;
    std::optional<Model> model;         // until its sitter has it
    std::shared_future<Sitter> sitter;  // takes some megabytes
};

}
