#pragma once

#include "framework/json.h"

#include <array>
#include <chrono>

// What anybody may use: JSON, texts, dates, DES, plain web calls, a network probe. The first four work while the
// library isn't running, except for kept values and the mask.
namespace Brindlekit {

// JSON. A text that is none becomes {"DataError": text}; a missing one stays missing.
BRINDLEKIT Text convertNSDictionaryToJsonString(const Json& value);
BRINDLEKIT std::optional<Json> convertJsonStringToNSDictionary(const Text& text);
BRINDLEKIT std::string toJSONData(const Json& value);                            // empty when it can't be written
BRINDLEKIT std::optional<Json> toArrayOrNSDictionary(const std::string& bytes);  // none when they are no JSON
BRINDLEKIT Text dictionaryToJson(const Json& value);

// DES in CBC mode, with Base64 around it. Keys have eight bytes; of longer ones the first eight count.
using Vector = std::array<std::uint8_t, 8>;
BRINDLEKIT Text jm_decryptUseDesByKey(const std::string& text, const std::string& key, const Vector& iv,
                                      std::size_t longest = 102400);  // bytes of plain text
BRINDLEKIT Text jm_encryptUseDESByKey(const std::string& text, const std::string& key, const Vector& iv);
BRINDLEKIT std::string jm_urlEncode(const std::string& text);
BRINDLEKIT Text jm_urlDecode(const std::string& text);
BRINDLEKIT std::optional<std::string> jm_hexStringConvertToBytesData(const std::string& text);  // 3072 bytes at most
BRINDLEKIT Text convertToNSString(const std::string& bytes);  // as hex; none when there are none

// Texts of the program that nobody shall read in it: each byte is masked.
BRINDLEKIT std::pair<char*, int> decryptConfusionCS(char* bytes, int length);  // in place
BRINDLEKIT std::string decryptConstString(char* bytes);                        // in place, too

// Texts. Positions and lengths count UTF-16 units, as the publisher's other platforms do.
BRINDLEKIT bool isEffective(const Text& text);  // there, and not empty
BRINDLEKIT std::string notEmptyValue(const Text& text);
BRINDLEKIT std::string stringChangeToNotEmptyString(const Text& text);
BRINDLEKIT bool isBlankString(const Text& text);
BRINDLEKIT std::string cutByteWithNSStingByeBytesCount(const std::string& text, int budget);  // Chinese letters cost 2
BRINDLEKIT bool isPureNumandCharacters(const std::string& text);                              // digits alone
BRINDLEKIT bool isPureFloat(const std::string& text);
BRINDLEKIT std::string changeMobileNumber(const std::string& text);  // "138****5678"
BRINDLEKIT bool isValidVinCode(const std::string& text);
BRINDLEKIT bool validateIdentityCard(const std::string& text);
BRINDLEKIT std::string changeTimeWithInterval(const std::string& seconds);
BRINDLEKIT std::string firstCharactor(const std::string& text);  // "Z" for 中国
BRINDLEKIT std::string dw_NotRounding(float value, int places);
BRINDLEKIT std::string dw_DecimalNumberWithDouble(double value);
enum class NumberStyle {
    None,
    Decimal,
    Currency,
    Percent,
    Scientific,
    SpellOut,
    Ordinal,
    CurrencyIso,
    CurrencyPlural,
    Accounting
};
BRINDLEKIT std::string dw_FormatAmountByMoneyNum(double amount, NumberStyle style);
BRINDLEKIT std::string ret32bitStringWithByteCount(int count);  // random letters and digits

// Kept values, in the file that outlives the program.
BRINDLEKIT void setInterstitialIdToUserDefaultsWithObj(const Json& value);
BRINDLEKIT Text getInterstitialIdFromUserDefaults();
BRINDLEKIT void setVideoIdToUserDefaultsWithObj(const Json& value);
BRINDLEKIT Text getVideoIdFromUserDefaults();
BRINDLEKIT void setBaseUrlToUserDefaultsWithObj(const Json& value);
BRINDLEKIT Text getBaseUrlFromUserDefaults();

// Dates, in the calendar and the time zone of this machine.
using Date = std::chrono::system_clock::time_point;
BRINDLEKIT Date now();

inline const std::string dw_ymdFormat = "yyyy-MM-dd", dw_hmsFormat = "HH:mm:ss", dw_ymdhmFormat = "yyyy-MM-dd HH:mm",
                         dw_ymdHmsFormat = "yyyy-MM-dd HH:mm:ss";
BRINDLEKIT std::string dw_stringWithDate(Date date, const std::string& format);
BRINDLEKIT std::optional<Date> dw_dateWithString(const std::string& text, const std::string& format);
BRINDLEKIT std::string dw_stringWithFormatJaveTime(const Text& milliseconds, const std::string& format);
BRINDLEKIT std::string dw_stringWithFormatJaveTimeYMD(const Text& milliseconds);
BRINDLEKIT std::string dw_stringWithFormatJaveTimeYMDHM(const Text& milliseconds);
BRINDLEKIT std::string dw_stringWithFormatJaveTimeYMDHMS(const Text& milliseconds);

BRINDLEKIT int dw_year(Date date);
BRINDLEKIT int dw_month(Date date);  // 1 to 12
BRINDLEKIT int dw_day(Date date);
BRINDLEKIT int dw_hour(Date date);
BRINDLEKIT int dw_minute(Date date);
BRINDLEKIT int dw_second(Date date);
BRINDLEKIT int nanosecond(Date date);
BRINDLEKIT int dw_weekday(Date date);  // 1 is Sunday
BRINDLEKIT int weekdayOrdinal(Date date);
BRINDLEKIT int weekOfMonth(Date date);
BRINDLEKIT int weekOfYear(Date date);
BRINDLEKIT int yearForWeekOfYear(Date date);
BRINDLEKIT int quarter(Date date);

BRINDLEKIT bool dw_isLeapYear(Date date);
BRINDLEKIT int dw_daysInYear(Date date);
BRINDLEKIT int dw_daysInMonth(Date date);
BRINDLEKIT int dw_daysInMonth(Date date, int month);  // of its year; 30 for a month that doesn't exist
BRINDLEKIT int dw_weekOfYear(Date date);  // seven-day steps from the end of its month back into the last year
BRINDLEKIT int dw_weeksOfMonth(Date date);
// The time of day stays as it is.
BRINDLEKIT Date dw_begindayOfMonth(Date date);
BRINDLEKIT Date dw_lastdayOfMonth(Date date);
BRINDLEKIT Date dw_dateAfterDay(Date date, int days);
BRINDLEKIT Date dw_dateAfterMonth(Date date, int months);
BRINDLEKIT std::optional<Date> dw_offsetYears(std::optional<Date> date, int years);
BRINDLEKIT std::optional<Date> dw_offsetMonths(std::optional<Date> date, int months);
BRINDLEKIT std::optional<Date> dw_offsetDays(std::optional<Date> date, int days);
BRINDLEKIT std::optional<Date> dw_offsetHours(std::optional<Date> date, int hours);
BRINDLEKIT Date dw_dateByAddingYears(Date date, int years);
BRINDLEKIT Date dw_dateByAddingMonths(Date date, int months);
BRINDLEKIT Date dw_dateByAddingWeeks(Date date, int weeks);
BRINDLEKIT Date dw_dateByAddingDays(Date date, int days);  // of 24 hours, whatever the calendar says
BRINDLEKIT Date dw_dateByAddingHours(Date date, int hours);
BRINDLEKIT Date dw_dateByAddingMinutes(Date date, int minutes);
BRINDLEKIT Date dw_dateByAddingSeconds(Date date, int seconds);

BRINDLEKIT bool dw_isSameDay(Date date, Date other);
BRINDLEKIT bool dw_isToday(Date date);
BRINDLEKIT int dw_daysAgo(Date date);
BRINDLEKIT std::string dw_formatYMD(Date date);
BRINDLEKIT std::string dw_dayFromWeekday(Date date);  // "星期一"
BRINDLEKIT std::string dw_monthWithMonthNumber(int month);
BRINDLEKIT std::string dw_monthChineseWithMonthNumber(int month);
BRINDLEKIT std::string dw_timeInfoWithDate(Date date);  // "3小时前"
BRINDLEKIT std::string dw_timeInfoWithDateString(const std::string& text);

BRINDLEKIT double dw_compareSmallDate(Date smallDate, Date bigDate);  // seconds; negative for an earlier one
BRINDLEKIT bool dw_compareSmallDate(Date smallDate, Date bigDate, float minutes);  // have that many passed?

// Web calls. One of the two handlers is called later, within Frame.
using Completed = std::function<void(const Json& object, const std::string& text)>;
using Failed = std::function<void(const Error& error)>;

class BRINDLEKIT AFClient {
public:
    struct File {
        std::string name = {}, fileName = {};
        Text data = {};        // its bytes; none: those of `url`
        std::string url = {};  // a file on this machine
        bool isVoice = false;
    };
    static void POST_Path(const std::string& address, const Json& parameters, Completed completed, Failed failed);
    // Another text than JSON comes with a null.
    static void GET_Path(const std::string& path, const Json& parameters, Completed completed, Failed failed);
    static void Upload_Path(const std::string& path, const Json& parameters, const std::vector<File>& files,
                            Completed completed, Failed failed);
    static void downloadFileWithURL(const std::string& address, const Json& parameters, const std::string& savedPath,
                                    std::function<void(const WebReply&, const std::string& file)> success,
                                    Failed failure, std::function<void(double part)> progress);
    static void netWorkStatus();  // logs each change from now on
    static std::string parseDictionaryToFormattedString(const Json& dictionary);
};

class BRINDLEKIT NetworkHelper {
public:
    using Completion = std::function<void(const Text& data, const WebReply& response, const std::optional<Error>&)>;
    using Answer =
        std::function<void(const std::optional<Json>&, const WebReply& response, const std::optional<Error>&)>;

    static void feedBackSubmitWithMsg(const std::string& message, const std::string& contact,
                                      const std::string& documentInfo, const std::string& device,
                                      const std::string& countryCode, Answer completion);
    static void noworkGetWithURL(const std::string& address, Completion completion);
    static void noworkGetWithURL(const std::string& address, const Json& parameters, Completion completion);  // a POST
    static Json& sortedDictionary(Json& dictionary, const std::string& secret);  // signs it
    static Json getDecryptDicWithDesStr(const Text& text, const std::string& secret);
    static std::optional<Json> jMByStr(const std::string& text, const std::string& key);
    static std::string tenCharactersTimeStamp();
    static std::string parseDictionaryToFormattedString(const Json& dictionary);
    static std::string getSignture();
    static void setsignture(const Json& value);
    static Json getDataDic();
    static void setDataDic(const Json& dictionary);
};

class BRINDLEKIT SaveData {
public:
    std::optional<Json> getDataDic() const;
    void saveDataWithStr(const std::string& text);
    int needReUpload = 0;
    std::vector<Json> needUploadArr = {};
};

// Asks a machine every 2.5 seconds whether it is there.
struct XFPingItem {
    std::uint16_t sequence = 0;
};
class BRINDLEKIT XFPingDelegate {
public:
    virtual ~XFPingDelegate() = default;
    virtual void didPingSucccessWithHostName(const std::string&, float /*milliseconds*/, const std::optional<Error>&) {}
};
class BRINDLEKIT XFPingTester {
public:
    explicit XFPingTester(std::string hostName);
    ~XFPingTester();
    void startPing();
    void stopPing();
    bool isPinging() const;

    const std::string hostName;
    std::vector<XFPingItem> pingItems;  // not yet answered
    std::weak_ptr<XFPingDelegate> delegate;

private:
    struct Inner;
    std::shared_ptr<Inner> inner;
};

}
