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

// What the server keeps: JSON objects by kind and name, as "clans" and "clan_12", each in a file of
// its own. A file is read when its object is first wanted, and written within two seconds after a
// change; what changed in one request is kept together or not at all. A damaged file counts as
// absent and is put aside. Throws when another server, in this program or not, has the folder.
class Store {
 public:
  explicit Store(std::filesystem::path folder);
  // Once all is written.
  ~Store();
  Store(const Store&) = delete;
  Store& operator=(const Store&) = delete;

  // Empty when there is none yet; emptied, it is gone. Change it as you like: there is nothing to
  // call afterwards. Ask again in the next request, since what rests leaves the memory.
  boost::json::object& Get(std::string_view kind, std::string_view name);
  // The same for what has an authored beginning; it gets a file only when something in it changes.
  using Beginning = std::function<boost::json::object()>;
  boost::json::object& Get(std::string_view kind, std::string_view name, const Beginning& begin);
  // For who only looks.
  const boost::json::object& Read(std::string_view kind, std::string_view name);
  std::vector<std::string> GetNames(std::string_view kind) const;

  // What has changed is to be written, on a thread of its own.
  void Save();
  // The same bit by bit, because races wait meanwhile: it goes on about so long each time.
  void BeginSaving();
  void GoOnSaving(std::chrono::nanoseconds time);

 private:
  struct Entry {
    boost::json::object object;
    std::size_t saved = 0;  // hash of what is kept already
    bool isTouched = false;
    bool isDue = false;  // still to be collected
    int rest = 0;        // how often it was saved without having been asked for
  };
  using Entries = std::unordered_map<std::string, Entry>;  // by "kind/name"
  class Writer;
  Entries::value_type& Find(std::string_view kind, std::string_view name);
  void Load(const std::string& key, Entry& entry) const;
  void ChooseDue();
  void CollectNext();
  void Collect(Entries::value_type& entry);

  const std::filesystem::path folder;
  const int lock;  // nobody else writes here meanwhile
  Entries entries;
  // What is being saved: as it was when that began, since who asks for one has it collected first.
  std::vector<Entries::pointer> due;
  std::map<std::string, std::string> changes;  // texts by key
  std::unique_ptr<Writer> writer;
};

}  // namespace racer::server
