#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace racer::server {

class Store;

// Scores by id, the highest first; of equal scores, the oldest first. Fast even with many thousands
// of entries.
class Ranking {
 public:
  static constexpr const char* Kind = "rankings";  // in the store
  // Loads the ranking that is stored under the name.
  Ranking(Store& store, std::string name);
  ~Ranking();

  void Set(const std::string& id, std::int64_t score);
  void Remove(const std::string& id);

  struct Row {
    std::string id;
    std::int64_t score = 0;
  };
  std::size_t GetCount() const;
  std::size_t CountFrom(std::int64_t score) const;     // number of equal or higher scores
  std::int64_t GetScore(const std::string& id) const;  // 0 if the id has no entry
  std::size_t GetRank(const std::string& id) const;    // from 1; 0 if the id has no entry
  std::vector<Row> GetRows(std::size_t firstRank, std::size_t count) const;

 private:
  struct Rows;
  Store& store;
  const std::string name;
  const std::unique_ptr<Rows> rows;
};

}  // namespace racer::server
