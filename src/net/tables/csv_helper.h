#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/type_description.h"

namespace racer::net {

// A column whose name differs from that of its member.
struct CsvColumn {
  std::string_view name, member;
};

// Reads comma-separated tables into records with BOOST_DESCRIBE:
//
//   # comments
//   id,key
//   1,announcer_1
//
// The title line names the members. A cell in double quotes may contain commas and doubled quotes.
// A list is a single cell with elements separated by commas. A backslash escapes the next
// character. Each row must have a cell for every title; an empty one is read as zero, false or an
// empty string. Members can be numbers, strings, enums and lists of these. Other types need a
// CustomConvert, such as those in csv_cells.h, or keep their default.
//
// A record may list columns whose names differ from their members, and members that no table fills:
//   static constexpr CsvColumn WriteValue[] = {{"Pace (s)", "pace"}};
//   static constexpr std::string_view NonWriteValue[] = {"rank"};
class CsvHelper {
 public:
  // Throws if a row is too short or a cell does not fit its member.
  template <class T>
  static std::vector<T> ReadContent(std::string_view content, char note = '#') {
    std::deque<T> rows;  // a deque, so that the rows keep their addresses
    Marks marks;
    if constexpr (requires { T::WriteValue; }) marks.columns = T::WriteValue;
    if constexpr (requires { T::NonWriteValue; }) marks.skipped = T::NonWriteValue;
    Read(content, note, engine::TypeOf<T>(), marks,
         [&]() -> void* { return &rows.emplace_back(); });
    return {std::make_move_iterator(rows.begin()), std::make_move_iterator(rows.end())};
  }
  // Reads a file in any encoding that has a name, such as "GB18030". Throws if the file cannot be
  // read.
  template <class T>
  static std::vector<T> ReadFile(const std::filesystem::path& fullName,
                                 const std::string& encoding = "UTF-8", char note = '#') {
    return ReadContent<T>(ReadText(fullName, encoding), note);
  }

  // Registers how to read cells and list elements of type T. The function gets a trimmed text that
  // is never empty, and returns false if it is not a valid T.
  template <class T>
  static bool CustomConvert(bool (*parse)(std::string_view text, T& value)) {
    return CustomConvert(typeid(T), [parse](std::string_view text, void* value) {
      return parse(text, *static_cast<T*>(value));
    });
  }

  // Returns the cells of the comment lines above the title line, in the text that was read last.
  static std::vector<std::vector<std::string>> LastFileTitleNote();

 private:
  using Convert = std::function<bool(std::string_view text, void* value)>;
  struct Marks {
    std::span<const CsvColumn> columns;
    std::span<const std::string_view> skipped;
  };

  static bool CustomConvert(const std::type_info& type, Convert convert);
  static std::string ReadText(const std::filesystem::path& fullName, const std::string& encoding);
  static void Read(std::string_view content, char note, const engine::TypeDescription& type,
                   const Marks& marks, const std::function<void*()>& addRow);
};

}  // namespace racer::net
