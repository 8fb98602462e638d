#include "framework/platform/command.h"
#include "framework/core/kit.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>

extern char** environ;

namespace Brindlekit {

static CommandResult Run(const std::vector<std::string>& words) {
    std::vector<char*> arguments;
    for (const std::string& each : words) arguments.push_back(const_cast<char*>(each.c_str()));
    arguments.push_back(nullptr);
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return {};

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDERR_FILENO);
    pid_t process = 0;
    const int error = posix_spawnp(&process, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);

    CommandResult result;
    char buffer[4096];
    for (ssize_t size = 0; error == 0 && (size = read(ends[0], buffer, sizeof buffer)) != 0;)
        if (size > 0) result.output.append(buffer, static_cast<std::size_t>(size));
        else if (errno != EINTR) break;
    close(ends[0]);
    int status = 0;
    if (error == 0 && waitpid(process, &status, 0) == process && WIFEXITED(status)) result.code = WEXITSTATUS(status);
    return result;
}

Runner TheRunner() {
    const auto& standIn = TheKit().options.command;
    return standIn ? standIn : Run;
}

}
