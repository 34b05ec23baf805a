/*
 * Reads and writes whole files through POSIX calls. The write functions share Write, which fills a
 * temporary file beside the target and renames it into place; Save adds the log entry and the
 * failure flag, while cache files skip both. The remaining functions measure free space and delete
 * old or unfinished files. Failed saves are recorded in a flag, and TakeSaveFailure reports them
 * once.
 */
#include "engine/data/files.h"

#include <fcntl.h>
#include <fmt/core.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>

#include "engine/base/log.h"

namespace racer::engine {
namespace {

constexpr const char* Unfinished = ".unfinished";

// isUnsaved records that a save has failed, isFailureTaken that TakeSaveFailure has already
// reported it. Neither is reset here.
std::atomic<bool> isUnsaved = false, isFailureTaken = false;

// Owns a file descriptor. A negative number stands for a failed open or a closed file; Close sets
// it, so that the destructor does not close the same descriptor again.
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

// Renames a file. If a folder already has the new name, renames that folder first, because it would
// block all later writes.
bool Rename(const std::string& from, const std::filesystem::path& to) {
  if (::rename(from.c_str(), to.c_str()) == 0) return true;
  if (errno != EISDIR) return false;
  const std::string aside = to.string() + ".folder";
  return ::rename(to.c_str(), aside.c_str()) == 0 && ::rename(from.c_str(), to.c_str()) == 0;
}

// On failure, the reason is in errno.
bool Write(const std::filesystem::path& path, std::string_view content, mode_t mode) {
  std::error_code error;
  std::filesystem::create_directories(path.parent_path(), error);
  if (error) {
    errno = error.value();
    return false;
  }
  // mkstemps replaces the X's in this string, giving a name such as save.json.aB3xYz.unfinished.
  // It lies in the target's folder, because rename cannot move a file to another file system.
  std::string beside = path.string() + ".XXXXXX" + Unfinished;
  Descriptor file(::mkstemps(beside.data(), std::strlen(Unfinished)));
  // The order matters: the content must be on the disk before the rename makes it visible under
  // the final name, and a failed step stops the ones after it.
  const bool isWritten = file.number >= 0 && ::fchmod(file.number, mode) == 0 &&
                         WriteAll(file.number, content) && ::fsync(file.number) == 0 &&
                         file.Close() && Rename(beside, path);
  if (isWritten) return true;
  // unlink can change errno, which Save logs.
  const int reason = errno;
  ::unlink(beside.c_str());
  errno = reason;
  return false;
}

bool Save(const std::filesystem::path& path, std::string_view content, mode_t mode) {
  if (Write(path, content, mode)) return true;
  LogError(fmt::format("{} cannot be written: {}", path.string(), std::strerror(errno)));
  ReportSaveFailure();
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
  // The file may shrink after fstat, so the loop stops at its end and the text is cut to what was
  // read.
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
  return Save(path, content, 0644);
}

bool WritePrivateFile(const std::filesystem::path& path, std::string_view content) {
  return Save(path, content, 0600);
}

void WriteCacheFile(const std::filesystem::path& path, std::string_view content) {
  if (HasSpareRoom(path)) Write(path, content, 0644);
}

bool HasSpareRoom(const std::filesystem::path& path) { return HasRoom(path, 200 << 20); }

bool HasRoom(const std::filesystem::path& path, std::uintmax_t size) {
  std::filesystem::path folder = path.parent_path();
  std::error_code error;
  // Climbs to the nearest folder that exists, because the target's folder may not have been
  // created yet.
  while (!std::filesystem::exists(folder, error) && folder.has_relative_path()) {
    folder = folder.parent_path();
  }
  const std::filesystem::space_info space = std::filesystem::space(folder, error);
  return !error && space.available >= size;
}

void RemoveOldestFiles(const std::filesystem::path& folder, std::uintmax_t limit) {
  struct File {
    std::filesystem::file_time_type time;
    std::uintmax_t size;
    std::filesystem::path path;
  };
  std::vector<File> files;
  std::uintmax_t total = 0;
  std::error_code error;
  for (std::filesystem::directory_iterator file(folder, error), end; !error && file != end;
       file.increment(error)) {
    std::error_code gone;  // another thread may have removed it
    const std::uintmax_t size = file->file_size(gone);
    if (gone) continue;
    files.push_back({file->last_write_time(gone), size, file->path()});
    total += size;
  }
  if (total <= limit) return;
  std::ranges::sort(files, {}, &File::time);
  // With files of 5, 4 and 3 bytes from oldest to newest and a limit of 8, the total of 12 drops
  // to 7 after the first removal, and the rest stay.
  for (const File& file : files) {
    if (total <= limit) return;
    total -= file.size;
    std::filesystem::remove(file.path, error);
  }
}

void ReportSaveFailure() { isUnsaved = true; }

// Tests isUnsaved first, so that a call without a failure does not use up the one report. The
// exchange lets just one of several threads get true.
bool TakeSaveFailure() { return isUnsaved && !isFailureTaken.exchange(true); }

void RemoveUnfinishedFiles(const std::filesystem::path& folder) {
  // Keeps newer files, because another process may still be writing them.
  const auto limit = std::filesystem::file_time_type::clock::now() - std::chrono::minutes(1);
  std::error_code error;
  // Collects the files first, so that the removals do not change the folders while they are being
  // walked.
  std::vector<std::filesystem::path> found;
  for (std::filesystem::recursive_directory_iterator file(folder, error), end;
       !error && file != end; file.increment(error)) {
    std::error_code gone;
    if (file->path().extension() == Unfinished && file->last_write_time(gone) < limit && !gone) {
      found.push_back(file->path());
    }
  }
  for (const std::filesystem::path& path : found) std::filesystem::remove(path, error);
}

}  // namespace racer::engine
