// While it lives, no file of this process can grow over 1 MiB, as on a disk that is full there.
#pragma once

#include <sys/resource.h>

#include <csignal>
#include <string>

namespace engine {

class FullDisk {
public:
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &_before);
        rlimit limit = _before;
        limit.rlim_cur = 1 << 20;
        setrlimit(RLIMIT_FSIZE, &limit);
        _handler = std::signal(SIGXFSZ, SIG_IGN);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &_before);
        std::signal(SIGXFSZ, _handler);
    }

    static std::string too_much() { return std::string((1 << 20) + 100, 'x'); }

private:
    rlimit _before;
    void (*_handler)(int);
};

}  // namespace engine
