#include "engine/base/crash_report.h"

#include <execinfo.h>
#include <fcntl.h>
#include <fmt/format.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <csignal>
#include <cstring>
#include <map>
#include <tuple>

#include "engine/host/device.h"

namespace racer::engine {
namespace {

// A signal handler must not allocate memory or wait for a lock, so everything that it writes is
// kept ready in buffers of fixed size.
template <std::size_t Size>
struct ReadyText {
  void Set(std::string_view value) {
    size = std::min(value.size(), Size - 1);
    std::copy_n(value.data(), size, text);
    text[size] = '\0';
  }
  void Write(int file) const { std::ignore = write(file, text, size); }

  char text[Size] = {};
  std::size_t size = 0;
};

ReadyText<4096> reportPath;
ReadyText<1024> userText;
std::array<ReadyText<512>, CrashReport::LogLines> lines;
std::size_t oldestLine = 0;

// The addresses are relative to the program file, as addr2line expects them.
void WriteStack(int file) {
  std::array<void*, 64> calls;
  backtrace_symbols_fd(calls.data(), backtrace(calls.data(), calls.size()), file);
}

void OnCrash(int signal) {
  const int file = open(reportPath.text, O_WRONLY | O_CREAT | O_TRUNC, S_IRUSR | S_IWUSR);
  const char* const name = sigabbrev_np(signal);
  std::ignore = write(file, "SIG", 3);
  std::ignore = write(file, name, std::strlen(name));
  std::ignore = write(file, "\n", 1);
  WriteStack(file);
  userText.Write(file);
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const auto& line = lines[(oldestLine + i) % lines.size()];
    if (line.size == 0) continue;
    line.Write(file);
    std::ignore = write(file, "\n", 1);
  }
  close(file);
  raise(signal);  // ends the program, because SA_RESETHAND has removed this handler
}

}  // namespace

std::filesystem::path CrashReport::GetFile() { return Device::GetDataFolder() / "crash.txt"; }

void CrashReport::Start(const std::filesystem::path& file) {
  reportPath.Set(file.string());
  std::array<void*, 1> first;
  // Loads the library of backtrace now, because the handler must not load it.
  backtrace(first.data(), first.size());
  // Gives the handler its own stack, because the program's stack is full after a stack overflow.
  static std::array<char, 64 * 1024> ownStack;
  const stack_t stack{ownStack.data(), 0, ownStack.size()};
  sigaltstack(&stack, nullptr);
  struct sigaction action = {};
  action.sa_handler = &OnCrash;
  action.sa_flags = static_cast<int>(SA_RESETHAND | SA_NODEFER | SA_ONSTACK);
  for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) {
    struct sigaction present = {};
    sigaction(signal, nullptr, &present);
    // Keep the handlers of sanitizers, which report more.
    if (present.sa_handler == SIG_DFL) sigaction(signal, &action, nullptr);
  }
}

void CrashReport::SetUserData(const std::string& key, std::string value) {
  static std::map<std::string, std::string> userData;
  userData[key] = std::move(value);
  std::string text;
  for (const auto& [name, content] : userData) text += fmt::format("{}: {}\n", name, content);
  userText.Set(text);
}

void CrashReport::AddLine(std::string_view line) {
  lines[oldestLine].Set(line);
  oldestLine = (oldestLine + 1) % lines.size();
}

}  // namespace racer::engine
