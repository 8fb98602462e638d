#include "game/progress/shop/notice_list.h"
#include "game/data/player/counter_store.h"
#include "game/data/program/settings_values.h"
#include "game/framework/event_bus.h"
#include "game/framework/trusted_clock.h"
#include "game/online/consent.h"
#include "game/online/server/game_server_client.h"
#include "game/online/server/server_call.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/names.h"
#include "game/progress/reward_grant.h"
#include "game/progress/shop/notice_reader.h"
#include "game/run/game_root.h"
#include "game/services/ads/remote_config.h"
#include "game/services/analytics.h"

#include <algorithm>

static constexpr auto daysPlayed = "days_played";
static constexpr std::size_t mostActive = 11;

void NoticeList::SetUp() {
    Fetch();
    Service<Consent>().onAgreed.Add({}, [] { Fetch(); });
}

// Developers without a server have some, too.
static void Request(const std::function<void(const JsonField&)>& done) {
    if (GameRoot::get_Instance().debugMode && GameServerClient::Caller().address.empty())
        done(ResourceVersion::LoadJsonFromResources("news.json"));
    else GameServerClient::RequestActivities(done);
}

void NoticeList::Fetch(std::function<void(bool)> onLoaded) {
    NoticeList& list = Service<NoticeList>();
    if (std::exchange(list.isFetching, true)) return;
    const auto take = [&list, onLoaded = std::move(onLoaded)](const JsonField& answer) {
        list.isFetching = false;
        if (answer.get_IsObject()) {
            Load(answer);
            Evaluate();
        }
        if (onLoaded) onLoaded(answer.get_IsObject());
    };
    // The server refuses a call with a wrong time, which a machine may have.
    TrustedClock::RunWhenSynced([take] { Request(take); }, false);
}

void NoticeList::AddChangeListener(Ref<Object> owner, std::function<void()> onChanged) {
    EventBus::Listen(owner, Events::noticesChanged, std::move(onChanged));
}

void NoticeList::Load(const JsonField& notices) {
    auto& all = Service<NoticeList>().allRecords.emplace();
    notices.ForEachMember([&](const std::string&, const JsonField& each) {
        if (auto notice = ReadNotice(each)) all.push_back(std::move(*notice));
        return true;
    });
    std::ranges::sort(all, {}, [](const ActivityRecord& each) { return std::pair(each.priority, each.id); });
}

static RewardEntry RewardOf(const ActivityEntry& entry) {
    const int id = Shortcuts::Parse<int>(entry.itemId);
    if (!MemberName(ItemIds::Item(id)).empty()) return RewardEntry::Of(id, entry.count);
    return {{}, DataTable<SpecialRewardRow>::Get(id) ? RewardKind::Special : RewardKind::Privilege, id, entry.count};
}

static bool HasAlready(const ActivityEntry& entry) {
    if (IsOwned(RewardOf(entry))) return true;
    const std::string& kind = entry.kindName;
    if (kind == "no_ads") return RemoteConfig::get_AdsRemoved();
    const int hero = kind.empty() ? 0 : kind.back() - '0';
    return (kind.starts_with("hero_") && GameDataManager::HasIdInList(hero)) ||
           (kind.starts_with("special_") && GameDataManager::HasClaimedInGroup(hero));
}

bool NoticeList::IsOver(const ActivityRecord& notice) { return notice.endTime < TrustedClock::NowUnixSeconds(); }

bool NoticeList::IsTaken(const ActivityRecord& notice) {
    return Service<NoticeList>().boughtIds.Value().contains(notice.id) || notice.entries.empty() ||
           std::ranges::any_of(notice.entries, HasAlready);
}

static bool IsMeantForWhoHas(const ActivityRecord& notice) {
    const std::pair<int, int> heroes[] = {
        {1, notice.unlockState1}, {2, notice.unlockState2}, {4, notice.unlockState4}, {5, notice.unlockState5}};
    const int specials[] = {notice.listIndex1, notice.listIndex2, notice.listIndex3, notice.listIndex4,
                            notice.listIndex5};
    for (const auto& [hero, wanted] : heroes)
        if (wanted >= 0 && GameDataManager::HasIdInList(hero) != wanted) return false;
    for (int hero = 1; hero <= heroCount; ++hero)
        if (specials[hero - 1] >= 0 && GameDataManager::HasClaimedInGroup(hero) != specials[hero - 1]) return false;
    return true;
}

static bool IsMeantForWhoWears(const ActivityRecord& notice) {
    for (int slot = 0; slot < slotCount; ++slot) {
        const EquipItem* worn = EquipData::GetWorn(EquipSlot(slot + 1));
        if (!notice.slotRangesA[slot].Has(worn ? worn->data->tierLevel / 10 + 1 : -1)) return false;
        if (!notice.slotRangesB[slot].Has(worn ? worn->data->quality : -1)) return false;
    }
    return true;
}

static bool IsActive(const ActivityRecord& notice) {
    if (NoticeList::IsTaken(notice) || NoticeList::IsOver(notice) || notice.hidden > 0) return false;
    if (ResourceVersion::get_Current().major < notice.minVersion) return false;
    return notice.startTime <= TrustedClock::NowUnixSeconds() &&
           notice.activeDaysRange.Has(CounterStore::DaysRecorded(daysPlayed)) &&
           notice.installDaysRange.Has(CounterStore::DaysSinceFirst(daysPlayed)) &&
           notice.dayGapRange.Has(SettingsValues::GetDaysBetweenStoredDays()) &&
           notice.progressRange.Has(GameDataManager::CountStarts()) &&
           notice.floatRange.Has(Analytics::GetPlayMinutes()) &&
           notice.gemRange.Has(static_cast<double>(GameDataManager::GetGems())) &&
           notice.coinRange.Has(static_cast<double>(GameDataManager::GetCoins())) && IsMeantForWhoHas(notice) &&
           IsMeantForWhoWears(notice);
}

void NoticeList::Evaluate() {
    NoticeList& list = Service<NoticeList>();
    if (!list.allRecords) return;
    CounterStore::RecordDay(daysPlayed);
    list.activeRecords.clear();
    for (const ActivityRecord& each : *list.allRecords) {
        if (list.activeRecords.size() == mostActive) return;
        if (!IsActive(each)) continue;
        if (list.shownIds.Value().insert(each.id).second) {
            Analytics::LogEvent("notice_shown", each.id);
            list.shownIds.Save();
        }
        list.activeRecords.push_back(each);
    }
    EventBus::Send(Events::noticesChanged);
}

bool NoticeList::IsRead(const std::string& id) { return Service<NoticeList>().readIds.Value().contains(id); }

void NoticeList::MarkRead(const std::string& id) {
    auto& readIds = Service<NoticeList>().readIds;
    if (!readIds.Value().insert(id).second) return;
    readIds.Save();
    Analytics::LogEvent("notice_read", id);
}

bool NoticeList::HasUnread() {
    return std::ranges::any_of(GetActive(), [](const ActivityRecord& each) { return !IsRead(each.id); });
}

int NoticeList::GetPrice(const ActivityRecord& notice) { return Shortcuts::Parse<int>(notice.text5); }

Rewards NoticeList::GetRewards(const ActivityRecord& notice) {
    Rewards rewards;
    for (const ActivityEntry& each : notice.entries) rewards.push_back(RewardOf(each));
    return rewards;
}

std::optional<Rewards> NoticeList::Buy(const ActivityRecord& notice) {
    if (IsTaken(notice) || IsOver(notice)) return {};
    auto& boughtIds = Service<NoticeList>().boughtIds;
    boughtIds.Value().insert(notice.id);
    boughtIds.Save();  // first, since a gift could come twice
    auto bought = BuyProduct({RewardEntry::Of(ItemIds::Gems, GetPrice(notice)), GetRewards(notice)});
    if (!bought) {
        boughtIds.Value().erase(notice.id);
        boughtIds.Save();
    }
    return bought;
}
