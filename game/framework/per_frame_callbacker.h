#pragma once

#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "game/save/saved_value.h"

#include <list>
#include <mutex>

// Ticks PerFrameCallbacker, and takes what the platform's services say. They know its object by name.
class RunnerObject : public Component {
public:
    static constexpr auto name = "PerFrameCallbackerInstance";
    // Between the parts of a message. The platform's services use the same.
    static constexpr std::string_view separator = "|3h!c/f2";

    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void OnPlatformMessage(const std::string& message);  // the key of an event, then its arguments
};

// The heartbeat of the game: what runs every frame, later, or for a while, without a component of its own. Tasks run
// among the Updates; among the LateUpdates it ticks, in this order: onFrame, frame tasks, posted calls, timers, play time.
// A mistake in one of them is logged, and the next has its turn. What has an owner ends with it.
class PerFrameCallbacker {
public:
    using Callback = std::function<void()>;

    // The component that ticks, made when it is first asked for. It lives as long as the game, so it owns what belongs to
    // nobody else.
    static Component& get_Instance();

    // Calls once, after so many seconds, and never in the frame in which it is first counted. Scaled ones follow the
    // time scale of the game. Of those due together the latest comes first.
    static void AddTimer(Ref<Object> owner, Callback callback, bool scaled, float seconds);

    // Calls every frame. The key must be free. Not immediately: the key is free after the next tick.
    static void AddFrameTask(const std::string& key, Callback callback, Ref<Object> owner = {});
    static void RemoveFrameTask(const std::string& key, bool immediate);

    // From any thread: calls on the main thread, in order, in a later tick.
    static void Post(Callback callback) { Service<PerFrameCallbacker>().Take(std::move(callback)); }
    void Take(Callback callback);  // as Post, for a worker who knows whose he is

    // Calls the step now and then once a frame, until it returns false or makes a mistake, or until the owner is disabled
    // or destroyed. Another task of the same owner and name replaces it.
    static void StartTask(Component& owner, const std::string& name, std::function<bool()> step);
    static bool IsTaskRunning(Component& owner, const std::string& name);
    static void StopTask(Component& owner, const std::string& name);
    static void StopAllTasks(Component& owner);

    // Real seconds, without pauses. A frame counts at most Clock::longestFrame, so a machine that slept adds nothing.
    static float GetDeltaTime();          // between the last two ticks
    static float GetRealtimeSeconds();    // since the start of the game
    static double get_PlayTimeSeconds();  // of all starts together
    static void AddPlayTime(double seconds);
    static void SavePlayTime();

    static void SetHold(bool hold);  // stops real and play time, as a pause does; timers go on

    Signal<> onFrame;

    // Parts of a frame.
    void RunTasks();
    void Tick();
    void OnApplicationPause(bool paused);

private:
    struct RunnerTimer {
        Ref<Object> owner;
        Callback callback;
        bool scaled;
        float remaining;  // seconds
        bool isNew = true;
    };
    struct FrameTask {
        std::string key;
        Callback callback;
        Ref<Object> owner;
        bool active = true;
    };
    struct Task {
        Ref<Component> owner;
        std::string name;
        std::function<bool()> step;
        bool hasEnded = false;
        unsigned lastBeat = 0;  // of the clock, when it ran

        bool IsRunning() const { return !hasEnded && owner && owner->IsActive(); }
        void Run();
    };
    enum PauseFlag { Paused = 1, Held = 2 };

    void SetPauseFlag(PauseFlag flag, bool on) { pauseFlags = on ? pauseFlags | flag : pauseFlags & ~flag; }
    void RunFrameTasks();
    void RunPosted();
    void RunTimers(float delta);
    void CountPlayTime();

    std::list<FrameTask> frameTasks;
    std::list<RunnerTimer> timers;
    std::list<Task> tasks;
    std::vector<Callback> posted;
    std::mutex postedMutex;
    Ref<Component> instance;
    int pauseFlags = 0;

    float frameDelta = 0;
    double realtime = 0;
    SavedValue<double> playTime{"play_time"};
    float unsavedPlayTime = 0;
};
