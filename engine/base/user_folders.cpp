#include "engine/base/user_folders.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>

std::string UserFolder(const char* variable, const std::string& otherwise) {
    const char* folder = std::getenv(variable);
    return folder && *folder == '/' ? folder : otherwise;
}

std::string HomeFolder() {
    const passwd* user = getpwuid(getuid());
    return UserFolder("HOME", user && user->pw_dir ? user->pw_dir : "");
}
