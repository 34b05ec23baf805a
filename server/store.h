#pragma once

#include <boost/json/object.hpp>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace racer::server {

// What the server keeps: JSON objects by kind and name, as "clans" and "clan_12", each in a file of
// its own. A file is read when its object is first wanted, and written within a second after a
// change; what changed in one request is kept together or not at all. A damaged file counts as
// absent and is put aside. Throws when another server, in this program or not, has the folder.
class Store {
 public:
  explicit Store(std::filesystem::path folder);
  ~Store();
  Store(const Store&) = delete;
  Store& operator=(const Store&) = delete;

  // Empty when there is none yet; emptied, it is gone. Change it as you like: there is nothing to
  // call afterwards. Ask again in the next request, since what rests leaves the memory.
  boost::json::object& Get(std::string_view kind, std::string_view name);
  // The same for what has an authored beginning; it gets a file only when something in it changes.
  using Beginning = std::function<boost::json::object()>;
  boost::json::object& Get(std::string_view kind, std::string_view name, const Beginning& begin);
  std::vector<std::string> GetNames(std::string_view kind) const;

  // The server does it once a second.
  void Save();

 private:
  struct Entry {
    boost::json::object object;
    std::string saved;  // checksum of what is kept already; empty for nothing
    bool isTouched = false;
    int rest = 0;  // how often it was saved without having been asked for
  };
  std::filesystem::path GetPath(const std::string& key) const;
  void Load(const std::string& key, Entry& entry) const;
  bool Write(const std::string& key, const std::string& content) const;
  void FinishSaving();

  const std::filesystem::path folder;
  const int lock;                                  // nobody else writes here meanwhile
  std::unordered_map<std::string, Entry> entries;  // by "kind/name"
  bool isFailing = false;
};

}  // namespace racer::server
