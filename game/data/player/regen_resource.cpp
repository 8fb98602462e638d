#include "game/data/player/regen_resource.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/trusted_clock.h"

static const std::string changed = "regen_resource_changed";  // with the id
static const std::string savedIds = "regen_resources";
static std::string SaveKey(const std::string& id) { return "regen_resource_" + id; }

// While the time is not yet known, the trusted copy and whatever requires it wait.
bool RegenResource::Waits(const RegenAmount& amount) const {
    return !TrustedClock::IsSynced() && (&amount == &trusted || definition.requiresTrustedClock);
}

// For those that wait, it is still the latest time that was known. When the clock goes back by some hours, what has begun
// takes as many hours longer, and says so.
std::int64_t RegenResource::NowMs(const RegenAmount& of) const {
    return Waits(of) ? std::max(of.anchorMs, TrustedClock::SavedTime()) : TrustedClock::PlayerMs();
}

// When the time is not known, an interval begins later: see Regenerate.
void RegenResource::Begin(RegenAmount& amount) const { amount.anchorMs = Waits(amount) ? 0 : TrustedClock::PlayerMs(); }

bool RegenResource::IsWaitingForClock() const { return definition.requiresTrustedClock && !TrustedClock::IsSynced(); }

std::int64_t RegenResource::RemainingMs(const RegenAmount& of) const {
    if (of.value >= definition.max) return 0;
    return of.anchorMs <= 0 ? IntervalMs() : of.anchorMs - NowMs(of) + IntervalMs();
}

std::int64_t RegenResource::RemainingMs() const {
    const int owed = std::max(-primary.value, 0);
    return RemainingMs(primary) + owed * IntervalMs();
}

int RegenResource::TotalRemainingSeconds() const {
    if (IsFull()) return 0;
    const int later = definition.max - primary.value - 1;  // units after the next one
    return static_cast<int>(
        (RemainingMs(primary) + static_cast<std::int64_t>(definition.intervalSeconds * later * 1000)) / 1000);
}

float RegenResource::Progress(const RegenAmount& of) const {
    const double interval = definition.intervalSeconds * 1000;
    return of.value >= definition.max ? 1 : std::max(static_cast<float>((interval - RemainingMs(of)) / interval), 0.0f);
}

bool RegenResource::TrySpend(int n) {
    if (n <= 0 || !Has(n)) return false;
    primary.value -= n;
    trusted.value -= n;  // also below 0, so that nothing is spent twice
    for (RegenAmount* each : {&primary, &trusted})
        if (each->value < definition.max && each->anchorMs <= 0) Begin(*each);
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
    for (RegenAmount* each : {&primary, &trusted}) {
        each->value = 0;
        Begin(*each);
    }
    Save();
}

void RegenResource::SkipTime(float seconds) {
    for (RegenAmount* each : {&primary, &trusted}) {
        if (each->value >= definition.max) continue;
        const std::int64_t begun = each->anchorMs > 0 ? each->anchorMs : NowMs(*each);
        each->anchorMs = std::max<std::int64_t>(begun - static_cast<std::int64_t>(seconds * 1000), 1);
    }
    Save();
}

void RegenResource::Configure(int max, bool requiresTrustedClock, double intervalSeconds) {
    const std::pair<RegenAmount*, float> amounts[] = {{&primary, Progress(primary)}, {&trusted, Progress(trusted)}};
    const bool isLess = max >= 1 && max < definition.max;
    definition.intervalSeconds = intervalSeconds;
    definition.requiresTrustedClock = requiresTrustedClock;
    if (max >= 1) definition.max = max;
    for (const auto& [amount, passed] : amounts) {
        if (passed > 0 && passed < 1)
            amount->anchorMs = NowMs(*amount) - static_cast<std::int64_t>(passed * IntervalMs());
        else Begin(*amount);
        if (amount->value >= definition.max) amount->anchorMs = 0;
    }
    if (!isLess) Save();  // else the next change does: a month card may only seem to be over, by a wrong date
}

bool RegenResource::Tick() {
    if (!Advance()) return false;
    EventBus::Send(changed, definition.id);
    return true;
}

bool RegenResource::Advance() {
    const bool replaced = ApplyTrusted();
    return (!IsFull() && Regenerate()) || replaced;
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
    const bool wasDateAhead = primary.anchorMs > TrustedClock::PlayerMs() + TrustedClock::dayMs;
    if (primary.anchorMs <= 0 || wasDateAhead) {
        if (Waits(primary)) return false;
        Begin(primary);
        if (trustedSyncApplied) trusted = primary;
        Save();
    }
    const double interval = definition.intervalSeconds * 1000;
    const double remaining = static_cast<double>(RemainingMs(primary));
    if (remaining > 0) return false;
    Grow(static_cast<int>(std::min<double>(definition.max - primary.value, 1 - remaining / interval)));
    return true;  // and nothing is saved, since it follows from the time, which may be wrong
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

void RegenResource::Move(const TimeShift& shift) {
    for (RegenAmount* each : {&primary, &trusted})
        if (each->anchorMs >= shift.since)
            each->anchorMs = std::min(each->anchorMs + shift.by, TrustedClock::PlayerMs());
    Save();
}

bool RegenResource::LoadStored(const std::string& id, const TimeShift* shift) {
    const int before = primary.value;
    if (!SaveStore::FromJson(SaveKey(id), *this)) return false;
    if (trusted.anchorMs < 0) trusted = primary;
    if (shift) Move(*shift);
    Advance();
    if (primary.value != before) EventBus::Send(changed, definition.id);
    return true;
}

void RegenResource::Save() const { SaveStore::Save(SaveKey(definition.id), *this); }

void RegenResource::SaveChange() const {
    Save();
    EventBus::Send(changed, definition.id);
}

void RegenResourceRegistry::SetUp() {
    Service<PerFrameCallbacker>().onFrame.Add({}, [this] { Tick(); });
    Service<TrustedClock>().onSynced.Add({}, [this] { Load(), Tick(); });
    Service<TrustedClock>().onPutRight.Add({}, [this](const TimeShift& shift) { Load(&shift), Tick(); });
    Load();
}

void RegenResourceRegistry::Load(const TimeShift* shift) {
    for (const std::string& id : SaveStore::Load<std::vector<std::string>>(savedIds)) {
        RegenResource* known = resources.Find(id);
        if (known) known->LoadStored(id, shift);
        else if (!resources[id].LoadStored(id, shift)) resources.Remove(id);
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
