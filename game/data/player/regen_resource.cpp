#include "game/data/player/regen_resource.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/trusted_clock.h"

static const std::string changed = "regen_resource_changed";  // with the id
static const std::string savedIds = "regen_resources";
static std::string SaveKey(const std::string& id) { return "regen_resource_" + id; }

// While the time is not yet known, the trusted copy and whatever requires it wait at the latest time that was.
std::int64_t RegenResource::NowMs(const RegenAmount& of) const {
    const bool mayGuess = &of == &primary && !definition.requiresTrustedClock;
    return mayGuess || TrustedClock::IsSynced() ? TrustedClock::NowUnixMs() : TrustedClock::SavedTime();
}

bool RegenResource::IsWaitingForClock() const { return definition.requiresTrustedClock && !TrustedClock::IsSynced(); }

std::int64_t RegenResource::RemainingMs(RegenAmount& of) {
    if (of.value >= definition.max) return 0;
    const std::int64_t now = NowMs(of);
    if (of.anchorMs <= 0) of.anchorMs = now;
    return of.anchorMs - now + IntervalMs();
}

std::int64_t RegenResource::RemainingMs() {
    const int owed = std::max(-primary.value, 0);
    return RemainingMs(primary) + owed * IntervalMs();
}

int RegenResource::TotalRemainingSeconds() {
    if (IsFull()) return 0;
    const int later = definition.max - primary.value - 1;  // units after the next one
    return static_cast<int>(
        (RemainingMs(primary) + static_cast<std::int64_t>(definition.intervalSeconds * later * 1000)) / 1000);
}

float RegenResource::Progress(RegenAmount& of) {
    const double interval = definition.intervalSeconds * 1000;
    return of.value >= definition.max ? 1 : static_cast<float>((interval - RemainingMs(of)) / interval);
}

bool RegenResource::TrySpend(int n) {
    if (n <= 0 || !Has(n)) return false;
    primary.value -= n;
    trusted.value -= n;  // also below 0, so that nothing is spent twice
    if (!IsFull() && primary.anchorMs <= 0) {
        primary.anchorMs = NowMs(primary);
        trusted.anchorMs = NowMs(trusted);
    }
    SaveChange();
    return true;
}

bool RegenResource::Add(int n, bool allowOverflow) {
    const int added = allowOverflow ? n : std::min(n, definition.max - primary.value);
    if (added < 1) return false;
    primary.value += added;
    trusted.value += allowOverflow ? added : std::clamp(definition.max - trusted.value, 0, added);
    for (RegenAmount* each : {&primary, &trusted})
        if (each->value >= definition.max) each->anchorMs = 0;
    SaveChange();
    return true;
}

void RegenResource::Drain() {
    primary = {0, NowMs(primary)};
    trusted = {0, NowMs(trusted)};
    Save();
}

void RegenResource::SkipTime(float seconds) {
    if (primary.anchorMs == 0) return;
    for (RegenAmount* each : {&primary, &trusted}) each->anchorMs -= static_cast<std::int64_t>(seconds * 1000);
    Save();
}

void RegenResource::Configure(int max, bool requiresTrustedClock, double intervalSeconds) {
    const float passed[] = {Progress(primary), Progress(trusted)};
    definition.intervalSeconds = intervalSeconds;
    definition.requiresTrustedClock = requiresTrustedClock;
    if (max >= 1) definition.max = max;
    for (RegenAmount* each : {&primary, &trusted}) {
        const float part = passed[each == &trusted];
        const bool isPart = part >= 0 && part < 1;
        each->anchorMs = NowMs(*each) - (isPart ? static_cast<std::int64_t>(part * intervalSeconds * 1000) : 0);
        if (each->value >= definition.max) each->anchorMs = 0;
    }
    Save();
}

bool RegenResource::Tick() {
    const bool replaced = ApplyTrusted();
    const bool changed = (!IsFull() && Regenerate()) || replaced;
    if (changed) EventBus::Send(::changed, definition.id);
    return changed;
}

// True when the player sees another amount.
bool RegenResource::ApplyTrusted() {
    if (trustedSyncApplied || !TrustedClock::IsSynced()) return false;
    trustedSyncApplied = true;
    const int before = std::exchange(primary, trusted).value;
    Save();
    return before != primary.value;
}

bool RegenResource::Regenerate() {
    const double interval = definition.intervalSeconds * 1000;
    const double remaining = static_cast<double>(RemainingMs(primary));
    if (remaining > 0 && remaining <= interval) return false;
    if (remaining <= 0) {
        Grow(static_cast<int>(std::min<double>(definition.max - primary.value, 1 - remaining / interval)));
    } else if (remaining / interval < primary.value + 1) {  // the clock was set back
        Grow(-static_cast<int>(remaining / interval));
    } else {
        primary = {std::min(primary.value, 0), NowMs(primary)};
        if (trustedSyncApplied) trusted = primary;
    }
    Save();
    return true;
}

void RegenResource::Grow(int units) {
    const auto grow = [&](RegenAmount& amount) {
        amount.value += units;
        amount.anchorMs = IsFull() ? 0 : amount.anchorMs + units * IntervalMs();
    };
    grow(primary);
    if (trustedSyncApplied) grow(trusted);
}

void RegenResource::Subscribe(Ref<Object> owner, std::function<void(RegenResource&)> callback) {
    EventBus::Listen(owner, changed, [this, callback](const std::string& id) {
        if (id == definition.id) callback(*this);
    });
}

bool RegenResource::LoadStored(const std::string& id) {
    if (!SaveStore::FromJson(SaveKey(id), *this)) return false;
    primary.value = std::max(primary.value, 0);
    if (trusted.anchorMs < 0) trusted = primary;
    Tick();
    return true;
}

void RegenResource::Save() const { SaveStore::Save(SaveKey(definition.id), *this); }

void RegenResource::SaveChange() const {
    Save();
    EventBus::Send(changed, definition.id);
}

void RegenResourceRegistry::SetUp() {
    Service<PerFrameCallbacker>().onFrame.Add({}, [this] { Tick(); });
    Service<TrustedClock>().onSynced.Add({}, [this] {
        Load();
        Tick();
    });
    Load();
}

void RegenResourceRegistry::Load() {
    for (const std::string& id : SaveStore::Load<std::vector<std::string>>(savedIds)) {
        RegenResource* known = resources.Find(id);
        if (known) known->LoadStored(id);
        else if (!resources[id].LoadStored(id)) resources.Remove(id);
    }
}

void RegenResourceRegistry::Tick() {
    for (auto& [id, resource] : resources) resource.Tick();
}

RegenResource* RegenResourceRegistry::Get(const std::string& id) {
    return Service<RegenResourceRegistry>().resources.Find(id);
}

RegenResource& RegenResourceRegistry::GetOrCreate(const RegenResourceDef& definition, bool update) {
    auto& resources = Service<RegenResourceRegistry>().resources;
    if (RegenResource* known = resources.Find(definition.id)) {
        if (update && known->definition != definition)
            known->Configure(definition.max, definition.requiresTrustedClock, definition.intervalSeconds);
        return *known;
    }
    RegenResource& made = resources[definition.id];
    if (!made.LoadStored(definition.id)) made.primary = made.trusted = {definition.max, 0};
    made.definition = definition;
    made.Save();
    std::vector<std::string> ids;
    for (const auto& [id, resource] : resources) ids.push_back(id);
    SaveStore::Save(savedIds, ids);
    return made;
}
