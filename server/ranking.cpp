/*
 * Keeps scores in memory under two indexes, a hash by id and a tree by rank, and writes each
 * change through to the store. The constructor loads the stored entries, Set and Remove then
 * change both copies together, and the getters read only memory. An entry is stored as its score
 * and order, so ties stay in place after loading.
 */
#include "server/ranking.h"

#include <algorithm>
#include <boost/json.hpp>
#include <boost/multi_index/hashed_index.hpp>
#include <boost/multi_index/member.hpp>
#include <boost/multi_index/ranked_index.hpp>
#include <boost/multi_index_container.hpp>

#include "server/store.h"

namespace racer::server {

namespace {

struct Place {
  std::string id;
  std::int64_t score = 0, order = 0;  // order: increases with each change of a score
  // The better place compares as less, so it comes first in the ranked index.
  bool operator<(const Place& other) const {
    return score != other.score ? score > other.score : order < other.order;
  }
};

namespace index = boost::multi_index;
using Places = index::multi_index_container<
    Place, index::indexed_by<index::hashed_unique<index::member<Place, std::string, &Place::id>>,
                             index::ranked_non_unique<index::identity<Place>>>>;

}  // namespace

struct Ranking::Rows {
  Places places;
  std::int64_t nextOrder = 0;
  const auto& ByRank() const { return places.get<1>(); }
};

Ranking::Ranking(Store& usedStore, std::string usedName)
    : store(usedStore), name(std::move(usedName)), rows(std::make_unique<Rows>()) {
  for (const auto& [id, place] : store.Get(Kind, name)) {
    const auto order = place.at(1).to_number<std::int64_t>();
    rows->places.insert({std::string(id), place.at(0).to_number<std::int64_t>(), order});
    // Continues above the highest loaded order, so that new changes rank behind older equal
    // scores.
    rows->nextOrder = std::max(rows->nextOrder, order + 1);
  }
}

// Defined here because the unique_ptr can delete Rows only where that type is complete.
Ranking::~Ranking() = default;

void Ranking::Set(const std::string& id, std::int64_t score) {
  const auto old = rows->places.find(id);
  // An unchanged score keeps its order, and with it the place among equals.
  if (old != rows->places.end() && old->score == score) return;
  const Place place{id, score, rows->nextOrder++};
  if (old == rows->places.end()) {
    rows->places.insert(place);
  } else {
    rows->places.replace(old, place);
  }
  store.Get(Kind, name)[id] = {score, place.order};
}

void Ranking::Remove(const std::string& id) {
  rows->places.erase(id);
  store.Get(Kind, name).erase(id);
}

std::size_t Ranking::GetCount() const { return rows->places.size(); }

std::size_t Ranking::CountFrom(std::int64_t score) const {
  // The key's order is above all given ones, so it sorts behind each equal score: with 90, 70, 70
  // and 50, CountFrom(70) is 3.
  return rows->ByRank().upper_bound_rank(Place{{}, score, rows->nextOrder});
}

std::int64_t Ranking::GetScore(const std::string& id) const {
  const auto found = rows->places.find(id);
  return found == rows->places.end() ? 0 : found->score;
}

std::size_t Ranking::GetRank(const std::string& id) const {
  const auto found = rows->places.find(id);
  // The ranked index counts from 0, ranks from 1.
  return found == rows->places.end() ? 0 : rows->ByRank().rank(rows->places.project<1>(found)) + 1;
}

std::vector<Ranking::Row> Ranking::GetRows(std::size_t firstRank, std::size_t count) const {
  std::vector<Row> result;
  // Past the last entry, nth() gives end() and the result is empty. Rank 0 is treated as 1.
  auto place = rows->ByRank().nth(std::max<std::size_t>(firstRank, 1) - 1);
  for (; count > 0 && place != rows->ByRank().end(); ++place, --count) {
    result.push_back({place->id, place->score});
  }
  return result;
}

}  // namespace racer::server
