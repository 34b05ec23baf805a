#define SQLITE_HAS_CODEC
#include "net/db/db.h"

#include <fmt/core.h>
#include <sqlcipher/sqlite3.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <memory>
#include <unordered_map>
#include <unordered_set>

#include "engine/base/log.h"
#include "engine/host/device.h"
#include "net/db/pass_phrase.h"

namespace racer::net {
namespace {

using engine::FieldDescription;
using engine::Kind;

struct CloseConnection {
  void operator()(sqlite3* open) const { sqlite3_close_v2(open); }
};
struct EndStatement {
  void operator()(sqlite3_stmt* prepared) const { sqlite3_finalize(prepared); }
};
struct Prepared {
  std::unique_ptr<sqlite3_stmt, EndStatement> statement;
  // For each column of the result, `columns` has the field of `table` that it fills, or null if the
  // column is unknown.
  const DbTable* table = nullptr;
  std::vector<const FieldDescription*> columns;
};

std::unique_ptr<sqlite3, CloseConnection> connection;
// Idle statements by text, cached because preparing one takes as long as reading a row.
std::unordered_map<std::string, Prepared> prepared;
std::unordered_set<const DbTable*> knownTables;  // tables that exist in the open database
std::filesystem::path file;  // of the open database; empty if it is in memory only
std::string passPhrase;
std::int64_t earlierChanges = 0;  // rows changed on connections that are now closed

// Thrown if the database file fails. If only a row is rejected, a plain DbError is thrown.
struct DbFileError : DbError {
  DbFileError(const char* text, bool isDamaged) : DbError(text), isDamaged(isDamaged) {}
  bool isDamaged;  // if false, the file may be intact, but cannot be read or written now
};

void Check(int code) {
  const char* text = connection ? sqlite3_errmsg(connection.get()) : sqlite3_errstr(code);
  switch (code & 0xFF) {
    case SQLITE_OK:
    case SQLITE_ROW:
    case SQLITE_DONE:
      return;
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB:
      throw DbFileError(text, true);
    case SQLITE_BUSY:
    case SQLITE_FULL:
    case SQLITE_IOERR:
    case SQLITE_CANTOPEN:
    case SQLITE_READONLY:
    case SQLITE_PERM:
      throw DbFileError(text, false);
    default:
      throw DbError(text);
  }
}

void ForgetTables() {
  prepared.clear();
  knownTables.clear();
}

bool IsInTransaction() { return connection && !sqlite3_get_autocommit(connection.get()); }
void Execute(const char* sql) { sqlite3_exec(connection.get(), sql, nullptr, nullptr, nullptr); }

void Disconnect() {
  ForgetTables();
  if (IsInTransaction()) Execute("commit");  // ends an open DbBatch
  if (connection) earlierChanges += sqlite3_total_changes(connection.get()) + 1;
  connection.reset();
}

std::int64_t CountChanges() {
  return earlierChanges + (connection ? sqlite3_total_changes(connection.get()) : 0);
}

class Statement {
 public:
  explicit Statement(const std::string& sql) : entry(prepared.extract(sql)) {
    if (!entry) {
      sqlite3_stmt* made = nullptr;
      Check(sqlite3_prepare_v2(connection.get(), sql.c_str(), -1, &made, nullptr));
      Prepared kept;
      kept.statement.reset(made);
      entry = prepared.extract(prepared.emplace(sql, std::move(kept)).first);
    }
    statement = entry.mapped().statement.get();
  }
  Statement(const Statement&) = delete;
  ~Statement() {
    if (sqlite3_reset(statement) != SQLITE_OK) return;
    sqlite3_clear_bindings(statement);
    prepared.insert(std::move(entry));
  }

  // `place` counts from 1. A string must stay valid until the statement is reset.
  void Bind(int place, std::int64_t value) { Check(sqlite3_bind_int64(statement, place, value)); }
  void Bind(int place, double value) { Check(sqlite3_bind_double(statement, place, value)); }
  void Bind(int place, const std::string& value) {
    Check(sqlite3_bind_text64(statement, place, value.data(), value.size(), SQLITE_STATIC,
                              SQLITE_UTF8));
  }
  void Bind(int place, const FieldDescription& field, const void* row);
  void BindAll(const std::vector<DbValue>& values) {
    int place = 0;
    for (const DbValue& value : values) {
      ++place;
      std::visit([&](const auto& v) { Bind(place, v); }, value);
    }
  }

  // Runs the statement up to its next row. Returns false if there are no more rows.
  bool Step() {
    const int code = sqlite3_step(statement);
    Check(code);
    return code == SQLITE_ROW;
  }
  void Run() {
    Step();
    Check(sqlite3_reset(statement));
  }

  std::int64_t GetInteger(int column) const { return sqlite3_column_int64(statement, column); }
  std::string_view GetText(int column) const {
    const void* text = sqlite3_column_text(statement, column);
    const auto size = static_cast<std::size_t>(sqlite3_column_bytes(statement, column));
    return text ? std::string_view(static_cast<const char*>(text), size) : std::string_view();
  }
  void Read(int column, const FieldDescription& field, void* row) const;
  const std::vector<const FieldDescription*>& FindColumns(const DbTable& table);

 private:
  decltype(prepared)::node_type entry;
  sqlite3_stmt* statement;
};

void Run(const std::string& sql) { Statement(sql).Step(); }

// Rolls back at the end of its scope unless committed. Inside a DbBatch, only the end of the batch
// writes to the file.
class Transaction {
 public:
  Transaction() { Run(isPart ? "savepoint part" : "begin immediate"); }
  Transaction(const Transaction&) = delete;
  ~Transaction() {
    if (!isCommitted && IsInTransaction()) {
      Execute(isPart ? "rollback to part; release part" : "rollback");
    }
  }
  void Commit() {
    Run(isPart ? "release part" : "commit");
    isCommitted = true;
  }

 private:
  const bool isPart = IsInTransaction();
  bool isCommitted = false;
};

// Returns the number that is added to the field's ticks when they are stored. Returns nothing if
// the field is not a time.
std::optional<std::int64_t> GetFirstTick(const FieldDescription& field) {
  if (field.type().kind != Kind::Opaque) return std::nullopt;
  if (*field.type().type == typeid(DbTime)) return TicksBefore1970.count();
  if (*field.type().type == typeid(DbTicks)) return 0;
  return std::nullopt;
}

// DbTime and DbTicks consist of their ticks only, so they can be copied as numbers.
static_assert(sizeof(DbTime) == sizeof(std::int64_t) && sizeof(DbTicks) == sizeof(std::int64_t));

// Returns the type of the field's column; null if the field is not stored.
const char* GetColumnType(const FieldDescription& field) {
  if (GetFirstTick(field)) return "integer";
  switch (field.type().kind) {
    case Kind::Bool:
    case Kind::Integer:
    case Kind::Enum:
      return "integer";
    case Kind::Real:
      return "real";
    case Kind::Text:
      return "text";
    default:
      return nullptr;
  }
}

void Statement::Bind(int place, const FieldDescription& field, const void* row) {
  const engine::TypeDescription& type = field.type();
  const void* value = field.get(const_cast<void*>(row));
  if (const auto first = GetFirstTick(field)) {
    std::int64_t ticks;
    std::memcpy(&ticks, value, sizeof(ticks));
    Bind(place, ticks + *first);
  } else if (type.kind == Kind::Text) {
    Bind(place, *static_cast<const std::string*>(value));
  } else if (type.kind == Kind::Real) {
    Bind(place, type.getReal(value));
  } else {
    Bind(place, type.getInteger(value));
  }
}

void Statement::Read(int column, const FieldDescription& field, void* row) const {
  const engine::TypeDescription& type = field.type();
  void* value = field.get(row);
  if (const auto first = GetFirstTick(field)) {
    const std::int64_t ticks = GetInteger(column) - *first;
    std::memcpy(value, &ticks, sizeof(ticks));
  } else if (type.kind == Kind::Text) {
    *static_cast<std::string*>(value) = GetText(column);
  } else if (type.kind == Kind::Real) {
    type.setReal(value, sqlite3_column_double(statement, column));
  } else {
    type.setInteger(value, GetInteger(column));
  }
}

const std::vector<const FieldDescription*>& Statement::FindColumns(const DbTable& table) {
  std::vector<const FieldDescription*>& columns = entry.mapped().columns;
  if (std::exchange(entry.mapped().table, &table) == &table) return columns;
  columns.clear();
  for (int i = 0; i < sqlite3_column_count(statement); ++i) {
    const std::string_view name = sqlite3_column_name(statement, i);
    const auto found = std::ranges::find(table.columns, name, &FieldDescription::name);
    columns.push_back(found == table.columns.end() ? nullptr : *found);
  }
  return columns;
}

std::string Quote(std::string_view name) { return fmt::format("\"{}\"", name); }

std::string Declare(const DbTable& table, const FieldDescription& column) {
  return fmt::format("{} {}{}", Quote(column.name), GetColumnType(column),
                     &column == table.primaryKey ? " primary key not null" : "");
}

// An index over several columns names them all: "RecvID,SendTime".
void CreateIndices(const DbTable& table) {
  for (const std::string_view columns : table.indexed) {
    const std::string name = fmt::format("{}_{}", table.type.name, columns);
    std::string quoted;
    for (const char c : Quote(columns)) quoted += c == ',' ? "\",\"" : std::string(1, c);
    Run(fmt::format("create index if not exists {} on {} ({})", Quote(name), table.name, quoted));
  }
}

std::string JoinColumns(const DbTable& table, std::string_view format) {
  std::string text;
  for (const FieldDescription* column : table.columns) {
    if (!text.empty()) text += ", ";
    text += fmt::format(fmt::runtime(format), column->name);
  }
  return text;
}

std::string DeleteByKey(const DbTable& table) {
  return "delete from " + table.name + table.whereKey;
}

void Connect(const char* path) {
  Disconnect();
  sqlite3* opened = nullptr;
  const int code = sqlite3_open(path, &opened);
  connection.reset(opened);
  Check(code);
}

void OpenFile() {
  Connect(file.c_str());
  const std::string key = GetFileKey(file, passPhrase);
  Check(sqlite3_key(connection.get(), key.data(), static_cast<int>(key.size())));
  // Writes do not wait for the disk, which would delay a frame. A crash of the game loses no
  // writes, and a crash of the machine at most the latest writes.
  for (const char* sql : {"select count(*) from sqlite_master", "pragma journal_mode = wal",
                          "pragma synchronous = normal"}) {
    Run(sql);
  }
}

void RenameDamagedFile() {
  Disconnect();
  const std::string path = file.string();
  for (const char* part : {"", "-journal", "-wal", "-shm"}) {
    const std::string aside = path + ".unreadable" + part;
    std::error_code missing;
    std::filesystem::remove_all(aside, missing);
    std::filesystem::rename(path + part, aside, missing);
  }
}

// Replaces a damaged file with a new one. If that fails, or if an intact file cannot be used now,
// keeps the database in memory until the next start.
void Recover(const DbFileError& failure) {
  engine::LogError(fmt::format("the player's database cannot be used: {}", failure.what()));
  if (failure.isDamaged) {
    RenameDamagedFile();
    try {
      return OpenFile();
    } catch (const DbFileError& second) {
      engine::LogError(fmt::format("cannot create a new one either: {}", second.what()));
    }
  }
  file.clear();
  Connect(":memory:");
}

// Runs the action. If the file fails, runs it once more in a new database.
template <class Action>
auto RunOrRecover(Action action) {
  try {
    return action();
  } catch (const DbFileError& failure) {
    if (file.empty()) throw;
    Recover(failure);
  }
  DB::Replaced.Raise();
  return action();
}

std::vector<std::string> ReadColumns(const DbTable& table) {
  if (!connection) return {};
  return RunOrRecover([&] {
    std::vector<std::string> names;
    Statement info(fmt::format("pragma table_info({})", table.name));
    while (info.Step()) names.emplace_back(info.GetText(1));
    return names;
  });
}

}  // namespace

DbBatch::DbBatch() : isOutermost(connection && !IsInTransaction()) {
  if (isOutermost) Execute("begin");
}
DbBatch::~DbBatch() {
  if (!isOutermost) return;
  // If this fails, all writes of the batch are lost. RunOrRecover then raises DB::Replaced, so that
  // the owners of the data know.
  engine::Guard("batch of writes", [] {
    RunOrRecover([] {
      if (IsInTransaction()) Run("commit");
    });
  });
}

DbTable::DbTable(const engine::TypeDescription& type, std::string_view primaryKey,
                 std::vector<std::string_view> indexed)
    : type(type),
      name(Quote(type.name)),
      primaryKey(type.FindField(primaryKey)),
      indexed(std::move(indexed)) {
  for (const FieldDescription& field : type.fields) {
    if (GetColumnType(field)) columns.push_back(&field);
  }
  if (std::ranges::count(columns, this->primaryKey) == 0) {
    throw std::logic_error(type.name + " has no stored field named " + std::string(primaryKey));
  }
  whereKey = fmt::format(" where {} = ?", Quote(primaryKey));
  selectByKey = fmt::format("select * from {}{}", name, whereKey);
}

void DB::New(const std::string& userId) {
  Disconnect();
  file.clear();
  const std::filesystem::path wanted = GetDatabaseFile(userId);
  if (wanted.empty()) {
    engine::LogError("no database is open: the user id is not a number");
    return;
  }
  file = wanted;
  passPhrase = GetPassPhrase(userId);
  // Adds missing permissions, which a restored backup may lack. If the path still is not a usable
  // file, renames it.
  using std::filesystem::perms;
  std::error_code missing;
  permissions(file, perms::owner_read | perms::owner_write, std::filesystem::perm_options::add,
              missing);
  if (!missing && (!is_regular_file(file) || access(file.c_str(), R_OK | W_OK) != 0))
    RenameDamagedFile();
  try {
    OpenFile();
  } catch (const DbFileError& failure) {
    Recover(failure);
  }
  Replaced.Raise();
}

bool DB::HasTable(const DbTable& table) {
  if (knownTables.contains(&table)) return true;
  if (ReadColumns(table).empty()) return false;
  knownTables.insert(&table);
  return true;
}

bool DB::EnsureTable(const DbTable& table) {
  if (!connection) return false;
  if (!HasTable(table)) Alter(table);
  return true;
}

void DB::Alter(const DbTable& table) {
  if (!connection) return;
  RunOrRecover([&] {
    const std::vector<std::string> present = ReadColumns(table);
    Transaction transaction;
    if (present.empty()) {
      std::string columns;
      for (const FieldDescription* column : table.columns) {
        if (!columns.empty()) columns += ", ";
        columns += Declare(table, *column);
      }
      Run(fmt::format("create table {} ({})", table.name, columns));
    } else {
      for (const FieldDescription* column : table.columns) {
        if (std::ranges::count(present, column->name) > 0) continue;
        Run(fmt::format("alter table {} add column {}", table.name, Declare(table, *column)));
      }
    }
    CreateIndices(table);
    transaction.Commit();
    ForgetTables();
  });
}

void DB::Write(const DbTable& table, Rows rows, Writing way) {
  RunOrRecover([&] {
    if (!EnsureTable(table)) return;
    Transaction transaction;
    if (way == Writing::ReplaceAll) Run("delete from " + table.name);
    // Deletes and inserts, because "insert or replace" is slower: for each row, it also saves
    // encrypted copies of the pages that it changes.
    std::optional<Statement> remove;
    if (way == Writing::InsertOrReplace) remove.emplace(DeleteByKey(table));
    Statement insert(fmt::format("insert into {} ({}) values ({})", table.name,
                                 JoinColumns(table, "\"{}\""), JoinColumns(table, "?")));
    for (std::size_t i = 0; i < rows.count; ++i) {
      const void* row = static_cast<const std::byte*>(rows.first) + i * rows.size;
      if (remove) {
        remove->Bind(1, *table.primaryKey, row);
        remove->Run();
      }
      int place = 0;
      for (const FieldDescription* column : table.columns) insert.Bind(++place, *column, row);
      insert.Run();
    }
    transaction.Commit();
  });
}

void DB::Update(const DbTable& table, const void* row) {
  RunOrRecover([&] {
    if (!HasTable(table)) return;
    Statement update(fmt::format("update {} set {}{}", table.name, JoinColumns(table, "\"{}\" = ?"),
                                 table.whereKey));
    int place = 0;
    for (const FieldDescription* column : table.columns) update.Bind(++place, *column, row);
    update.Bind(++place, *table.primaryKey, row);
    update.Run();
  });
}

void DB::DeleteRows(const DbTable& table, Rows rows) {
  RunOrRecover([&] {
    if (!HasTable(table)) return;
    Transaction transaction;
    Statement remove(DeleteByKey(table));
    for (std::size_t i = 0; i < rows.count; ++i) {
      remove.Bind(1, *table.primaryKey, static_cast<const std::byte*>(rows.first) + i * rows.size);
      remove.Run();
    }
    transaction.Commit();
  });
}

void DB::Select(const Selection& selection, const std::function<void*()>& append,
                std::optional<std::int64_t> limit) {
  const DbTable& table = *selection.table;
  RunOrRecover([&] {
    if (!HasTable(table)) return;
    const bool isByKey = selection.where == table.whereKey && selection.order.empty();
    Statement select(isByKey
                         ? table.selectByKey
                         : fmt::format("select * from {}{}{} limit {}", table.name, selection.where,
                                       selection.order, limit.value_or(selection.limit)));
    select.BindAll(selection.values);
    const std::vector<const FieldDescription*>& columns = select.FindColumns(table);
    while (select.Step()) {
      void* row = append();
      for (std::size_t i = 0; i < columns.size(); ++i) {
        if (columns[i]) select.Read(static_cast<int>(i), *columns[i], row);
      }
    }
  });
}

std::int64_t DB::Count(const Selection& selection) {
  return RunOrRecover([&] {
    if (!HasTable(*selection.table)) return std::int64_t{0};
    Statement count(
        fmt::format("select count(*) from {}{}", selection.table->name, selection.where));
    count.BindAll(selection.values);
    count.Step();
    return count.GetInteger(0);
  });
}

std::function<bool()> DB::Watch(std::function<bool()> question) {
  return [question = std::move(question), seen = std::int64_t{-1}, answer = false]() mutable {
    const std::int64_t now = CountChanges();
    if (now != seen) answer = question();
    seen = now;
    return answer;
  };
}

void DB::Delete(const Selection& selection) {
  RunOrRecover([&] {
    if (!HasTable(*selection.table)) return;
    Statement remove(fmt::format("delete from {}{}", selection.table->name, selection.where));
    remove.BindAll(selection.values);
    remove.Run();
  });
}

}  // namespace racer::net
