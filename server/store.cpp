#include "server/store.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <boost/json.hpp>
#include <charconv>
#include <fstream>
#include <map>

#include "engine/base/log.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"

namespace racer::server {

namespace json = boost::json;
namespace fs = std::filesystem;

namespace {

constexpr const char* Extension = ".json";
// Changes on their way to their files, as one object by key; what a kill leaves of it is caught up
// with at the next start.
constexpr const char* Pending = "pending";
constexpr int RestingSaves = 60;

// Names come from players, too: nothing in them can lead out of the folder.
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

std::string Unescape(std::string_view text) {
  std::string result;
  for (std::size_t i = 0; i < text.size(); ++i) {
    unsigned c = static_cast<unsigned char>(text[i]);
    if (c == '%' && i + 2 < text.size()) {
      std::from_chars(text.data() + i + 1, text.data() + i + 3, c, 16);
      i += 2;
    }
    result += static_cast<char>(c);
  }
  return result;
}

constexpr std::string_view Nothing = "{}";

std::string GetChecksum(std::string_view text) {
  return text == Nothing ? "" : engine::GetMd5(text);
}

// A checksum and the text it stands for; nothing when they don't fit.
std::optional<json::object> Parse(std::string_view content) {
  const std::size_t end = content.find('\n');
  if (end == std::string_view::npos) return std::nullopt;
  const std::string_view text = content.substr(end + 1);
  if (engine::GetMd5(text) != content.substr(0, end)) return std::nullopt;
  json::error_code error;
  json::value value = json::parse(text, error);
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
        fmt::format("{} is in use by a running game; take another home", folder.string()));
  }
  return file;
}

}  // namespace

Store::Store(fs::path usedFolder) : folder(std::move(usedFolder)), lock(Lock(folder)) {
  FinishSaving();
}

Store::~Store() {
  Save();
  if (lock >= 0) close(lock);
}

fs::path Store::GetPath(const std::string& key) const { return folder / (key + Extension); }

json::object& Store::Get(std::string_view kind, std::string_view name) {
  return Get(kind, name, nullptr);
}

json::object& Store::Get(std::string_view kind, std::string_view name, const Beginning& begin) {
  const std::string key = fmt::format("{}/{}", kind, Escape(name));
  const auto [found, isNew] = entries.try_emplace(key);
  Entry& entry = found->second;
  if (isNew) Load(key, entry);
  if (entry.object.empty() && begin) {
    entry.object = begin();
    entry.saved = GetChecksum(json::serialize(entry.object));
  }
  entry.isTouched = true;
  return entry.object;
}

std::vector<std::string> Store::GetNames(std::string_view kind) const {
  std::map<std::string, bool> names;
  std::error_code error;
  for (const fs::directory_entry& file : fs::directory_iterator(folder / kind, error)) {
    if (file.path().extension() == Extension) names[file.path().stem().string()] = true;
  }
  for (const auto& [key, entry] : entries) {
    if (key.starts_with(fmt::format("{}/", kind)))
      names[key.substr(kind.size() + 1)] = !entry.object.empty();
  }
  std::vector<std::string> result;
  for (const auto& [name, exists] : names) {
    if (exists) result.push_back(Unescape(name));
  }
  return result;
}

void Store::Load(const std::string& key, Entry& entry) const {
  const std::optional<std::string> content = engine::ReadFile(GetPath(key));
  if (!content) return;
  if (std::optional<json::object> object = Parse(*content)) {
    entry.object = std::move(*object);
    entry.saved = content->substr(0, content->find('\n'));
    return;
  }
  engine::LogError(fmt::format("{} is damaged and put aside", GetPath(key).string()));
  std::error_code ignored;
  fs::rename(GetPath(key), GetPath(key).replace_extension(".damaged"), ignored);
}

// An object without members has no file.
bool Store::Write(const std::string& key, const std::string& text) const {
  std::error_code error;
  if (text == Nothing) {
    fs::remove(GetPath(key), error);
    return !error;
  }
  fs::create_directories(GetPath(key).parent_path(), error);
  const fs::path beside = GetPath(key).replace_extension(".new");
  std::ofstream file(beside, std::ios::binary);
  file << engine::GetMd5(text) << '\n' << text;
  file.close();
  if (file) fs::rename(beside, GetPath(key), error);
  return file && !error;
}

void Store::Save() {
  std::vector<std::pair<std::string, std::string>> changes;
  std::string together;
  for (auto entry = entries.begin(); entry != entries.end();) {
    auto& [key, kept] = *entry;
    if (!std::exchange(kept.isTouched, false)) {
      if (++kept.rest >= RestingSaves) {
        entry = entries.erase(entry);
      } else {
        ++entry;
      }
      continue;
    }
    kept.rest = 0;
    std::string text = json::serialize(kept.object);
    if (GetChecksum(text) != kept.saved) {
      together += fmt::format("{}\"{}\":{}", together.empty() ? "" : ",", key, text);
      changes.emplace_back(key, std::move(text));
    }
    ++entry;
  }
  if (changes.empty()) return;
  bool isWritten = changes.size() == 1 || Write(Pending, "{" + together + "}");
  for (const auto& [key, text] : changes) {
    isWritten = isWritten && Write(key, text);
    Entry& entry = entries.at(key);
    if (isWritten) {
      entry.saved = GetChecksum(text);
    } else {
      entry.isTouched = true;
    }
  }
  if (isWritten && changes.size() > 1) Write(Pending, std::string(Nothing));
  if (!isWritten && !isFailing) {
    engine::LogError(fmt::format("{} cannot be written; changes wait", folder.string()));
  }
  isFailing = !isWritten;
}

void Store::FinishSaving() {
  const std::optional<std::string> content = engine::ReadFile(GetPath(Pending));
  if (!content) return;
  // Damaged, it was still being written, and the files are those from before.
  if (const std::optional<json::object> changes = Parse(*content)) {
    for (const auto& [key, object] : *changes) Write(std::string(key), json::serialize(object));
  }
  Write(Pending, std::string(Nothing));
}

}  // namespace racer::server
