#include "engine/data/files.h"

#include <fcntl.h>
#include <fmt/core.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "engine/base/log.h"

namespace racer::engine {
namespace {

class Descriptor {
 public:
  explicit Descriptor(int number) : number(number) {}
  ~Descriptor() { Close(); }
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;
  bool Close() { return number < 0 || ::close(std::exchange(number, -1)) == 0; }

  int number;
};

bool WriteAll(int file, std::string_view content) {
  while (!content.empty()) {
    const ssize_t written = ::write(file, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    content.remove_prefix(static_cast<std::size_t>(written));
  }
  return true;
}

bool Write(const std::filesystem::path& path, std::string_view content, mode_t mode) {
  std::error_code ignored;
  std::filesystem::create_directories(path.parent_path(), ignored);
  std::string beside = path.string() + ".XXXXXX";
  Descriptor file(::mkstemp(beside.data()));
  const bool isWritten = file.number >= 0 && ::fchmod(file.number, mode) == 0 &&
                         WriteAll(file.number, content) && ::fsync(file.number) == 0 &&
                         file.Close() && ::rename(beside.c_str(), path.c_str()) == 0;
  if (isWritten) return true;
  LogError(fmt::format("{} cannot be written: {}", path.string(), std::strerror(errno)));
  ::unlink(beside.c_str());
  return false;
}

}  // namespace

std::optional<std::string> ReadFile(const std::filesystem::path& path, std::size_t limit) {
  Descriptor file(::open(path.c_str(), O_RDONLY | O_CLOEXEC));
  struct stat state;
  if (file.number < 0 || ::fstat(file.number, &state) != 0 || !S_ISREG(state.st_mode) ||
      static_cast<std::size_t>(state.st_size) > limit) {
    return std::nullopt;
  }
  std::string content(static_cast<std::size_t>(state.st_size), '\0');
  std::size_t size = 0;
  while (size < content.size()) {
    const ssize_t got = ::read(file.number, content.data() + size, content.size() - size);
    if (got < 0 && errno == EINTR) continue;
    if (got < 0) return std::nullopt;
    if (got == 0) break;
    size += static_cast<std::size_t>(got);
  }
  content.resize(size);
  return content;
}

bool WriteFile(const std::filesystem::path& path, std::string_view content) {
  return Write(path, content, 0644);
}

bool WritePrivateFile(const std::filesystem::path& path, std::string_view content) {
  return Write(path, content, 0600);
}

}  // namespace racer::engine
