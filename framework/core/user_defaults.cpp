#include "framework/core/user_defaults.h"
#include "framework/core/beside.h"
#include "framework/core/files.h"
#include "framework/core/kit.h"

#include <filesystem>

namespace Brindlekit {

UserDefaults::UserDefaults(std::string path, Beside& beside) : file(std::move(path)), beside(beside) {
    const auto text = ReadWhole(file);
    if (!text) return;
    const auto parsed = ParseJson(*text);
    if (parsed && parsed->is_object()) {
        values = *parsed;
        return;
    }
    std::error_code failed;  // then the next one takes its place
    std::filesystem::rename(file, file + ".damaged", failed);
}

const Json& UserDefaults::Get(const std::string& key) const {
    static const Json none;
    const auto found = values.find(key);
    return found == values.end() ? none : *found;
}

Text UserDefaults::GetText(const std::string& key) const {
    const Json& value = Get(key);
    return value.is_string() ? Text(value.get<std::string>()) : Text();
}

void UserDefaults::Set(const std::string& key, const Json& value) {
    if (Get(key) == value) return;
    if (value.is_null()) values.erase(key);
    else values[key] = value;
    changed = true;
}

std::string UserDefaults::GetId(const std::string& key) {
    if (!GetText(key)) Set(key, MakeId());
    return *GetText(key);
}

void UserDefaults::Write() {
    if (!std::exchange(changed, false)) return;
    beside.Do([this, file = file, text = WriteJson(values, 1)]() -> std::function<void()> {
        try {
            // But not the folders above it: they may be on a disk that was pulled out.
            std::filesystem::create_directory(std::filesystem::path(file).parent_path());
            WriteWhole(file, text);
        } catch (const std::exception& error) {
            return [this, reason = std::string(error.what())] {
                changed = true;  // the disk may have room again soon
                LogOnce("Brindlekit: " + reason);
            };
        }
        return {};
    });
}

}
