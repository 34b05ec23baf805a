/*
 * Gives hash-map lookup together with a defined iteration order. Each container pairs a std::list,
 * which owns the elements and sets the order, with a hash index from a key to its list iterator. A
 * lookup goes through the index to the list node; an insertion appends to the list and then
 * records the node. The two must change together, because an index entry whose node is gone would
 * dangle. The index stores its own copy of the key, so keys must be copyable.
 */
#pragma once

#include <cstddef>
#include <initializer_list>
#include <list>
#include <stdexcept>
#include <string_view>
#include <tuple>
#include <unordered_map>
#include <utility>

namespace racer::engine {

namespace detail {

// Hashes strings, numbers and enums. A std::string_view finds a string key without a copy.
struct OrderedHash {
  using is_transparent = void;
  // Since string types hash as std::string_view, a literal finds a std::string key. For other
  // types the hash is that of the argument's own type, so a lookup with a type other than K must
  // hash and compare as K does.
  template <class K>
  std::size_t operator()(const K& key) const {
    if constexpr (std::is_convertible_v<const K&, std::string_view>) {
      return std::hash<std::string_view>()(key);
    } else {
      return std::hash<K>()(key);
    }
  }
};

}  // namespace detail

enum class MapOrder { Arrival, LastUse };

// A map that iterates in insertion order. Assigning to an existing key keeps its position, and
// entries keep their addresses until they are erased.
//
// With MapOrder::LastUse, it iterates from the least recently used entry to the most recent one.
// find, at and [] count as a use; contains, iteration and access to a constant map do not.
template <class K, class V>
class OrderedMap {
 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = std::pair<const K, V>;
  using iterator = typename std::list<value_type>::iterator;
  using const_iterator = typename std::list<value_type>::const_iterator;

  OrderedMap() = default;
  explicit OrderedMap(MapOrder order) : order(order) {}
  // A repeated key keeps its first position and takes the last value: {a, 1}, {b, 2}, {a, 3}
  // iterates as a = 3, b = 2.
  OrderedMap(std::initializer_list<value_type> values) {
    for (const value_type& value : values) (*this)[value.first] = value.second;
  }
  // The copied list has nodes of its own, so Index has to run; the other map's iterators point
  // into the other map.
  OrderedMap(const OrderedMap& other) : order(other.order), entries(other.entries) { Index(); }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(const OrderedMap& other) { return *this = OrderedMap(other); }
  OrderedMap& operator=(OrderedMap&& other) noexcept {
    OrderedMap(std::move(other)).swap(*this);
    return *this;
  }
  void swap(OrderedMap& other) noexcept {
    std::swap(order, other.order);
    // Swapping lists keeps the iterators to their elements valid, so each index still fits the
    // list it moves with.
    entries.swap(other.entries);
    index.swap(other.index);
  }

  iterator begin() { return entries.begin(); }
  iterator end() { return entries.end(); }
  const_iterator begin() const { return entries.begin(); }
  const_iterator end() const { return entries.end(); }
  std::size_t size() const { return entries.size(); }
  bool empty() const { return entries.empty(); }
  void clear() {
    index.clear();
    entries.clear();
  }

  template <class Key>
  iterator find(const Key& key) {
    const auto found = index.find(key);
    // With LastUse this moves the entry to the end, so a loop over the map that looks up its
    // current entry goes from there straight to end().
    return found == index.end() ? entries.end() : Use(found->second);
  }
  template <class Key>
  const_iterator find(const Key& key) const {
    const auto found = index.find(key);
    return found == index.end() ? entries.end() : const_iterator(found->second);
  }
  template <class Key>
  bool contains(const Key& key) const {
    return index.find(key) != index.end();
  }
  V& operator[](const K& key) {
    const auto found = index.find(key);
    if (found != index.end()) return Use(found->second)->second;
    // Builds the value in place from no arguments, so V needs a default constructor but no copy
    // here. A new entry goes to the end, which is also the place of the most recent use.
    const iterator added = entries.emplace(entries.end(), std::piecewise_construct,
                                           std::forward_as_tuple(key), std::tuple<>());
    index.emplace(key, added);
    return added->second;
  }
  template <class Key>
  V& at(const Key& key) {
    const iterator found = find(key);
    if (found == end()) throw std::out_of_range("OrderedMap::at");
    return found->second;
  }
  template <class Key>
  const V& at(const Key& key) const {
    const const_iterator found = find(key);
    if (found == end()) throw std::out_of_range("OrderedMap::at");
    return found->second;
  }
  std::size_t erase(const K& key) {
    const auto found = index.find(key);
    if (found == index.end()) return 0;
    entries.erase(found->second);
    // Erases by iterator, because `key` may refer to the entry that was just destroyed.
    index.erase(found);
    return 1;
  }
  iterator erase(const_iterator position) {
    index.erase(position->first);
    return entries.erase(position);
  }
  friend bool operator==(const OrderedMap& a, const OrderedMap& b) {
    return a.entries == b.entries;
  }

 private:
  iterator Use(iterator entry) {
    // Relinks the node without copying it, so iterators and addresses stay valid: using a in a, b,
    // c gives b, c, a.
    if (order == MapOrder::LastUse) entries.splice(entries.end(), entries, entry);
    return entry;
  }
  void Index() {
    for (iterator entry = entries.begin(); entry != entries.end(); ++entry) {
      index.emplace(entry->first, entry);
    }
  }

  MapOrder order = MapOrder::Arrival;
  std::list<value_type> entries;
  std::unordered_map<K, iterator, detail::OrderedHash, std::equal_to<>> index;
};

// A set that iterates in insertion order.
template <class K>
class OrderedSet {
 public:
  using key_type = K;
  using value_type = K;
  using const_iterator = typename std::list<K>::const_iterator;
  using iterator = const_iterator;

  OrderedSet() = default;
  OrderedSet(std::initializer_list<K> values) {
    for (const K& value : values) insert(value);
  }
  OrderedSet(const OrderedSet& other) {
    for (const K& value : other) insert(value);
  }
  OrderedSet(OrderedSet&& other) noexcept { swap(other); }
  OrderedSet& operator=(const OrderedSet& other) { return *this = OrderedSet(other); }
  OrderedSet& operator=(OrderedSet&& other) noexcept {
    OrderedSet(std::move(other)).swap(*this);
    return *this;
  }
  void swap(OrderedSet& other) noexcept {
    elements.swap(other.elements);
    index.swap(other.index);
  }

  const_iterator begin() const { return elements.begin(); }
  const_iterator end() const { return elements.end(); }
  std::size_t size() const { return elements.size(); }
  bool empty() const { return elements.empty(); }
  void clear() {
    index.clear();
    elements.clear();
  }
  template <class Key>
  bool contains(const Key& key) const {
    return index.find(key) != index.end();
  }
  // Returns false if the value is already there.
  bool insert(const K& value) {
    if (index.contains(value)) return false;
    // The list insertion runs inside the argument, so the duplicate check has to come first, or a
    // second copy would stay in the list.
    index.emplace(value, elements.insert(elements.end(), value));
    return true;
  }
  std::size_t erase(const K& value) {
    const auto found = index.find(value);
    if (found == index.end()) return 0;
    elements.erase(found->second);
    index.erase(found);
    return 1;
  }
  friend bool operator==(const OrderedSet& a, const OrderedSet& b) {
    return a.elements == b.elements;
  }

 private:
  std::list<K> elements;
  std::unordered_map<K, const_iterator, detail::OrderedHash, std::equal_to<>> index;
};

}  // namespace racer::engine
