#include "framework/core/kit.h"
#include "framework/toolkit.h"

#include <fmt/format.h>
#include <unicode/numfmt.h>
#include <unicode/regex.h>
#include <unicode/translit.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/utf8.h>

#include <charconv>
#include <random>

namespace Brindlekit {

static icu::UnicodeString Read(const std::string& text) { return icu::UnicodeString::fromUTF8(text); }

static std::string Write(const icu::UnicodeString& text) {
    std::string result;
    return text.toUTF8String(result);
}

bool IsUtf8(const std::string& text) {
    const auto length = static_cast<std::int32_t>(text.size());
    for (std::int32_t i = 0; i < length;) {
        UChar32 sign = 0;
        U8_NEXT(text.data(), i, length, sign);
        if (sign < 0) return false;
    }
    return true;
}

static const std::string nothing = "暂无";

bool isEffective(const Text& text) { return text && !text->empty(); }
std::string notEmptyValue(const Text& text) { return !text || *text == "nil" || *text == "null" ? nothing : *text; }
std::string stringChangeToNotEmptyString(const Text& text) { return isEffective(text) ? *text : nothing; }
bool isBlankString(const Text& text) { return !text || text->find_first_not_of(" \t") == text->npos; }

std::string cutByteWithNSStingByeBytesCount(const std::string& text, int budget) {
    const icu::UnicodeString all = Read(text);
    std::int32_t end = 0;
    for (int used = 0; end < all.length();) {
        const UChar32 sign = all.char32At(end);  // never half an emoji
        used += sign < 0x800 ? 1 : 2;
        const std::int32_t next = all.moveIndex32(end, 1);
        if (used > budget) return Write(all.tempSubString(0, end > 0 ? end : next));
        end = next;
    }
    return text;
}

bool isPureNumandCharacters(const std::string& text) {
    const icu::UnicodeString all = Read(text);
    for (std::int32_t i = 0; i < all.length(); i = all.moveIndex32(i, 1))
        if (!u_isdigit(all.char32At(i))) return false;
    return true;
}

bool isPureFloat(const std::string& text) {
    const std::size_t start = text.find_first_not_of(" \t\r\n");
    if (start == text.npos || text.find_first_not_of("+-.0123456789eE", start) != text.npos) return false;
    const char *end = text.data() + text.size(), *first = text.data() + start + (text[start] == '+');
    float number = 0;
    const auto [rest, error] = std::from_chars(first, end, number);
    return error != std::errc::invalid_argument && rest == end;
}

std::string changeMobileNumber(const std::string& text) {
    icu::UnicodeString all = Read(text);
    return all.length() < 7 ? text : Write(all.replace(3, 4, "****"));
}

static bool Matches(const char* expression, const std::string& text) {
    UErrorCode error = U_ZERO_ERROR;
    const icu::UnicodeString all = Read(text);
    icu::RegexMatcher matcher(Read(expression), all, 0, error);
    return matcher.matches(error) && U_SUCCESS(error);
}

bool isValidVinCode(const std::string& text) { return Matches(R"(^(?![^a-zA-Z]+$)(?!\D+$).{0,17}$)", text); }
bool validateIdentityCard(const std::string& text) {
    return Matches(R"((^(\d{6})(18|19|20)?(\d{2})([01]\d)([0123]\d)(\d{3})(\d|[xX])?$))", text);
}

std::string changeTimeWithInterval(const std::string& seconds) {
    if (seconds.empty() || seconds == "0") return " ";
    return dw_stringWithDate(Date(std::chrono::seconds(std::strtoll(seconds.c_str(), nullptr, 10))), dw_ymdHmsFormat);
}

std::string firstCharactor(const std::string& text) {
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<icu::Transliterator> toLatin(icu::Transliterator::createInstance(
        "Han-Latin; Any-Latin; NFD; [:Nonspacing Mark:] Remove; NFC", UTRANS_FORWARD, error));
    icu::UnicodeString latin = Read(text);
    if (toLatin) toLatin->transliterate(latin);
    if (text.starts_with("曾")) latin = "zeng";  // as a family name
    return Write(latin.tempSubString(0, latin.moveIndex32(0, 1)).toUpper());
}

// "12.50" is 12.5, "-0.0" is 0.
static std::string WithoutZeros(std::string number) {
    if (number.find('.') != number.npos) number.resize(number.find_last_not_of('0') + 1);
    if (number.ends_with('.')) number.pop_back();
    return number == "-0" ? "0" : number;
}

std::string dw_NotRounding(float value, int places) {
    char buffer[64];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed).ptr;
    std::string number(buffer, end);
    if (const std::size_t point = number.find('.'); point != number.npos)
        number.resize(std::min(number.size(), point + 1 + static_cast<std::size_t>(std::max(places, 0))));
    return WithoutZeros(number);
}

std::string dw_DecimalNumberWithDouble(double value) { return WithoutZeros(fmt::format("{:f}", value)); }

std::string dw_FormatAmountByMoneyNum(double amount, NumberStyle style) {
    static constexpr UNumberFormatStyle styles[] = {
        UNUM_DECIMAL,  UNUM_DECIMAL, UNUM_CURRENCY,     UNUM_PERCENT,         UNUM_SCIENTIFIC,
        UNUM_SPELLOUT, UNUM_ORDINAL, UNUM_CURRENCY_ISO, UNUM_CURRENCY_PLURAL, UNUM_CURRENCY_ACCOUNTING};
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<icu::NumberFormat> format(
        icu::NumberFormat::createInstance(icu::Locale::getDefault(), styles[static_cast<int>(style)], error));
    if (!format) return WithoutZeros(fmt::format("{:f}", amount));
    if (style == NumberStyle::None) format->setGroupingUsed(false), format->setMaximumFractionDigits(0);
    icu::UnicodeString text;
    return Write(format->format(amount, text));
}

std::string ret32bitStringWithByteCount(int count) {
    static std::random_device random;
    std::string text;
    for (int i = 0; i < count; ++i)
        text += static_cast<char>(random() % 36 <= 9 ? '0' + random() % 10 : 'a' + random() % 26);
    return text;
}

static void Keep(const char* key, const Json& value) { TheKit().defaults.Set(key, value); }
static Text Kept(const char* key) { return TheKit().defaults.GetText(key); }

void setInterstitialIdToUserDefaultsWithObj(const Json& value) { Keep("NowPalyInterstitialID", value); }
Text getInterstitialIdFromUserDefaults() { return Kept("NowPalyInterstitialID"); }
void setVideoIdToUserDefaultsWithObj(const Json& value) { Keep("NowPalyVideoID", value); }
Text getVideoIdFromUserDefaults() { return Kept("NowPalyVideoID"); }
void setBaseUrlToUserDefaultsWithObj(const Json& value) { Keep("BaseUrl", value); }
Text getBaseUrlFromUserDefaults() { return Kept("BaseUrl"); }

}
