#pragma once

#include "game/data/tables/json_field.h"
#include "game/progress/gear/equip_rows.h"
#include "game/save/saved_value.h"

#include <array>

// What belongs to a notice. `kindName` may name something that the player can have only once: "hero_4", "special_2",
// "no_ads".
struct ActivityEntry {
    std::string kindName, amountText;
    std::string itemId;  // in ItemIds, or a special skill
    int count = 0;
};

struct NumberRange {  // below 0: no bound
    double min = -1, max = -1;

    bool Has(double value) const { return (min < 0 || value >= min) && (max < 0 || (value >= 0 && value <= max)); }
};
using SlotRanges = std::array<NumberRange, slotCount>;

// A notice of the server: an offer or news for a while, and whom it is meant for. Texts may be keys of assets/texts.
struct ActivityRecord {
    std::string id;
    std::int64_t startTime = 0, endTime = 0;  // seconds since 1970
    std::string text1, text2, text3;          // its tab, what it says, and a note
    std::string title;
    std::string text5;  // the price in gems
    std::vector<ActivityEntry> entries;
    int priority = 100;  // lower ones come first
    int minVersion = 1;  // of the data files
    int hidden = 0;
    std::string tag;
    NumberRange activeDaysRange, installDaysRange, dayGapRange;  // how long and how often somebody plays
    NumberRange progressRange, floatRange;                       // runs, minutes
    NumberRange gemRange, coinRange;
    // Has he the hero of this number, and that hero's special skill? 0 no, 1 yes; below 0 it doesn't matter.
    int unlockState1 = -1, unlockState2 = -1, unlockState4 = -1, unlockState5 = -1;
    int listIndex1 = -1, listIndex2 = -1, listIndex3 = -1, listIndex4 = -1, listIndex5 = -1;
    SlotRanges slotRangesA, slotRangesB;  // tier and quality of the gear that he wears
};

// Which notices concern this player now.
class NoticeList {
public:
    void SetUp();  // after GameDataManager

    static void Fetch(std::function<void(bool loaded)> onLoaded = {});  // nothing while one is on its way
    static void AddChangeListener(Ref<Object> owner, std::function<void()> onChanged);
    static void Load(const JsonField& notices);
    static void Evaluate();  // who he is may have changed
    static const std::vector<ActivityRecord>& GetActive() { return Service<NoticeList>().activeRecords; }
    static bool CountActive() { return !GetActive().empty(); }  // is there any

    static bool IsRead(const std::string& id);
    static void MarkRead(const std::string& id);
    static bool HasUnread();

    static int GetPrice(const ActivityRecord& notice);  // gems
    static Rewards GetRewards(const ActivityRecord& notice);
    static bool IsOver(const ActivityRecord& notice);   // its time is over
    static bool IsTaken(const ActivityRecord& notice);  // the player has bought it, or has what it brings
    // Whom it is for counts only when it is shown. None, and nothing happens, with too few gems.
    static std::optional<Rewards> Buy(const ActivityRecord& notice);

private:
    std::optional<std::vector<ActivityRecord>> allRecords;  // none: nobody has answered yet
    std::vector<ActivityRecord> activeRecords;
    SavedSet<std::string> shownIds{"notices_shown"};  // that were reported
    SavedSet<std::string> readIds{"notices_read"};    // whose pages the player has seen
    SavedSet<std::string> boughtIds{"notices_bought"};
    bool isFetching = false;
};
