#include "game/ui/popups/account/place_question.h"
#include "engine/side_world.h"
#include "engine/system/application.h"
#include "game/ui/popups/account/names.h"

static constexpr auto prefab = "prefabs/ui/account/place.json";

std::string ShortPath(const std::string& path) {
    const std::string& home = Service<Application>().settings.home;
    return !home.empty() && path.starts_with(home) ? '~' + path.substr(home.size()) : path;
}

void PlaceQuestion::Ask(const std::vector<Brindlekit::Place>& found, bool lastIsMissing) {
    using Kind = Brindlekit::Place::Kind;
    isLastMissing = lastIsMissing;
    for (const Brindlekit::Place& each : found) {
        const char* name = each.kind == Kind::Home     ? Texts::placeHome
                           : each.kind == Kind::Folder ? Texts::placeFolder
                                                       : Texts::placeDisk;
        const char* note = !each.isThere ? "" : each.owner.empty() ? Texts::placeFound : Texts::placeOwned;
        places.push_back({name, each.in, ShortPath(each.path), each.owner, note});
        paths.push_back(each.path);
    }
}

void PlaceQuestion::Choose(int place) {
    chosen = paths.at(place);
    isOver = true;
}

void PlaceAsker::Ask(const std::vector<Brindlekit::Place>& places, bool isLastMissing, Answered whenAnswered) {
    answered = std::move(whenAnswered);
    question = SideWorld::Open(prefab).Get<PlaceQuestion>();
    question->Ask(places, isLastMissing);
}

void PlaceAsker::EndOldQuestion() {
    if (!question || !question->isOver) return;
    const auto chosen = question->chosen;
    question = nullptr;
    SideWorld::Close();
    std::exchange(answered, nullptr)(chosen);
}
