#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace racer::server {

class Store;

// Who has how many points, the best first; of equals, who had them first. Quick with many
// thousands.
class Ranking {
 public:
  static constexpr const char* Kind = "rankings";  // in the store
  // Goes on from what the store keeps under the name.
  Ranking(Store& store, std::string name);
  ~Ranking();

  void Set(const std::string& id, std::int64_t score);
  void Remove(const std::string& id);

  struct Row {
    std::string id;
    std::int64_t score = 0;
  };
  std::size_t GetCount() const;
  std::size_t CountFrom(std::int64_t score) const;     // who have as many or more
  std::int64_t GetScore(const std::string& id) const;  // 0 for who is not in it
  std::size_t GetRank(const std::string& id) const;    // from 1; 0 for who is not in it
  std::vector<Row> GetRows(std::size_t firstRank, std::size_t count) const;

 private:
  struct Rows;
  Store& store;
  const std::string name;
  const std::unique_ptr<Rows> rows;
};

}  // namespace racer::server
