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

// SQL text, which must be a constant so that no outside data can become part of a statement.
struct SqlText {
  consteval SqlText(const char* text) : text(text) {}
  const char* text;
};

// Types for time columns: points in time are stored as ticks since the year 1, durations as ticks.
using DbTicks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
using DbTime = std::chrono::sys_time<DbTicks>;
constexpr DbTicks TicksBefore1970 = std::chrono::hours(24) * 719'162;

// A value for a "?" in a statement.
using DbValue = std::variant<std::int64_t, double, std::string>;

// Thrown when a statement cannot be executed, for example because the key exists already.
class DbError : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

// Describes how the rows of a record class are stored.
struct DbTable {
  // Throws std::logic_error if the class has no stored field with the name of the key.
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
  std::string name;      // quoted
  std::string whereKey;  // " where KEY = ?"
  std::string selectByKey;
  std::vector<const engine::FieldDescription*> columns;
  const engine::FieldDescription* primaryKey;
  std::vector<std::string_view> indexed;
};

template <class T>
class DbQuery;

// The encrypted database of the signed-in player. Each record class has its own table, named after
// the class, with a column for each field in its BOOST_DESCRIBE_CLASS that is a number, an enum, a
// string, a DbTime or a DbTicks. The class names its primary key:
//
//   struct LocalFriend {
//     static constexpr std::string_view PrimaryKey = "FriendUserID";
//     std::string FriendUserID;
//     BOOST_DESCRIBE_CLASS(LocalFriend, (), (FriendUserID), (), ())
//   };
//   DB::InsertOrReplace(LocalFriend{id});
//   const std::optional<LocalFriend> found = DB::Get<LocalFriend>(id);
//
// A static array `Indexed` names the fields to index. The first write creates the table, and a
// missing table reads as empty. Without an open database, everything reads as empty and writes do
// nothing. A damaged file is renamed as soon as the damage is noticed. If no file can be written,
// everything is kept in memory until the next start. In both cases the database is empty, and the
// server fills it again. Main thread only; include this header only in .cpp files.
class DB {
 public:
  // Opens the user's file and closes the previous one. User ids are decimal numbers; with any other
  // text, no database is open afterwards.
  static void New(const std::string& userId);
  // Raised when another database has been opened. Data read from the previous one is then obsolete.
  static inline engine::Event<> Replaced;

  // Creates the table if it is missing. Returns false if no database is open.
  template <class T>
  static bool EnsureTableExists() {
    return EnsureTable(DbTable::Of<T>());
  }
  template <class T>
  static bool IsTableExist() {
    return HasTable(DbTable::Of<T>());
  }
  // Creates the table, or adds the columns and indices that it lacks.
  template <class T>
  static void AlterTable() {
    Alter(DbTable::Of<T>());
  }

  // Throws if there is a row with the item's key.
  template <class T>
  static void InsertItem(const T& item) {
    Write(DbTable::Of<T>(), {&item, 1, sizeof(T)}, Writing::Insert);
  }
  template <class T>
  static void InsertOrReplace(const T& item) {
    Write(DbTable::Of<T>(), {&item, 1, sizeof(T)}, Writing::InsertOrReplace);
  }
  // The functions for several items write all of them or, if one fails, none.
  template <class T>
  static void InsertAll(const std::vector<T>& items) {
    if (!items.empty()) Write(DbTable::Of<T>(), items, Writing::Insert);
  }
  template <class T>
  static void InsertOrReplaceAll(const std::vector<T>& items) {
    if (!items.empty()) Write(DbTable::Of<T>(), items, Writing::InsertOrReplace);
  }
  // Replaces all rows of the table.
  template <class T>
  static void ReplaceAll(const std::vector<T>& items) {
    Write(DbTable::Of<T>(), items, Writing::ReplaceAll);
  }
  // Does nothing if there is no row with the item's key.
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

  // Returns a function with the same result as `condition`, which may query the database. The
  // function is cheap enough for each frame, because it calls `condition` only after a write.
  static std::function<bool()> Watch(std::function<bool()> condition);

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
  // `append` adds a row and returns it to be filled. `limit` overrides the limit of the selection.
  static void Select(const Selection& selection, const std::function<void*()>& append,
                     std::optional<std::int64_t> limit = {});
  static std::int64_t Count(const Selection& selection);
  static void Delete(const Selection& selection);
};

// Groups all writes during its lifetime into one write to the file, at the end. Use it for a short
// time, around many small writes.
class DbBatch {
 public:
  DbBatch();
  DbBatch(const DbBatch&) = delete;
  ~DbBatch();

 private:
  bool isOutermost = false;
};

// Selects rows of a table. Nothing runs until the rows are requested. The text names the columns,
// and the values replace its question marks:
//
//   DB::Query<LocalMailModel>()
//       .Where("ExpireTs >= ? and (ReceiverId = 'all' or ReceiverId = ?)", now, userId)
//       .OrderBy("IsReviewed, SendTs desc")
//       .ToList();
template <class T>
class DbQuery {
 public:
  // Further calls add conditions, all of which must hold.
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
  // Deletes all rows that meet the conditions. Ignores OrderBy and Take.
  void Delete() const { DB::Delete(selection); }

 private:
  friend DB;
  DbQuery() : selection{&DbTable::Of<T>()} {}
  DbQuery& WithKey(DbValue key) {
    selection.where = selection.table->whereKey;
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
