#pragma once

#include <sys/resource.h>

#include <csignal>

struct FullDisk {  // takes no larger file
    explicit FullDisk(rlim_t bytes) {
        getrlimit(RLIMIT_FSIZE, &limit);
        const rlimit full{bytes, limit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &limit);
        std::signal(SIGXFSZ, before);
    }
    rlimit limit;
    const sighandler_t before = std::signal(SIGXFSZ, SIG_IGN);
};
