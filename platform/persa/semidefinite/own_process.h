// Long work in a process of its own, for libraries that cannot be stopped in time.
#pragma once

#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <new>
#include <poll.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace persa {

// Points that a process hands to the one that started it, by turns in one of two places: so the last whole
// one is there whenever the process is ended.
class HANDEDPOINTS {
public:
  explicit HANDEDPOINTS(size_t length) : length(length) {
    void* memory = mmap(nullptr, bytes(), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::bad_alloc();
    handed = new (memory) std::atomic<int>(0);
  }
  ~HANDEDPOINTS() { munmap(handed, bytes()); }
  HANDEDPOINTS(const HANDEDPOINTS&) = delete;

  int count() const { return *handed; }
  const double* last() const { return place(*handed); }
  double* next() { return place(*handed + 1); }
  void hand() { ++*handed; }

private:
  size_t bytes() const { return (1 + 2 * length) * sizeof(double); }
  double* place(int number) const { return reinterpret_cast<double*>(handed) + 1 + number % 2 * length; }

  size_t length;
  std::atomic<int>* handed;
};

enum class OWNPROCESS { ENDED, STOPPED, DIED, NEVERBEGAN };

// Runs `work` in a copy of this process for as long as `goesOn` says, and gives what it returns.
template <class WORK, class GOESON>
OWNPROCESS runInOwnProcess(WORK work, GOESON goesOn, int& answer) {
  int ends[2];
  if (pipe2(ends, O_CLOEXEC)) return OWNPROCESS::NEVERBEGAN;
  std::fflush(stdout); // else both may write what waits there
  const pid_t child = fork();
  if (child == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    std::atexit([] { _exit(1); }); // what else happens at the end is the first process's
    const int found = work();
    _exit(write(ends[1], &found, sizeof found) != sizeof found);
  }
  close(ends[1]);
  OWNPROCESS how = OWNPROCESS::NEVERBEGAN;
  if (child > 0) {
    pollfd end{ends[0], POLLIN, 0};
    bool hasEnded;
    while (!(hasEnded = poll(&end, 1, 50) > 0) && goesOn()) {
    }
    if (!hasEnded) kill(child, SIGKILL);
    how = !hasEnded                                                ? OWNPROCESS::STOPPED
          : read(ends[0], &answer, sizeof answer) == sizeof answer ? OWNPROCESS::ENDED
                                                                   : OWNPROCESS::DIED;
    while (waitpid(child, nullptr, 0) < 0 && errno == EINTR) {
    }
  }
  close(ends[0]);
  return how;
}

} // namespace persa
