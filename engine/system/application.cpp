#include "engine/system/application.h"
#include "engine/base/clock.h"
#include "engine/base/user_folders.h"
#include "engine/system/files.h"

#include <SDL.h>
#include <fmt/chrono.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <openssl/sha.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>

static std::string Environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

// The desktop's own list has a line like XDG_PICTURES_DIR="$HOME/Bilder".
static std::string FindPictureFolder(const std::string& home) {
    std::ifstream list(UserFolder("XDG_CONFIG_HOME", home + "/.config") + "/user-dirs.dirs");
    for (std::string line; std::getline(list, line);) {
        const std::size_t start = line.find('"') + 1, end = line.rfind('"');
        if (!line.starts_with("XDG_PICTURES_DIR=") || start >= end) continue;
        const std::string folder = line.substr(start, end - start);
        return folder.starts_with("$HOME") ? home + folder.substr(5) : folder;
    }
    return home + "/Pictures";
}

static Application::Settings Complete(Application::Settings settings) {
    if (settings.home.empty()) settings.home = HomeFolder();
    if (settings.dataFolder.empty())
        settings.dataFolder = UserFolder("XDG_DATA_HOME", settings.home + "/.local/share") + '/' + settings.identifier;
    if (settings.pictureFolder.empty()) settings.pictureFolder = FindPictureFolder(settings.home);
    std::error_code failed;
    std::filesystem::create_directories(settings.dataFolder, failed);
    if (failed && !IsFullOrReadOnly(failed))
        throw std::system_error(failed, settings.dataFolder);  // SaveStore tries again
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (settings.locale.empty()) settings.locale = Environment(name);
    for (const char* plain : {"C", "POSIX"})
        if (settings.locale.empty() || settings.locale.starts_with(plain)) settings.locale = "en";
    return settings;
}

Application::Application(Settings settings) : settings(Complete(std::move(settings))) {}

void Application::SetPaused(bool on) {
    if (std::exchange(paused, on) != on) onPause.Send(on);
}

void Application::SetFocused(bool on) {
    if (std::exchange(focused, on) && !on) onFocusLost.Send();
}

std::string Application::Language() {
    static constexpr std::pair<std::string_view, const char*> names[] = {
        {"zh_TW", "ChineseTraditional"},
        {"zh_HK", "ChineseTraditional"},
        {"zh", "ChineseSimplified"},
        {"en", "English"},
        {"de", "German"},
        {"fr", "French"},
        {"es", "Spanish"},
        {"it", "Italian"},
        {"pt", "Portuguese"},
        {"nl", "Dutch"},
        {"pl", "Polish"},
        {"ru", "Russian"},
        {"uk", "Ukrainian"},
        {"tr", "Turkish"},
        {"ja", "Japanese"},
        {"ko", "Korean"},
        {"vi", "Vietnamese"},
        {"th", "Thai"},
        {"id", "Indonesian"},
        {"ar", "Arabic"},
    };
    for (const auto& [start, name] : names)
        if (Service<Application>().settings.locale.starts_with(start)) return name;
    return "Unknown";
}

std::string Application::LanguageCode() {
    const std::string& locale = Service<Application>().settings.locale;
    return locale.substr(0, locale.find_first_of("_.@"));
}

std::string Application::Country() {
    const std::string& locale = Service<Application>().settings.locale;
    const std::size_t line = locale.find('_');
    std::string country = line == std::string::npos ? "" : locale.substr(line + 1, 2);
    std::ranges::transform(country, country.begin(), [](unsigned char each) { return std::toupper(each); });
    return country;
}

bool Application::IsOnline() {
    if (const auto& online = Service<Application>().online) return *online;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return true;  // nobody knows, so a request may try
    bool found = false;
    for (const ifaddrs* each = all; each; each = each->ifa_next) {
        const bool hasAddress =
            each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
        found |= hasAddress && (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK);
    }
    freeifaddrs(all);
    return found;
}

static void Open(const std::string& address) {
    if (const auto& open = Service<Application>().open) open(address);
    else if (SDL_OpenURL(address.c_str()) != 0) Log(fmt::format("{}: {}", address, SDL_GetError()));
}

void Application::OpenUrl(const std::string& address) {
    if (address.starts_with("https://") || address.starts_with("http://")) Open(address);
    else Log(fmt::format("no web address: {}", address));
}

void Application::KeepPicture(const std::string& file) {
    const std::filesystem::path folder = Service<Application>().settings.pictureFolder;
    const auto now = static_cast<std::time_t>(Service<Clock>().date);
    const std::string name = fmt::format("Lumbrook {:%Y-%m-%d %H.%M.%S}", fmt::localtime(now));
    std::filesystem::create_directories(folder);
    std::filesystem::copy_file(file, folder / (name + std::filesystem::path(file).extension().string()),
                               std::filesystem::copy_options::overwrite_existing);
    Open(folder);
}

bool Application::CopyText(const std::string& text) { return SDL_SetClipboardText(text.c_str()) == 0; }

void Application::Quit() { Service<Application>().quitting = true; }
void Application::Restart() { Service<Application>().restarting = true; }

static std::string FirstLine(const char* file) {
    std::string line;
    std::getline(std::ifstream(file), line);
    return line;
}

std::string Application::DeviceId() {
    std::string machine = FirstLine("/etc/machine-id");
    if (machine.empty()) machine = FirstLine("/proc/sys/kernel/hostname");
    const std::string secret = Service<Application>().settings.identifier + machine;
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(secret.data()), secret.size(), digest);
    return fmt::format("{:02x}", fmt::join(digest, digest + 16, ""));
}

std::string Application::DeviceName() { return FirstLine("/proc/sys/kernel/hostname"); }

std::string Application::DeviceModel() {
    const std::string model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
    return model.empty() ? "PC" : model;
}

std::string Application::SystemText() {
    std::ifstream file("/etc/os-release");
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("PRETTY_NAME=")) {
            std::erase(line, '"');
            return line.substr(line.find('=') + 1);
        }
    return "Linux";
}

int Application::MemoryMegabytes() {
    return static_cast<int>(sysconf(_SC_PHYS_PAGES) * (sysconf(_SC_PAGESIZE) / 1024) / 1024);
}

int Application::ProcessorMegahertz() {
    std::ifstream file("/proc/cpuinfo");
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("cpu MHz")) return std::atoi(line.c_str() + line.find(':') + 1);
    return 0;
}
