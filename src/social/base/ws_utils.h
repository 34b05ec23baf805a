#pragma once

#include <functional>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/base/find_value.h"

namespace racer::social {

// Compares records from the server with those that the client has stored.
class WSUtils {
 public:
  // The differences between the lists a and b, as ascending indexes into one of them.
  struct DiffResult {
    std::vector<int> aInBNot;  // into a: records that b lacks
    std::vector<int> changes;  // into a: records that differ in b
    std::vector<int> bInANot;  // into b: records that a lacks
  };

  template <class Record>
  struct Changes {
    std::vector<Record> added, changed, deleted;
  };

  // Records are the same if their keys are equal. The key is a member or a member function of the
  // record:
  //   CheckDiff(sent, stored, &LocalFriend::FriendUserID)
  // If a list has several records with the same key, only the first one counts.
  template <class Record, class GetKey>
  static DiffResult CheckDiff(const std::vector<Record>& a, const std::vector<Record>& b,
                              GetKey getKey) {
    const auto inA = Index(a, getKey), inB = Index(b, getKey);
    DiffResult result;
    for (int i = 0; i < std::ssize(a); ++i) {
      const auto& key = std::invoke(getKey, a[i]);
      if (inA.at(key) != i) continue;
      const auto* const other = engine::FindValue(inB, key);
      if (!other) {
        result.aInBNot.push_back(i);
      } else if (!(b[*other] == a[i])) {
        result.changes.push_back(i);
      }
    }
    for (int i = 0; i < std::ssize(b); ++i) {
      const auto& key = std::invoke(getKey, b[i]);
      if (inB.at(key) == i && !inA.contains(key)) result.bInANot.push_back(i);
    }
    return result;
  }
  // Returns the records that the server has added, changed and deleted.
  template <class Record, class GetKey>
  static Changes<Record> FindChanges(const std::vector<Record>& sent,
                                     const std::vector<Record>& stored, GetKey getKey) {
    const DiffResult result = CheckDiff(sent, stored, getKey);
    return {Pick(sent, result.aInBNot), Pick(sent, result.changes), Pick(stored, result.bInANot)};
  }

 private:
  template <class Record>
  static std::vector<Record> Pick(const std::vector<Record>& records,
                                  const std::vector<int>& positions) {
    std::vector<Record> picked;
    picked.reserve(positions.size());
    for (const int position : positions) picked.push_back(records[position]);
    return picked;
  }
  template <class Record, class GetKey>
  static auto Index(const std::vector<Record>& records, GetKey getKey) {
    using Key = std::remove_cvref_t<std::invoke_result_t<GetKey, const Record&>>;
    std::unordered_map<Key, int> positions;
    positions.reserve(records.size());
    for (int i = 0; i < std::ssize(records); ++i)
      positions.emplace(std::invoke(getKey, records[i]), i);
    return positions;
  }
};

}  // namespace racer::social
