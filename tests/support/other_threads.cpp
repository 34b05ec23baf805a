#include "support/other_threads.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <thread>
#include <vector>

namespace racer::test {
namespace {

std::vector<std::string> ListThreads() {
  std::vector<std::string> threads;
  std::error_code error;
  for (std::filesystem::directory_iterator at("/proc/self/task", error), end; !error && at != end;
       at.increment(error)) {
    threads.push_back(at->path().filename());
  }
  return threads;
}

std::string ReadThread(const std::string& thread, const char* file) {
  char text[256];
  const int opened = open(("/proc/self/task/" + thread + "/" + file).c_str(), O_RDONLY | O_CLOEXEC);
  const ssize_t size = read(opened, text, sizeof text);  // fails if the thread has just ended
  close(opened);
  return {text, static_cast<std::size_t>(std::max<ssize_t>(size, 0))};
}

// Whether the thread is running, or waiting for a processor or the disk.
bool IsAtWork(const std::string& thread) {
  const std::string state = ReadThread(thread, "stat");
  const std::size_t name = state.rfind(") ");
  return name != state.npos && (state[name + 2] == 'R' || state[name + 2] == 'D');
}

bool IsAnyOtherAtWork() {
  const std::string own = std::to_string(gettid());
  return std::ranges::any_of(
      ListThreads(), [&](const std::string& thread) { return thread != own && IsAtWork(thread); });
}

}  // namespace

void WaitForOtherThreads(std::chrono::microseconds least) {
  constexpr auto Longest = std::chrono::seconds(1);  // in case a thread never becomes idle
  const auto end = std::chrono::steady_clock::now() + Longest;
  std::this_thread::sleep_for(least);
  while (IsAnyOtherAtWork() && std::chrono::steady_clock::now() < end) {
    std::this_thread::sleep_for(std::chrono::microseconds(100));
  }
}

// Returns twice the longest wait of a thread, because an answer involves two threads, and each was
// delayed by at most that long.
std::chrono::duration<double> SchedulingDelay::Get() const {
  std::chrono::nanoseconds longest{0};
  for (const auto& [thread, wait] : ReadWaits()) {
    const auto earlier = before.find(thread);
    longest = std::max(longest, earlier == before.end() ? wait : wait - earlier->second);
  }
  return 2 * longest;
}

SchedulingDelay::Waits SchedulingDelay::ReadWaits() {
  Waits waits;
  for (const std::string& thread : ListThreads()) {
    const std::string statistics = ReadThread(thread, "schedstat");  // run time, wait time, slices
    const std::size_t worked = statistics.find(' ');
    if (worked == statistics.npos) continue;
    waits[thread] = std::chrono::nanoseconds(std::stoll(statistics.substr(worked)));
  }
  return waits;
}

}  // namespace racer::test
