#include "game/framework/per_frame_callbacker.h"
#include "engine/base/clock.h"
#include "engine/scene/scene.h"
#include "engine/system/application.h"
#include "game/framework/event_bus.h"

#include <fmt/format.h>

static PerFrameCallbacker& Runner() { return Service<PerFrameCallbacker>(); }

Component& PerFrameCallbacker::get_Instance() {
    if (Ref<Component>& instance = Runner().instance; !instance) {
        GameObject& object = Service<Scene>().root.AddChild(RunnerObject::name);
        object.survivesSceneLoad = true;
        instance = object.Add<RunnerObject>();
    }
    return *Runner().instance;
}

void RunnerObject::Start() {
    Signal<bool>& onPause = Service<Application>().onPause;
    onPause.Add(this, [](bool paused) { Runner().OnApplicationPause(paused); });
    // Soon everybody hears once that the game runs.
    const auto tell = [&onPause] { onPause.Send(false); };
    PerFrameCallbacker::AddTimer(
        this, [=, this] { PerFrameCallbacker::AddTimer(this, tell, false, 0); }, false, 0);
}

void RunnerObject::Update() { Runner().RunTasks(); }

void RunnerObject::LateUpdate() { Runner().Tick(); }

void RunnerObject::OnPlatformMessage(const std::string& message) {
    std::vector<Value> parts;
    for (std::size_t start = 0, end = 0; end != std::string::npos; start = end + separator.size()) {
        end = message.find(separator, start);
        parts.emplace_back(message.substr(start, end - start));
    }
    const auto key = parts.front().As<std::string>();
    parts.erase(parts.begin());
    EventBus::get_Instance().Dispatch(key, parts);
}

void PerFrameCallbacker::OnApplicationPause(bool paused) {
    LogNote(paused ? "The game is paused." : "The game runs.");
    SetPauseFlag(Paused, paused);
}

void PerFrameCallbacker::AddTimer(Ref<Object> owner, Callback callback, bool scaled, float seconds) {
    Runner().timers.push_back({owner, std::move(callback), scaled, seconds});
}

void PerFrameCallbacker::AddFrameTask(const std::string& key, Callback callback, Ref<Object> owner) {
    for (const FrameTask& each : Runner().frameTasks)
        if (each.key == key) throw std::logic_error(fmt::format("there is a frame task {} already", key));
    Runner().frameTasks.push_back({key, std::move(callback), owner});
}

void PerFrameCallbacker::RemoveFrameTask(const std::string& key, bool immediate) {
    for (FrameTask& each : Runner().frameTasks)
        if (each.key == key) {
            each.active = false;  // and goes after the tick, since it may be the one that runs
            if (immediate) each.key.clear();
            return;
        }
}

void PerFrameCallbacker::Take(Callback callback) {
    const std::scoped_lock lock(postedMutex);
    posted.push_back(std::move(callback));
}

void PerFrameCallbacker::StartTask(Component& owner, const std::string& name, std::function<bool()> step) {
    if (!owner.gameObject.IsActive()) throw std::logic_error("an inactive object cannot start a task");
    StopTask(owner, name);
    Runner().tasks.emplace_back(owner, name, std::move(step)).Run();
}

bool PerFrameCallbacker::IsTaskRunning(Component& owner, const std::string& name) {
    return std::ranges::any_of(Runner().tasks, [&](const Task& each) {
        return each.IsRunning() && each.owner.Get() == &owner && each.name == name;
    });
}

void PerFrameCallbacker::StopTask(Component& owner, const std::string& name) {
    for (Task& each : Runner().tasks)
        if (each.owner.Get() == &owner && each.name == name) each.hasEnded = true;
}

void PerFrameCallbacker::StopAllTasks(Component& owner) {
    for (Task& each : Runner().tasks)
        if (each.owner.Get() == &owner) each.hasEnded = true;
}

void PerFrameCallbacker::Task::Run() {
    lastBeat = Service<Clock>().beat;
    const bool isFine = Guard(owner.Get(), name, [this] { hasEnded |= !step(); });
    hasEnded |= !isFine;
}

void PerFrameCallbacker::RunTasks() {
    for (Task& each : tasks)
        if (each.lastBeat != Service<Clock>().beat && each.IsRunning()) each.Run();
    std::erase_if(tasks, [](const Task& each) { return !each.IsRunning(); });
}

void PerFrameCallbacker::Tick() {
    const float delta = GetDeltaTime();
    onFrame.Send();
    RunFrameTasks();
    RunPosted();
    RunTimers(delta);
    CountPlayTime();
}

void PerFrameCallbacker::RunFrameTasks() {
    auto task = frameTasks.begin();
    for (std::size_t count = frameTasks.size(); count > 0; --count, ++task) {  // new ones wait for the next tick
        if (task->owner.IsGone()) task->active = false;
        if (task->active) Guard(task->owner.Get(), task->key, [&] { task->callback(); });
    }
    std::erase_if(frameTasks, [](const FrameTask& each) { return !each.active; });
}

void PerFrameCallbacker::RunPosted() {
    std::vector<Callback> calls;
    {
        const std::scoped_lock lock(postedMutex);
        calls.swap(posted);
    }
    for (const Callback& call : calls) Guard(nullptr, "posted call", call);
}

void PerFrameCallbacker::RunTimers(float delta) {
    const float scaledDelta = delta * Service<Clock>().TimeScale();
    for (auto timer = timers.end(); timer != timers.begin();) {
        --timer;
        timer->remaining -= timer->scaled ? scaledDelta : delta;
        if (!timer->owner.IsGone()) {
            if (std::exchange(timer->isNew, false) || timer->remaining > 0) continue;
            if (timer->callback) Guard(timer->owner.Get(), "timer", timer->callback);
        }
        timer = timers.erase(timer);
    }
}

void PerFrameCallbacker::CountPlayTime() {
    frameDelta = pauseFlags == 0 ? Service<Clock>().unscaledDelta : 0;
    realtime += frameDelta;
    playTime.Value() += frameDelta;
    unsavedPlayTime += frameDelta;
    if (unsavedPlayTime > 15) SavePlayTime();
}

float PerFrameCallbacker::GetDeltaTime() {
    return Runner().pauseFlags == Held ? Service<Clock>().unscaledDelta : Runner().frameDelta;
}

float PerFrameCallbacker::GetRealtimeSeconds() { return static_cast<float>(Runner().realtime); }

double PerFrameCallbacker::get_PlayTimeSeconds() { return Runner().playTime; }

void PerFrameCallbacker::AddPlayTime(double seconds) {
    Runner().playTime.Value() += seconds;
    SavePlayTime();
}

void PerFrameCallbacker::SavePlayTime() {
    Runner().unsavedPlayTime = 0;
    Runner().playTime.Save();
}

void PerFrameCallbacker::SetHold(bool hold) { Runner().SetPauseFlag(Held, hold); }
