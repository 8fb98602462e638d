#include "engine/motion/clip.h"
#include "engine/base/assets.h"

#include <algorithm>

static const Value::List& Parts(const Value& from, std::size_t atLeast) {
    const auto* parts = from.Get<Value::List>();
    if (!parts || parts->size() < atLeast || parts->size() > 3) ThrowBadData("expected a list like [0.25, ...]");
    return *parts;
}

void Read(const Value& from, ClipEvent& to, const Place&) {
    const Value::List& parts = Parts(from, 2);
    to = {parts[0].As<float>(), parts[1].As<std::string>(), parts.size() > 2 ? parts[2] : Value()};
}

void Read(const Value& from, ClipKey& to, const Place&) {
    const Value::List& parts = Parts(from, 2);
    to = {parts[0].As<float>(), parts[1]};
    if (parts.size() > 2) to.ease = parts[2].As<Ease>();
}

float Clip::TimeOf(const std::string& method) const {
    const auto event = std::ranges::find(events, method, &ClipEvent::method);
    return event == events.end() ? 0 : event->time;
}

static bool IsNumber(const Value& value) { return value.Get<double>() || value.Get<std::int64_t>(); }

static Value Mix(const Value& from, const Value& to, float share) {
    if (IsNumber(from) && IsNumber(to)) return glm::mix(ReadReal(from), ReadReal(to), static_cast<double>(share));
    const auto *one = from.Get<Value::List>(), *other = to.Get<Value::List>();
    if (!one || !other || one->size() != other->size()) return share < 1 ? from : to;
    Value::List mixed;
    for (std::size_t i = 0; i < one->size(); ++i) mixed.push_back(Mix((*one)[i], (*other)[i], share));
    return mixed;
}

Value Sample(const std::vector<ClipKey>& track, float time) {
    const auto next = std::find_if(track.begin(), track.end(), [=](const ClipKey& key) { return key.time > time; });
    if (next == track.begin()) return track.front().value;
    const ClipKey& last = *std::prev(next);
    if (next == track.end()) return last.value;
    return Mix(last.value, next->value, Eased(next->ease, (time - last.time) / (next->time - last.time)));
}

static void ReadClips(const Value& from, std::vector<Clip>& clips, const Place& at) {
    ForEach(from, at, [&](const std::string& name, const Value& value, const Place& here) {
        if (name == "from") {
            const auto path = value.As<std::string>();
            return ReadClips(Service<Assets>().Load(path), clips, {path});
        }
        auto clip = std::find_if(clips.begin(), clips.end(), [&](const Clip& each) { return each.name == name; });
        if (clip == clips.end()) clip = clips.insert(clip, Clip{.name = name});
        Read(value, *clip, here);
        std::erase_if(clip->events, [&](const ClipEvent& event) { return event.time > clip->length; });
        const auto byTime = [](const ClipEvent& one, const ClipEvent& other) { return one.time < other.time; };
        std::stable_sort(clip->events.begin(), clip->events.end(), byTime);
    });
}

Clips::File Clips::Load(const std::string& path) {
    if (const File* known = files.Find(path)) return *known;
    auto clips = std::make_shared<std::vector<Clip>>();
    ReadClips(Service<Assets>().Load(path), *clips, {path});
    return files[path] = clips;
}
