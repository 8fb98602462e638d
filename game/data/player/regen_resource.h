#pragma once

#include "engine/base/ordered_map.h"
#include "engine/base/ref.h"
#include "engine/base/services.h"
#include "game/framework/event_bus.h"
#include "game/framework/player_time.h"

// What a regenerating resource is like.
struct RegenResourceDef {
    std::string id;
    int max = 0;  // it grows no further
    double intervalSeconds = 0;
    bool requiresTrustedClock = false;  // it stands still until the trusted clock is synced

    bool operator==(const RegenResourceDef&) const = default;
};

struct RegenAmount {
    int value = 0;              // below 0: owed, since the machine's time had let it grow too much, and it was spent
    std::int64_t anchorMs = 0;  // since when the next unit grows; 0: it does not, or not yet
};

// An amount that grows by one in every interval while it is below its maximum, such as energy:
//     RegenResource& energy = RegenResourceRegistry::GetOrCreate({"energy", 20, 720});
//     if (energy.TrySpend(5)) StartRun();
// It is kept twice. The game reads the primary copy, which may grow by the machine's own time at first; the trusted copy
// grows by trusted time only, and takes the other's place as soon as there is such a time.
class RegenResource {
public:
    RegenResourceDef definition;
    RegenAmount primary, trusted{0, -1};  // -1: an old record has none, and it begins like the other one

    int get_Value() const { return std::max(primary.value, 0); }
    int get_Max() const { return definition.max; }
    bool IsFull() const { return primary.value >= definition.max; }
    bool Has(int n) const { return primary.value >= n; }
    bool IsWaitingForClock() const;

    bool TrySpend(int n);
    bool Add(int n, bool allowOverflow);
    void Drain();                  // to nothing, and a full interval begins
    void SkipTime(float seconds);  // as if they had passed
    // The part of the interval that has passed stays passed.
    void Configure(int max, bool requiresTrustedClock, double intervalSeconds);
    bool Tick();  // every frame; true when something changed

    std::int64_t RemainingMs() const;  // to the next unit that can be spent; 0 when it is full
    int RemainingSeconds() const { return static_cast<int>(RemainingMs() / 1000); }
    int TotalRemainingSeconds() const;  // until it is full
    float Progress() const { return Progress(primary); }

    // Calls back after every change of this resource, while the owner lives.
    void Subscribe(Ref<Object> owner, std::function<void(RegenResource&)> callback);

    bool LoadStored(const std::string& id, const TimeShift* shift = nullptr);  // false when nothing is stored
    void Save() const;

private:
    bool Waits(const RegenAmount& amount) const;
    std::int64_t NowMs(const RegenAmount& of) const;
    std::int64_t RemainingMs(const RegenAmount& of) const;
    float Progress(const RegenAmount& of) const;
    void Begin(RegenAmount& amount) const;
    void Move(const TimeShift& shift);
    std::int64_t IntervalMs() const { return static_cast<std::int64_t>(definition.intervalSeconds * 1000); }
    bool Advance();
    bool ApplyTrusted();
    bool Regenerate();
    void Grow(int units);
    void SaveChange() const;

    bool trustedSyncApplied = false;
};

// All regenerating resources by id. They stay where they are in memory.
class RegenResourceRegistry {
public:
    void SetUp();  // after TrustedClock

    static RegenResource* Get(const std::string& id);  // null when there is none
    // A new one is full. A known one takes over the definition, unless `update` is false.
    static RegenResource& GetOrCreate(const RegenResourceDef& definition, bool update = true);

private:
    void Load(const TimeShift* shift = nullptr);
    void Tick();

    OrderedMap<std::string, RegenResource> resources;
};
