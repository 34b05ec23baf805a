/*
 * Splits text into rows of cells in one pass, with both functions shortening the same string view
 * from the front. ReadCsv skips line breaks and separators, and TakeCell consumes what lies
 * between them.
 */
#include "engine/data/csv.h"

namespace racer::engine {
namespace {

// Removes the first cell from the text and returns it. The separator or line break stays.
std::string TakeCell(std::string_view& text, char separator) {
  std::string cell;
  bool isQuoted = false;
  std::size_t i = 0;
  for (; i < text.size(); ++i) {
    const char c = text[i];
    // A quote opens quoting only while the cell is still empty, so a"b stays as it is. Inside
    // quotes, "" yields one quote.
    if (c == '"' && (isQuoted || cell.empty())) {
      if (isQuoted && text.substr(i + 1).starts_with('"')) {
        cell += text[++i];
      } else {
        isQuoted = !isQuoted;
      }
    } else if (!isQuoted && (c == separator || c == '\n' || c == '\r')) {
      break;
    } else {
      cell += c;
    }
  }
  text.remove_prefix(i);
  return cell;
}

}  // namespace

std::vector<std::vector<std::string>> ReadCsv(std::string_view text, char separator) {
  constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
  if (text.starts_with(byteOrderMark)) text.remove_prefix(byteOrderMark.size());
  std::vector<std::vector<std::string>> rows;
  while (!text.empty()) {
    if (text.front() == '\n' || text.front() == '\r') {
      text.remove_prefix(1);
      continue;
    }
    std::vector<std::string>& row = rows.emplace_back();
    row.push_back(TakeCell(text, separator));
    // A separator at the end of a line adds an empty cell: "a," gives "a" and "".
    while (text.starts_with(separator)) {
      text.remove_prefix(1);
      row.push_back(TakeCell(text, separator));
    }
  }
  return rows;
}

}  // namespace racer::engine
