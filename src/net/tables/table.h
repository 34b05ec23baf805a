#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/find_value.h"
#include "engine/base/ordered_map.h"
#include "engine/data/asset_files.h"
#include "net/tables/binder.h"
#include "net/tables/csv_helper.h"

namespace racer::net {

// The folder below assets/ that tables read their first rows from.
struct TableSetter {
  static inline std::string Path = "tables";
};

// The rows of a comma-separated table by key. T is a record with BOOST_DESCRIBE and a method Key().
// A table starts with the rows of assets/tables/<name of T>.csv, if there are any:
//
//   if (const auto line = Table<BroadcastModel>::Ins()->GetModel(7)) Announce(line->key);
//
// Rows are shared, and stay valid when the table is updated.
template <class T>
class Table {
 public:
  using Row = std::shared_ptr<const T>;
  using Rows = std::vector<Row>;
  using Key = decltype(std::declval<const T&>().Key());

  // The only table of T. Null until Binder::Bind<Table<T>>().ToSingle() has been called.
  static std::shared_ptr<Table> Ins() { return Binder::GetInstance<Table>(); }

  Table() : Table(TableSetter::Path, engine::detail::TypeName(typeid(T))) {}
  // With an empty path, the table starts without rows.
  Table(const std::string& path, const std::string& name) {
    if (path.empty()) return;
    if (const auto text = engine::ReadAssetFile(path + "/" + name + ".csv")) UpdateTable(*text);
  }

  // Replaces all rows. If the text is not a valid table of T, throws and keeps the old rows.
  void UpdateTable(std::string_view textData) {
    Rows rows;
    for (T& row : CsvHelper::ReadContent<T>(textData)) {
      rows.push_back(std::make_shared<const T>(std::move(row)));
    }
    data = std::move(rows);
    RefreshList();
  }

  // Returns all rows, in the order of the CSV text.
  const Rows& GetData() const { return data; }
  // Null if no row has the key, or several do.
  Row GetModel(const Key& key) const { return engine::GetValue(key2T, key); }
  // Returns the rows with that key if there are several, otherwise null. The list may be changed;
  // the changes last until the next update.
  Rows* GetModelList(const Key& key) { return engine::FindValue(key2TList, key); }
  // Returns all rows with that key.
  Rows GetAllModel(const Key& key) const {
    if (const Row single = GetModel(key)) return {single};
    return engine::GetValue(key2TList, key);
  }
  // Returns all rows that the filter accepts. Rows with a unique key come first.
  Rows GetAllModel(const std::function<bool(const T&)>& filter = nullptr) const {
    Rows rows;
    const auto add = [&](const Row& row) {
      if (!filter || filter(*row)) rows.push_back(row);
    };
    for (const auto& [key, row] : key2T) add(row);
    for (const auto& [key, list] : key2TList) std::ranges::for_each(list, add);
    return rows;
  }

 private:
  void RefreshList() {
    key2T.clear();
    key2TList.clear();
    for (const Row& row : data) {
      const Key key = row->Key();
      const auto* const single = engine::FindValue(key2T, key);
      if (key2TList.contains(key)) {
        key2TList[key].push_back(row);
      } else if (!single) {
        key2T[key] = row;
      } else {
        key2TList[key] = {*single, row};
        key2T.erase(key);
      }
    }
  }

  Rows data;
  engine::OrderedMap<Key, Row> key2T;
  engine::OrderedMap<Key, Rows> key2TList;
};

}  // namespace racer::net
