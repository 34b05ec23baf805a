/*
 * Checks that OrderedMap and OrderedSet iterate in a defined order: that of insertion or, if a map
 * is created so, that of last use. The tests change a container and compare its whole content in
 * sequence, so a misplaced entry fails like a wrong value.
 */
#include "engine/base/ordered_map.h"

#include <gmock/gmock.h>

namespace racer::engine {
namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(OrderedMap, IteratesInInsertionOrder) {
  OrderedMap<std::string, int> map{{"fox", 1}, {"bear", 2}, {"owl", 3}};
  map["fox"] = 4;
  EXPECT_THAT(map, ElementsAre(Pair("fox", 4), Pair("bear", 2), Pair("owl", 3)));

  map.erase("fox");
  // A key that was erased comes back at the end, whereas assigning to a present key, as above,
  // keeps its place.
  map["fox"] = 5;
  EXPECT_THAT(map, ElementsAre(Pair("bear", 2), Pair("owl", 3), Pair("fox", 5)));
  EXPECT_EQ(map.at(std::string_view("fox")), 5);
  EXPECT_FALSE(map.contains("cat"));
}

TEST(OrderedMap, CanIterateInOrderOfLastUse) {
  OrderedMap<char, int> map(MapOrder::LastUse);
  for (const char key : {'a', 'b', 'c', 'd', 'e'}) map[key] = 0;
  map.find('c');
  map.at('a');
  // Using an entry moves it to the end: c, a and b in turn make a b c d e into d e c a b. Calling
  // contains or reading through a const map moves nothing.
  map['b'] = 1;
  const OrderedMap<char, int>& seen = map;
  EXPECT_TRUE(map.contains('d') && seen.find('d') != seen.end() && seen.at('d') == 0);
  OrderedMap<char, int> copy = map;
  // The copy also orders by last use, and using its d leaves the original alone.
  copy.at('d');
  EXPECT_THAT(map,
              ElementsAre(Pair('d', 0), Pair('e', 0), Pair('c', 0), Pair('a', 0), Pair('b', 1)));
  EXPECT_EQ(copy.begin()->first, 'e');
}

TEST(OrderedMap, CopiesAreIndependent) {
  OrderedMap<int, std::string> map{{3, "c"}, {1, "a"}};
  OrderedMap<int, std::string> copy = map;
  copy.at(3) = "changed";
  copy.erase(1);
  EXPECT_THAT(map, ElementsAre(Pair(3, "c"), Pair(1, "a")));

  const OrderedMap<int, std::string> moved = std::move(map);
  // A map that was moved from can be assigned again.
  map = copy;
  EXPECT_EQ(moved.at(1), "a");
  EXPECT_THAT(map, ElementsAre(Pair(3, "changed")));
}

TEST(OrderedMap, EntriesCanBeErasedDuringIteration) {
  OrderedMap<int, int> map{{4, 0}, {3, 1}, {2, 0}, {1, 1}};
  for (auto entry = map.begin(); entry != map.end();) {
    // An erased entry's iterator cannot be advanced, so erase returns the next one.
    entry = entry->second == 0 ? map.erase(entry) : std::next(entry);
  }
  EXPECT_THAT(map, ElementsAre(Pair(3, 1), Pair(1, 1)));
}

TEST(OrderedSet, IteratesInInsertionOrder) {
  OrderedSet<std::string> set{"fox", "bear", "fox", "owl"};
  EXPECT_THAT(set, ElementsAre("fox", "bear", "owl"));
  // insert returns false for a value that is already there and leaves its place unchanged.
  EXPECT_FALSE(set.insert("owl"));
  set.erase("fox");
  set.insert("fox");
  EXPECT_THAT(set, ElementsAre("bear", "owl", "fox"));
}

}  // namespace
}  // namespace racer::engine
