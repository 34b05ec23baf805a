#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/data/type_description.h"

namespace racer::net {

// Text of an SQL statement that stands in the code; nothing from outside can become one.
struct SqlText {
  consteval SqlText(const char* text) : text(text) {}
  const char* text;
};

// Columns of times: moments are stored as ticks since the year 1, spans as ticks.
using DbTicks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
using DbTime = std::chrono::sys_time<DbTicks>;
constexpr DbTicks TicksBefore1970 = std::chrono::hours(24) * 719'162;

// What fills a "?" of a statement: whole numbers, real ones, text.
using DbValue = std::variant<std::int64_t, double, std::string>;

// A statement that cannot be carried out: a second row with the same key.
class DbError : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

// How the rows of a record class are stored.
struct DbTable {
  // Throws std::logic_error when the class has nothing to store or lacks the key.
  DbTable(const engine::TypeDescription& type, std::string_view primaryKey,
          std::vector<std::string_view> indexed);
  template <class T>
  static const DbTable& Of() {
    static const DbTable table = [] {
      if constexpr (requires { T::Indexed; }) {
        return DbTable(engine::TypeOf<T>(), T::PrimaryKey, {begin(T::Indexed), end(T::Indexed)});
      } else {
        return DbTable(engine::TypeOf<T>(), T::PrimaryKey, {});
      }
    }();
    return table;
  }

  const engine::TypeDescription& type;
  std::string name;     // quoted
  std::string withKey;  // " where KEY = ?"
  std::string selectByKey;
  std::vector<const engine::FieldDescription*> columns;
  const engine::FieldDescription* primaryKey;
  std::vector<std::string_view> indexed;
};

template <class T>
class DbQuery;

// The signed-in player's encrypted database. Each record class has a table of its own, named after
// the class, with a column for each described field that is a number, an enumeration, a text, a
// DbTime or DbTicks; the class names its primary key:
//
//   struct LocalFriend {
//     static constexpr std::string_view PrimaryKey = "FriendUserID";
//     std::string FriendUserID;
//     BOOST_DESCRIBE_CLASS(LocalFriend, (), (FriendUserID), (), ())
//   };
//   DB::InsertOrReplace(LocalFriend{id});
//   const std::optional<LocalFriend> found = DB::Get<LocalFriend>(id);
//
// A field that is to be searched quickly stands in a static array `Indexed`. Writing makes the
// table when it is missing; a missing table reads as empty. Without an open database everything
// reads as empty and writes do nothing. A damaged file is put aside at the first sign of it; when
// no file can be written, all is kept in memory until the next start. Either way the database is
// empty then, and the server fills it again. Main thread only; include it in .cpp files.
class DB {
 public:
  // Opens the user's file, and closes the earlier one. User ids are decimal numbers; none is open
  // after any other text.
  static void New(const std::string& userId);
  // Another database is open than before: what was read from that one no longer counts.
  static inline engine::Event<> Replaced;

  // False without an open database.
  template <class T>
  static bool EnsureTableExists() {
    return EnsureTable(DbTable::Of<T>());
  }
  template <class T>
  static bool IsTableExist() {
    return HasTable(DbTable::Of<T>());
  }
  // Makes the table, or adds the columns and indices that it lacks.
  template <class T>
  static void AlterTable() {
    Alter(DbTable::Of<T>());
  }

  // Throws when there is a row with the item's key.
  template <class T>
  static void InsertItem(const T& item) {
    Write(DbTable::Of<T>(), {&item, 1, sizeof(T)}, Writing::Insert);
  }
  template <class T>
  static void InsertOrReplace(const T& item) {
    Write(DbTable::Of<T>(), {&item, 1, sizeof(T)}, Writing::InsertOrReplace);
  }
  // Those that take many items write all or, when one fails, none.
  template <class T>
  static void InsertAll(const std::vector<T>& items) {
    if (!items.empty()) Write(DbTable::Of<T>(), items, Writing::Insert);
  }
  template <class T>
  static void InsertOrReplaceAll(const std::vector<T>& items) {
    if (!items.empty()) Write(DbTable::Of<T>(), items, Writing::InsertOrReplace);
  }
  // The items are all that the table then holds.
  template <class T>
  static void ReplaceAll(const std::vector<T>& items) {
    Write(DbTable::Of<T>(), items, Writing::ReplaceAll);
  }
  // Nothing happens when there is no row with the item's key.
  template <class T>
  static void UpdateItem(const T& item) {
    Update(DbTable::Of<T>(), &item);
  }

  template <class T>
  static void DeleteItem(const T& item) {
    DeleteRows(DbTable::Of<T>(), {&item, 1, sizeof(T)});
  }
  template <class T>
  static void DeleteAll(const std::vector<T>& items) {
    DeleteRows(DbTable::Of<T>(), items);
  }
  template <class T>
  static void DeletePrimaryKey(DbValue primaryKey) {
    Query<T>().WithKey(std::move(primaryKey)).Delete();
  }
  template <class T>
  static void DeleteAll() {
    Query<T>().Delete();
  }

  template <class T>
  static DbQuery<T> Query() {
    return DbQuery<T>();
  }
  template <class T>
  static std::optional<T> Get(DbValue primaryKey) {
    return Query<T>().WithKey(std::move(primaryKey)).First();
  }

  // A question about records, for who asks in each frame, as an order does that waits for its end:
  // it looks them up again only after something was written.
  static std::function<bool()> Watch(std::function<bool()> question);

 private:
  template <class T>
  friend class DbQuery;
  enum class Writing { Insert, InsertOrReplace, ReplaceAll };
  struct Rows {
    Rows(const void* first, std::size_t count, std::size_t size)
        : first(first), count(count), size(size) {}
    template <class T>
    Rows(const std::vector<T>& items) : Rows(items.data(), items.size(), sizeof(T)) {}
    const void* first;
    std::size_t count, size;
  };
  struct Selection {
    const DbTable* table;
    std::string where, order;
    std::vector<DbValue> values;
    std::int64_t limit = -1;
  };

  static bool HasTable(const DbTable& table);
  static bool EnsureTable(const DbTable& table);
  static void Alter(const DbTable& table);
  static void Write(const DbTable& table, Rows rows, Writing way);
  static void Update(const DbTable& table, const void* row);
  static void DeleteRows(const DbTable& table, Rows rows);
  // `append` makes room for the next row. A limit counts in place of the selection's own.
  static void Select(const Selection& selection, const std::function<void*()>& append,
                     std::optional<std::int64_t> limit = {});
  static std::int64_t Count(const Selection& selection);
  static void Delete(const Selection& selection);
};

// While one lives, all that is written goes to the file together, at its end. For a moment inside a
// call, around many small writes.
class DbBatch {
 public:
  DbBatch();
  DbBatch(const DbBatch&) = delete;
  ~DbBatch();

 private:
  bool isOutermost = false;
};

// Chooses rows of a table; nothing runs until the rows are asked for. Columns are named in the
// text, values go into its question marks:
//
//   DB::Query<LocalMailModel>()
//       .Where("ExpireTs >= ? and (ReceiverId = 'all' or ReceiverId = ?)", now, userId)
//       .OrderBy("IsReviewed, SendTs desc")
//       .ToList();
template <class T>
class DbQuery {
 public:
  // Several conditions must all hold.
  template <class... Values>
  DbQuery& Where(SqlText condition, const Values&... values) {
    selection.where += selection.where.empty() ? " where (" : " and (";
    selection.where.append(condition.text) += ')';
    (selection.values.push_back(ToValue(values)), ...);
    return *this;
  }
  DbQuery& OrderBy(SqlText columns) {
    selection.order = " order by ";
    selection.order += columns.text;
    return *this;
  }
  DbQuery& Take(std::int64_t count) {
    selection.limit = count;
    return *this;
  }

  std::vector<T> ToList() const {
    std::vector<T> rows;
    DB::Select(selection, [&] { return &rows.emplace_back(); });
    return rows;
  }
  std::optional<T> First() const {
    std::optional<T> row;
    DB::Select(
        selection, [&] { return &row.emplace(); }, 1);
    return row;
  }
  std::int64_t Count() const { return DB::Count(selection); }
  // Removes the rows that the conditions choose, whatever their order and number.
  void Delete() const { DB::Delete(selection); }

 private:
  friend DB;
  DbQuery() : selection{&DbTable::Of<T>()} {}
  DbQuery& WithKey(DbValue key) {
    selection.where = selection.table->withKey;
    selection.values = {std::move(key)};
    return *this;
  }
  template <class V>
  static DbValue ToValue(const V& value) {
    if constexpr (std::is_enum_v<V> || std::is_integral_v<V>) {
      return static_cast<std::int64_t>(value);
    } else if constexpr (std::is_floating_point_v<V>) {
      return static_cast<double>(value);
    } else if constexpr (std::is_same_v<V, DbTime>) {
      return (value.time_since_epoch() + TicksBefore1970).count();
    } else if constexpr (std::is_same_v<V, DbTicks>) {
      return value.count();
    } else {
      return std::string(value);
    }
  }

  DB::Selection selection;
};

}  // namespace racer::net
