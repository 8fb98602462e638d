#include "engine/motion/animator.h"
#include "engine/base/clock.h"
#include "engine/scene/wired_event.h"
#include "engine/ui/ui.h"

#include <fmt/format.h>

#include <algorithm>

const std::vector<Clip>& Animator::AllClips() const {
    if (path != clips) file = Service<Clips>().Load(path = clips);
    return *file;
}

const Clip* Animator::FindClip(const std::string& name) const {
    const auto& all = AllClips();
    const auto clip = std::find_if(all.begin(), all.end(), [&](const Clip& each) { return each.name == name; });
    return clip == all.end() ? nullptr : &*clip;
}

bool Animator::AddEvent(const std::string& name, ClipEvent event) {
    const Clip* const known = FindClip(name);
    if (!known || event.time > known->length) return false;
    auto own = std::make_shared<std::vector<Clip>>(AllClips());
    auto& events = (*own)[known - AllClips().data()].events;
    const auto isLater = [&](const ClipEvent& each) { return each.time > event.time; };
    events.insert(std::find_if(events.begin(), events.end(), isLater), std::move(event));
    file = own;
    return true;
}

float Animator::GetFloat(const std::string& parameter, float otherwise) const {
    const auto found = parameters.find(parameter);
    return found == parameters.end() ? otherwise : found->second;
}

std::string Animator::State(int layer) const { return layers[layer].clip ? layers[layer].clip->name : ""; }

float Animator::StateShare(int layer) const {
    const Clip* const clip = layers[layer].clip;
    return clip && clip->length > 0 ? layers[layer].time / clip->length : 0;
}

float Animator::StateSpeed(int layer) const {
    const Clip* const clip = layers[layer].clip;
    return clip ? GetFloat(clip->speedBy, 1) : 1;
}

void Animator::OnEnable() {
    const auto canvas = gameObject.GetInParents<Canvas>();
    isOnScreen = canvas && !canvas->inWorld;
    parameters.clear();
    trigger.clear();
    for (Layer& each : layers) Enter(each, nullptr, 0);
    if (FindClip(defaultState)) Play(defaultState);
}

void Animator::Play(const std::string& state, float fromShare) {
    const Clip* const clip = FindClip(state);
    if (clip) Enter(layers[clip->layer], clip, fromShare * clip->length);
    else Log(fmt::format("{}: {} has no state {}", Describe(), clips, state));
}

void Animator::Enter(Layer& layer, const Clip* clip, float time) {
    const Layer old = std::exchange(layer, {.file = file, .clip = clip, .time = time, .play = layer.play + 1});
    if (old.clip)
        for (const auto& [key, track] : old.clip->keys)
            if (Moved& it = Find(key); it.set && !(clip && clip->keys.Find(key))) it.set(it.rest);
    if (clip) {
        for (const auto& [key, track] : clip->keys) layer.moved.push_back(&Find(key));
        const auto isAhead = [&](const ClipEvent& each) { return each.time >= time; };
        layer.nextEvent = std::find_if(clip->events.begin(), clip->events.end(), isAhead) - clip->events.begin();
        Show(layer);
    }
    if (old.clip) onStateExit.Send(*old.clip);
    if (clip) onStateEnter.Send(*clip);
}

void Animator::Show(Layer& layer) {
    auto moved = layer.moved.begin();
    for (const auto& [key, track] : layer.clip->keys) {
        Moved& it = **moved++;
        if (!it.set || track.empty()) continue;
        const bool isFine = Guard(this, key, [&, &track = track] { it.set(Sample(track, layer.time)); });
        if (!isFine) it.set = nullptr;  // one line in the log is enough
    }
}

void Animator::Animate() {
    const Clock& clock = Service<Clock>();
    const float seconds = (unscaled || isOnScreen ? clock.unscaledDelta : clock.delta) * speed;
    if (!trigger.empty()) Play(std::exchange(trigger, ""));
    for (Layer& each : layers)
        if (each.clip) Advance(each, seconds);
}

void Animator::Advance(Layer& layer, float seconds) {
    const Clips::File keep = layer.file;  // an event may start another clip, or add to this one
    const Clip& clip = *layer.clip;
    layer.time += seconds * GetFloat(clip.speedBy, 1);
    const int play = layer.play;
    if (clip.loop && rests) layer.time = std::min(layer.time, clip.length);
    while (SendEvents(layer, play) && clip.loop && !rests && clip.length > 0 && layer.time >= clip.length) {
        layer.time -= clip.length;
        layer.nextEvent = 0;
    }
    if (layer.play != play) return;
    const std::string next = NextState(layer);
    if (next.empty()) Enter(layer, nullptr, 0);
    else if (next != clip.name) Play(next);
    else Show(layer);
}

bool Animator::SendEvents(Layer& layer, int play) {
    constexpr float tolerance = 0.0001f;  // frames never add up exactly
    const auto& events = layer.clip->events;
    while (layer.nextEvent < events.size() && events[layer.nextEvent].time <= layer.time + tolerance) {
        const ClipEvent& event = events[layer.nextEvent++];
        Guard(this, event.method, [&] {
            WiredCall call = FindCall(gameObject, event.method);
            if (!event.argument.IsNull()) call.arguments = {event.argument};
            call.Send();
        });
        if (layer.play != play) return false;
    }
    return true;
}

std::string Animator::NextState(const Layer& layer) const {
    const Clip& clip = *layer.clip;
    const bool hasEnded = !clip.loop && layer.time >= clip.length;
    const std::string next = hasEnded && (clip.layer > 0 || !clip.then.empty()) ? clip.then : clip.name;
    if (next != defaultState && clip.during.empty()) return next;
    const auto& all = AllClips();
    const auto wanted = std::find_if(all.rbegin(), all.rend(),
                                     [this](const Clip& each) { return !each.during.empty() && GetBool(each.during); });
    return wanted == all.rend() ? defaultState : wanted->name;
}

// Something that a clip moves, by its key.
Animator::Moved& Animator::Find(const std::string& key) {
    const auto [place, isNew] = moved.try_emplace(key);
    if (isNew) Guard(this, key, [&] { place->second = Bind(key); });
    return place->second;
}

template <class Set>
static Animator::Moved Own(Ref<GameObject> part, Vec3 rest, Set set) {
    Value value;
    Write(value, rest);
    return {[=](const Value& now) {
                if (part) set(part->transform, now.As<Vec3>());
            },
            value};
}

Animator::Moved Animator::Bind(const std::string& key) {
    const auto slash = key.rfind('/');
    const Ref<GameObject> part = gameObject.Find(slash == key.npos ? "" : key.substr(0, slash));
    if (!part) ThrowBadData("there is no such part");
    const std::string name = key.substr(slash + 1);
    const Transform& rest = part->transform;
    if (name == "position") return Own(part, rest.localPosition, [](Transform& it, Vec3 to) { it.localPosition = to; });
    if (name == "scale") return Own(part, rest.localScale, [](Transform& it, Vec3 to) { it.localScale = to; });
    if (name == "rotation")
        return Own(part, ToEuler(rest.localRotation), [](Transform& it, Vec3 to) { it.localRotation = FromEuler(to); });
    if (name == "active")
        return {[=](const Value& now) {
                    if (part) part->SetActive(now.As<bool>());
                },
                part->IsActiveSelf()};

    const auto dot = name.find('.');
    for (const auto& each : part->Components()) {
        if (each->type.name != name.substr(0, dot)) continue;
        void* object = dynamic_cast<void*>(each.get());
        const Type::Field* field = each->type.FindField(object, name.substr(dot + 1));
        Value rest;
        if (!field || !field->kind->copy) break;
        field->kind->copy(field->find(object), rest);
        return {[=, component = Ref<Component>(*each)](const Value& now) {
                    if (component) field->Read(object, now, {"clip"});
                },
                rest};
    }
    ThrowBadData("there is no such field");
}
