#include "framework/core/kit.h"
#include "framework/platform/product_names.h"
#include "framework/platform/reachability.h"
#include "framework/tools_manager.h"

#include <sys/utsname.h>
#include <time.h>
#include <unicode/timezone.h>

#include <algorithm>
#include <cmath>
#include <fstream>

namespace Brindlekit {

static utsname Machine() {
    utsname machine{};
    uname(&machine);
    return machine;
}

static std::string FirstLine(const std::string& file) {
    std::string line;
    std::getline(std::ifstream(file), line);
    return line;
}

std::shared_ptr<ViewController> Unitls::getRootViewController() { return TheKit().options.viewController; }

bool Unitls::isEmpty(const Json& value) { return value.is_string() ? value.get<std::string>().empty() : value.empty(); }

Error Unitls::createErrorWith(const std::string& description, const std::string& reason,
                              const std::string& suggestion) {
    return {.domain = "Unitls",
            .description = description,
            .info = {{"NSLocalizedDescription", description},
                     {"NSLocalizedFailureReason", reason},
                     {"NSLocalizedRecoverySuggestion", suggestion}}};
}

std::string Unitls::iPhoneType() {
    const std::string machine = getDeviceVersion();
    const auto found = std::ranges::find(productNames, machine, &std::pair<std::string_view, std::string_view>::first);
    return found == productNames.end() ? machine : machine + ' ' + std::string(found->second);
}

// The player's ids, the machine's name and its address stay out of the log.
Text Unitls::getDeviceIDFA() {
    const auto& mayTrack = TheKit().options.mayTrack;
    return mayTrack && mayTrack() ? Text(TheKit().defaults.GetId("AdvertisingID")) : Text();
}
Text Unitls::getDeviceIDFV() { return TheKit().defaults.GetId("VendorID"); }
Text Unitls::getDeviceUdid() { return getDeviceIDFV(); }
std::string Unitls::getUserPhoneName() { return Machine().nodename; }
std::string Unitls::getDeviceVersion() { return Machine().machine; }
std::string Unitls::getCarrierName() { return ""; }

static std::string SystemVersion() {
    std::ifstream file("/etc/os-release");
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("VERSION_ID=")) {
            std::erase(line, '"');
            return line.substr(line.find('=') + 1);
        }
    return Machine().release;
}

std::string Unitls::getDeviceSystomVersion() {
    const std::string version = SystemVersion();
    LogDebug("手机系统版本: " + version);
    return version;
}

static Json AboutTheMachine() {
    const Options& program = TheKit().options;
    return {{"IDFA", Unitls::getDeviceIDFA().value_or("")},
            {"UUID", Unitls::getDeviceIDFV().value_or("")},
            {"UserSetDeviceName", Unitls::getUserPhoneName()},
            {"SysDeviceName", Machine().sysname},
            {"SystemVersion", Unitls::getDeviceSystomVersion()},
            {"DeviceVersion", Unitls::getDeviceVersion()},
            {"ScreenWidth", program.width},
            {"ScreenHeight", program.height},
            {"ScaleScreenWidth", program.width * program.scale},
            {"ScaleScreenHeight", program.height * program.scale},
            {"CarrierName", Unitls::getCarrierName()},
            {"LocalizedModel", ""}};
}

Json Unitls::getDeviceInfo() {
    const Options& program = TheKit().options;
    Json info = AboutTheMachine();
    info.update({{"AppCurVersion", program.version},
                 {"AppCurVersionNum", program.build},
                 {"AppName", program.name},
                 {"AppBundleId", program.identifier},
                 {"UseingLanguage", program.language}});
    return info;
}

static std::string Logged(const std::string& networkState) {
    LogDebug("NewWorkState --- " + networkState);
    return networkState;
}

std::string Unitls::getCurrentNetworkState() {
    switch (Shared<Reachability>().Status()) {
        case NetworkStatus::WiFi: return Logged("WIFI");
        case NetworkStatus::Cellular: return Logged(getNet_WWAN_Type());
        default: return Logged("Unknown");
    }
}

std::string Unitls::getNet_WWAN_Type() {
    static constexpr std::pair<std::string_view, const char*> types[] = {
        {"CTRadioAccessTechnologyGPRS", "GPRS"},       {"CTRadioAccessTechnologyCDMA1x", "2G"},
        {"CTRadioAccessTechnologyWCDMA", "3G"},        {"CTRadioAccessTechnologyCDMAEVDORev0", "3G"},
        {"CTRadioAccessTechnologyCDMAEVDORevA", "3G"}, {"CTRadioAccessTechnologyCDMAEVDORevB", "3G"},
        {"CTRadioAccessTechnologyLTE", "4G"},          {"CTRadioAccessTechnologyNR", "5G"},
        {"CTRadioAccessTechnologyNRNSA", "5G"}};
    const std::string technology = Shared<Reachability>().RadioTechnology();
    for (const auto& [name, type] : types)
        if (name == technology) return type;
    return "";
}

std::string Unitls::getLocalTimeZoneWithNeedGTM(bool) {
    const std::time_t time = std::time(nullptr);
    tm local{};
    localtime_r(&time, &local);
    return local.tm_zone;
}

std::string Unitls::getLocalTimeZoneName() {
    const std::unique_ptr<icu::TimeZone> zone(icu::TimeZone::createDefault());
    icu::UnicodeString id;
    std::string name;
    return zone->getID(id).toUTF8String(name);
}

std::string Unitls::getDevMacAddress() {
    const std::string way = Shared<Reachability>().Interface();
    std::string address = way.empty() ? "" : FirstLine("/sys/class/net/" + way + "/address");
    std::ranges::transform(address, address.begin(), [](char each) { return static_cast<char>(std::toupper(each)); });
    return address;
}

ToolsManager& ToolsManager::sharedM() { return Shared<ToolsManager>(); }

bool ToolsManager::isAbnormityScreen() const { return false; }  // no desktop has such a screen

Json ToolsManager::getDeviceInfo() const {
    Json info = AboutTheMachine();
    info["DeviceVersion"] = deviceVersion();
    info["LocalizedModel"] = "PC";
    return info;
}

std::string ToolsManager::getCurrentNetworkState() const {
    switch (Shared<Reachability>().Status()) {
        case NetworkStatus::WiFi: return Logged("WIFI");
        case NetworkStatus::Cellular: return Logged("MOBILE_NETWORK");
        default: return Logged("NO_NETWORK");
    }
}

std::string ToolsManager::deviceVersion() const {
    static constexpr std::pair<std::string_view, const char*> names[] = {
        {"iPhone1,1", "iPhone 1G"},     {"iPhone1,2", "iPhone 3G"},        {"iPhone2,1", "iPhone 3GS"},
        {"iPhone3,1", "iPhone 4"},      {"iPhone3,2", "Verizon iPhone 4"}, {"iPhone4,1", "iPhone 4S"},
        {"iPhone5,1", "iPhone 5"},      {"iPhone5,2", "iPhone 5"},         {"iPhone5,3", "iPhone 5C"},
        {"iPhone5,4", "iPhone 5C"},     {"iPhone6,1", "iPhone 5S"},        {"iPhone6,2", "iPhone 5S"},
        {"iPhone7,1", "iPhone 6 Plus"}, {"iPhone7,2", "iPhone 6"},         {"iPhone8,1", "iPhone 6s"},
        {"iPhone8,2", "iPhone 6s Plus"}};
    const std::string machine = getDeviceVersion();
    for (const auto& [identifier, name] : names)
        if (identifier == machine) return name;
    return machine;
}

bool IsNotched() {
    const Options& program = TheKit().options;
    const std::pair pixels(std::lround(program.width * program.scale), std::lround(program.height * program.scale));
    for (const std::pair<long, long>& notched : {std::pair(1125L, 2436L), {828L, 1792L}, {1242L, 2688L}})
        if (pixels == notched) return true;
    return false;
}

}
