#include "server/store.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <boost/json.hpp>
#include <condition_variable>
#include <fstream>
#include <map>
#include <mutex>
#include <set>
#include <thread>

#include "engine/base/log.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/net/url.h"

namespace racer::server {

namespace json = boost::json;
namespace fs = std::filesystem;

namespace {

constexpr const char* Extension = ".json";
// The file with the changes that are being written, as one object by key. If the server is killed
// in the meantime, the next start writes them again.
constexpr const char* Pending = "pending";
// An object is unloaded after RestingSaves saves without use, but at most MaxUnloads objects per
// save.
constexpr int RestingSaves = 60, MaxUnloads = 100;

// Escapes a name for use as a file name. Some names come from players, and must not lead out of the
// folder.
std::string Escape(std::string_view name) {
  std::string result;
  for (const unsigned char c : name) {
    if (std::isalnum(c) || c == '_' || c == '-') {
      result += static_cast<char>(c);
    } else {
      result += fmt::format("%{:02x}", c);
    }
  }
  return result;
}

constexpr std::string_view Nothing = "{}";

std::size_t GetHash(std::string_view text) { return std::hash<std::string_view>()(text); }

fs::path GetPath(const fs::path& folder, const std::string& key) {
  return folder / (key + Extension);
}

// Parses the content of a file: a checksum, then the text. Returns nothing if the checksum is
// wrong.
std::optional<json::object> Parse(std::string_view content) {
  const std::size_t end = content.find('\n');
  if (end == std::string_view::npos) return std::nullopt;
  const std::string_view text = content.substr(end + 1);
  if (engine::GetMd5(text) != content.substr(0, end)) return std::nullopt;
  json::error_code error;
  json::value value = json::parse(text, error, {}, {.allow_invalid_utf8 = true});
  if (error || !value.is_object()) return std::nullopt;
  return std::move(value.get_object());
}

int Lock(const fs::path& folder) {
  std::error_code ignored;
  fs::create_directories(folder, ignored);
  fs::permissions(folder, fs::perms::owner_all, ignored);  // it holds the players' tokens
  const int file = open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) != 0) {
    close(file);
    throw std::runtime_error(
        fmt::format("{} is in use by a running game; use another data folder", folder.string()));
  }
  return file;
}

// Flushes a file, or the names in a folder, so that it survives a power cut.
bool Secure(const fs::path& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  const bool isDone = file >= 0 && fsync(file) == 0;
  if (file >= 0) close(file);
  return isDone;
}

// Writes a file, or removes it if the object is empty.
bool Write(const fs::path& path, std::string_view text) {
  std::error_code error;
  if (text == Nothing) {
    fs::remove(path, error);
    return !error;
  }
  const fs::path beside = fs::path(path).replace_extension(".new");
  std::ofstream file(beside, std::ios::binary);
  file << engine::GetMd5(text) << '\n' << text;
  file.close();
  const bool isWhole = file && Secure(beside);
  if (isWhole) fs::rename(beside, path, error);
  if (isWhole && !error) return true;
  fs::remove(beside, error);
  return false;
}

using Changes = std::map<std::string, std::string>;  // texts by key

// Writes all changes together. If a kill or power cut interrupts it, the next start finishes it.
bool WriteAll(const fs::path& folder, const Changes& changes) {
  std::string together;
  std::set<fs::path> folders;
  std::error_code error;
  for (const auto& [key, text] : changes) {
    together += fmt::format("{}\"{}\":{}", together.empty() ? "" : ",", key, text);
    const fs::path kind = GetPath(folder, key).parent_path();
    if (folders.insert(kind).second) fs::create_directories(kind, error);
  }
  if (!Write(GetPath(folder, Pending), "{" + together + "}") || !Secure(folder)) return false;
  bool isWritten = true;
  for (const auto& [key, text] : changes) isWritten &= Write(GetPath(folder, key), text);
  for (const fs::path& kind : folders) isWritten &= Secure(kind);
  return isWritten && Write(GetPath(folder, Pending), Nothing);
}

}  // namespace

// Writes on a separate thread, and retries what could not be written.
class Store::Writer {
 public:
  explicit Writer(const fs::path& usedFolder) : folder(usedFolder) {
    thread = std::thread([this] { Run(); });
  }
  ~Writer() {
    {
      const std::lock_guard guard(mutex);
      isEnding = true;
    }
    wakeUp.notify_one();
    thread.join();
  }

  void Add(Changes changes) {
    {
      const std::lock_guard guard(mutex);
      changes.merge(waiting);
      waiting = std::move(changes);
    }
    wakeUp.notify_one();
  }
  // Whether everything that was added has been written.
  bool IsDone() const {
    const std::lock_guard guard(mutex);
    return waiting.empty() && !isWriting;
  }

 private:
  void Run() {
    std::unique_lock guard(mutex);
    while (true) {
      wakeUp.wait(guard, [this] { return isEnding || !waiting.empty(); });
      if (waiting.empty()) return;
      Changes changes = std::exchange(waiting, {});
      isWriting = true;
      const bool isLast = isEnding;
      guard.unlock();
      const bool isWritten = WriteAll(folder, changes);
      Report(!isWritten);
      guard.lock();
      isWriting = false;
      if (isWritten) continue;
      waiting.merge(changes);  // does not replace newer changes
      if (isLast) {
        return engine::LogError(
            fmt::format("{} changes in {} may be lost", waiting.size(), folder.string()));
      }
      wakeUp.wait_for(guard, std::chrono::seconds(1), [this] { return isEnding; });
    }
  }
  void Report(bool fails) {
    if (std::exchange(isFailing, fails) == fails) return;
    if (fails) {
      engine::LogError(fmt::format("{} cannot be written; changes wait", folder.string()));
      engine::ReportSaveFailure();
    } else {
      engine::LogInfo(fmt::format("{} can be written again", folder.string()));
    }
  }

  const fs::path& folder;
  mutable std::mutex mutex;
  std::condition_variable wakeUp;
  Changes waiting;
  bool isWriting = false, isEnding = false;
  bool isFailing = false;  // used only by the writer's thread
  std::thread thread;
};

Store::Store(fs::path usedFolder) : folder(std::move(usedFolder)), lock(Lock(folder)) {
  writer = std::make_unique<Writer>(folder);
  // Saves the changes again that were being written when the server was killed. If the pending file
  // is damaged, the server was killed while writing that file, and the other files are still
  // unchanged.
  const std::string pending = engine::ReadFile(GetPath(folder, Pending)).value_or("");
  for (auto& [key, object] : Parse(pending).value_or(json::object())) {
    entries[key] = {.object = std::move(object.as_object()), .isTouched = true};
  }
  Save();
}

Store::~Store() {
  Save();
  writer.reset();
  if (lock >= 0) close(lock);
}

json::object& Store::Get(std::string_view kind, std::string_view name) {
  return Get(kind, name, nullptr);
}

json::object& Store::Get(std::string_view kind, std::string_view name, const Beginning& begin) {
  auto& found = Find(kind, name);
  Collect(found);
  Entry& entry = found.second;
  if (entry.object.empty() && begin) {
    entry.object = begin();
    entry.saved = GetHash(json::serialize(entry.object));
  }
  entry.isTouched = true;
  return entry.object;
}

const json::object& Store::Read(std::string_view kind, std::string_view name) {
  return Find(kind, name).second.object;
}

Store::Entries::value_type& Store::Find(std::string_view kind, std::string_view name) {
  const auto [found, isNew] = entries.try_emplace(fmt::format("{}/{}", kind, Escape(name)));
  if (isNew) Load(found->first, found->second);
  found->second.rest = 0;
  return *found;
}

std::vector<std::string> Store::GetNames(std::string_view kind) const {
  std::map<std::string, bool> names;
  std::error_code error;
  for (const fs::directory_entry& file : fs::directory_iterator(folder / kind, error)) {
    if (file.path().extension() == Extension) names[file.path().stem().string()] = true;
  }
  const std::string beginning = fmt::format("{}/", kind);
  for (const auto& [key, entry] : entries) {
    if (key.starts_with(beginning)) names[key.substr(beginning.size())] = !entry.object.empty();
  }
  std::vector<std::string> result;
  for (const auto& [name, exists] : names) {
    if (exists) result.push_back(engine::UnescapeUrl(name));
  }
  return result;
}

void Store::Load(const std::string& key, Entry& entry) const {
  entry.saved = GetHash(Nothing);
  const fs::path path = GetPath(folder, key);
  const std::optional<std::string> content = engine::ReadFile(path);
  if (!content) return;
  if (std::optional<json::object> object = Parse(*content)) {
    entry.object = std::move(*object);
    entry.saved = GetHash(std::string_view(*content).substr(content->find('\n') + 1));
    return;
  }
  engine::LogError(fmt::format("{} is damaged and was renamed", path.string()));
  std::error_code ignored;
  fs::rename(path, fs::path(path).replace_extension(".damaged"), ignored);
}

void Store::Save() {
  while (!due.empty()) CollectNext();
  ChooseDue();
  while (!due.empty()) CollectNext();
}

void Store::BeginSaving() {
  if (due.empty()) ChooseDue();
}

void Store::ContinueSaving(std::chrono::nanoseconds time) {
  const auto end = std::chrono::steady_clock::now() + time;
  while (!due.empty() && std::chrono::steady_clock::now() < end) CollectNext();
}

void Store::ChooseDue() {
  int mayForget = writer->IsDone() ? MaxUnloads : 0;
  for (auto entry = entries.begin(); entry != entries.end();) {
    Entry& kept = entry->second;
    if (std::exchange(kept.isTouched, false)) {
      kept.isDue = true;
      due.push_back(&*entry);
    } else if (mayForget > 0 && (kept.object.empty() || ++kept.rest >= RestingSaves)) {
      if (!kept.object.empty()) --mayForget;  // empty objects take no time to free
      entry = entries.erase(entry);
      continue;
    }
    ++entry;
  }
}

void Store::CollectNext() {
  Collect(*due.back());
  due.pop_back();
  if (due.empty() && !changes.empty()) writer->Add(std::exchange(changes, {}));
}

void Store::Collect(Entries::value_type& entry) {
  auto& [key, kept] = entry;
  if (!std::exchange(kept.isDue, false)) return;
  std::string text = json::serialize(kept.object);
  const std::size_t hash = GetHash(text);
  if (std::exchange(kept.saved, hash) != hash) changes[key] = std::move(text);
}

}  // namespace racer::server
