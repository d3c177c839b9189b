#pragma once
#include <csignal>
#include <sys/resource.h>

namespace Testing {
// While this lives, no file of the process can grow beyond some bytes, as on a full disk.
class FullDisk {
  public:
    explicit FullDisk(rlim_t maxFileBytes) {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &usual);
        const rlimit small{maxFileBytes, usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }

    FullDisk(const FullDisk&) = delete;

    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &usual); }

  private:
    rlimit usual;
};
} // namespace Testing
