#pragma once

#include <boost/json/object.hpp>
#include <chrono>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace racer::server {

// Stores JSON objects by kind and name, such as "clans" and "clan_12", each in a file of its own. A
// file is read when its object is first used, and written within two seconds after a change. The
// changes of one request are saved together or not at all. A damaged file is renamed and treated as
// missing. Throws if another server, in this process or another, uses the folder.
class Store {
 public:
  explicit Store(std::filesystem::path folder);
  // Waits until everything is written.
  ~Store();
  Store(const Store&) = delete;
  Store& operator=(const Store&) = delete;

  // Returns the stored object, or an empty object if there is none. An object that is left empty is
  // deleted. Change the object freely; changes are found and saved automatically. Do not keep the
  // reference after the current request, because unused objects are unloaded.
  boost::json::object& Get(std::string_view kind, std::string_view name);
  // For objects with initial content, which `begin` creates. They get a file only when they change.
  using Beginning = std::function<boost::json::object()>;
  boost::json::object& Get(std::string_view kind, std::string_view name, const Beginning& begin);
  // Read-only access; much cheaper.
  const boost::json::object& Read(std::string_view kind, std::string_view name);
  std::vector<std::string> GetNames(std::string_view kind) const;

  // Writes all changes, on a separate thread.
  void Save();
  // BeginSaving and ContinueSaving save in steps, because races wait during each step. Each call of
  // ContinueSaving takes about the given time.
  void BeginSaving();
  void ContinueSaving(std::chrono::nanoseconds time);

 private:
  struct Entry {
    boost::json::object object;
    std::size_t saved = 0;  // hash of the text that was saved last
    bool isTouched = false;
    bool isDue = false;  // not yet collected for the current save
    int rest = 0;        // number of saves since it was last used
  };
  using Entries = std::unordered_map<std::string, Entry>;  // by "kind/name"
  class Writer;
  Entries::value_type& Find(std::string_view kind, std::string_view name);
  void Load(const std::string& key, Entry& entry) const;
  void ChooseDue();
  void CollectNext();
  void Collect(Entries::value_type& entry);

  const std::filesystem::path folder;
  const int lock;  // keeps other servers out of the folder
  Entries entries;
  // The entries of the current save. Each is saved as it was when the save began, because Get
  // collects the entry before the caller can change it.
  std::vector<Entries::pointer> due;
  std::map<std::string, std::string> changes;  // texts by key
  std::unique_ptr<Writer> writer;
};

}  // namespace racer::server
