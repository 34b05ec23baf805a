#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/type_description.h"

namespace racer::net {

// Reads comma-separated tables into described records:
//
//   # comments
//   id,key
//   1,announcer_1
//
// The title line names the members. A cell in double quotes may hold commas and doubled quotes; a
// list stands in one cell, its elements parted by commas. A backslash takes the next character as
// it is. Each row must have a cell for every title; an empty one counts as zero, false or no text.
// Members of other kinds than numbers, texts, enumerations and lists of them keep their default.
class CsvHelper {
 public:
  // Throws when a row is too short or a cell does not fit its member.
  template <class T>
  static std::vector<T> ReadContent(std::string_view content, char note = '#') {
    std::deque<T> rows;  // a row must stay in its place while it is filled
    Read(content, note, engine::TypeOf<T>(), [&]() -> void* { return &rows.emplace_back(); });
    return {std::make_move_iterator(rows.begin()), std::make_move_iterator(rows.end())};
  }

  // The cells of the comment lines before the title of the text that was read last.
  static std::vector<std::vector<std::string>> LastFileTitleNote();

 private:
  static void Read(std::string_view content, char note, const engine::TypeDescription& type,
                   const std::function<void*()>& addRow);
};

}  // namespace racer::net
