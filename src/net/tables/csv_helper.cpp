/*
 * Fills described row objects from CSV text. Read collects the comment lines above the header,
 * matches the header's names to fields, and then gets an object from addRow for each data line.
 * Each cell goes through SetMember to Convert and Parse, or to SetList, which converts element by
 * element. Converters registered with CustomConvert come before the built-in ones. The title notes
 * are shared by all reads, and each Read replaces them.
 */
#include "net/tables/csv_helper.h"

#include <unicode/unistr.h>

#include <algorithm>

#include "engine/base/log.h"
#include "engine/data/files.h"

namespace racer::net {
namespace {

using engine::FieldDescription;
using engine::Kind;
using engine::TypeDescription;
using Cells = std::vector<std::string>;

std::vector<Cells> titleNotes;

using CustomConverts =
    std::unordered_map<std::type_index, std::function<bool(std::string_view, void*)>>;
CustomConverts& GetCustomConverts() {
  // Created on first use, because other files register converters during static initialization,
  // whose order across files is not fixed.
  static CustomConverts converts;
  return converts;
}

// Gives at least one piece, even for empty text, and keeps empty ones: "a,,b" gives "a", "" and
// "b". The pieces point into the text, which must outlive them.
std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1)) {
    pieces.push_back(text.substr(0, end));
  }
  pieces.push_back(text);
  return pieces;
}

std::vector<std::string_view> SplitLines(std::string_view text) {
  std::vector<std::string_view> lines;
  while (!text.empty()) {
    const std::string_view line = text.substr(0, text.find_first_of("\r\n"));
    // Skipping empty lines makes "\r\n" count as one break, and lets IsComment call front() on
    // each line.
    if (!line.empty()) lines.push_back(line);
    // The last line may have no break after it, so the step must not pass the end of the text.
    text.remove_prefix(std::min(line.size() + 1, text.size()));
  }
  return lines;
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n\v\f";
  const std::size_t begin = text.find_first_not_of(blanks);
  if (begin == text.npos) return {};
  return text.substr(begin, text.find_last_not_of(blanks) - begin + 1);
}

// Removes each escape character and keeps the one after it. Throws if the text ends with one.
std::string Unescape(std::string_view text, char escape) {
  std::string plain;
  for (std::size_t i = 0; i < text.size(); ++i) plain += text[i] == escape ? text.at(++i) : text[i];
  return plain;
}

bool IsComment(std::string_view line, char note) {
  // The second test finds comments whose first cell is quoted, such as "#a,b" in quotes when the
  // note is #.
  return line.front() == note || (line.front() == '"' && line.at(1) == note);
}

Cells SplitRow(std::string_view line) {
  Cells cells;
  std::string quoted;
  bool isQuoted = false;
  // Splits at every comma and joins the pieces again while a quote is open. In 1,"a,b",2 the piece
  // "a opens the quote and b" closes it, so the cells are 1, then a,b, then 2.
  for (const std::string_view piece : Split(line, ',')) {
    if (!isQuoted && !piece.starts_with('"')) {
      cells.emplace_back(piece);
      continue;
    }
    if (isQuoted) quoted += ',';
    quoted += piece;
    // A doubled quote inside a cell adds two to the count, so it does not change whether the cell
    // is open.
    if (std::ranges::count(piece, '"') % 2 == 1) isQuoted = !isQuoted;
    if (isQuoted) continue;
    cells.push_back(Unescape(std::string_view(quoted).substr(1, quoted.size() - 2), '"'));
    quoted.clear();
  }
  return cells;
}

// A backslash before a comma keeps the comma in its element.
Cells SplitList(std::string_view cell) {
  Cells elements;
  std::string begun;
  for (std::string_view piece : Split(cell, ',')) {
    const bool goesOn = std::ranges::count(piece, '\\') % 2 == 1;
    if (goesOn) piece.remove_suffix(1);
    begun += piece;
    if (goesOn) {
      begun += ',';
    } else {
      elements.push_back(std::exchange(begun, {}));
    }
  }
  return elements;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
  // Changes only ASCII letters; the bytes of other UTF-8 characters must match exactly.
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [&](char x, char y) { return lower(x) == lower(y); });
}

bool ParseBool(std::string_view text, const TypeDescription& type, void* to) {
  const bool value = EqualsIgnoringCase(text, "true");
  // Writes even when the text is neither word; Convert passes a temporary value, so the row does
  // not see it.
  type.setInteger(to, value);
  return value || EqualsIgnoringCase(text, "false");
}

// Accepts a name, a number, or the names of several flags.
bool ParseEnum(std::string_view text, const TypeDescription& type, void* to) {
  std::int64_t value = 0;
  for (std::string_view name : Split(text, ',')) {
    name = Trim(name);
    const auto found = std::ranges::find_if(type.enumerators, [&](const engine::Enumerator& e) {
      return EqualsIgnoringCase(e.name, name);
    });
    std::int64_t number = 0;
    if (found != type.enumerators.end()) {
      number = found->value;
    } else if (!engine::ParseText(name, number)) {
      return false;
    }
    // Flags are combined bit by bit: names with the values 1 and 4 give 5.
    value |= number;
  }
  type.setInteger(to, value);
  return true;
}

bool ParseReal(std::string_view text, const TypeDescription& type, void* to) {
  std::string digits(text);
  std::erase(digits, ',');  // thousands separators
  return type.parse(to, digits);
}

bool Parse(std::string_view text, const TypeDescription& type, void* to) {
  // Looked up first, so a registered converter also replaces the built-in conversion of its type.
  const auto custom = GetCustomConverts().find(*type.type);
  if (custom != GetCustomConverts().end()) return custom->second(text, to);
  switch (type.kind) {
    case Kind::Bool:
      return ParseBool(text, type, to);
    case Kind::Enum:
      return ParseEnum(text, type, to);
    case Kind::Real:
      return ParseReal(text, type, to);
    default:
      return type.parse(to, text);
  }
}

// SetMember and SetList ask this before they call Convert, so only Integer and Text reach the
// default case of Parse. A new kind has to be handled in both places.
bool CanConvert(const TypeDescription& type) {
  return GetCustomConverts().contains(*type.type) || type.kind == Kind::Bool ||
         type.kind == Kind::Integer || type.kind == Kind::Real || type.kind == Kind::Text ||
         type.kind == Kind::Enum;
}

void Convert(std::string_view text, const TypeDescription& type, void* to) {
  // Parsing into a temporary leaves the target unchanged on failure. Empty text is not parsed: the
  // target gets the newly created value.
  const std::unique_ptr<void, void (*)(void*)> value(type.create(), type.destroy);
  if (!text.empty() && !Parse(text, type, value.get())) {
    throw std::invalid_argument(fmt::format("\"{}\" is not a valid {}", text, type.name));
  }
  type.copy(to, value.get());
}

// A bad element is logged and keeps the value that append gave it, so the later ones keep their
// positions. A bad plain cell, in contrast, ends the whole Read. An empty cell gives a list with
// one element.
void SetList(std::string_view cell, const TypeDescription& type, void* list) {
  const TypeDescription& element = type.element();
  type.clear(list);
  for (const std::string& text : SplitList(cell)) {
    void* added = type.append(list);
    if (!CanConvert(element)) continue;
    try {
      Convert(Trim(text), element, added);
    } catch (const std::invalid_argument& failure) {
      engine::LogError(fmt::format("{}\n{}\n{}", element.name, Trim(text), failure.what()));
    }
  }
}

void SetMember(std::string_view cell, const FieldDescription& field, void* row) {
  const TypeDescription& type = field.type();
  if (CanConvert(type)) {
    // The unescaped string lives until the end of this statement, which is as long as the trimmed
    // view needs it.
    Convert(Trim(Unescape(cell, '\\')), type, field.get(row));
  } else if (type.kind == Kind::List) {
    // Lists get the raw cell, since SplitList needs the backslashes to tell which commas separate.
    // Members of other kinds are left as they are.
    SetList(cell, type, field.get(row));
  }
}

}  // namespace

std::vector<Cells> CsvHelper::LastFileTitleNote() { return titleNotes; }

bool CsvHelper::CustomConvert(const std::type_info& type, Convert convert) {
  GetCustomConverts()[type] = std::move(convert);
  // The result lets a registration initialize a constant, and lets several be chained with &&.
  return true;
}

std::string CsvHelper::ReadText(const std::filesystem::path& fullName,
                                const std::string& encoding) {
  const std::optional<std::string> bytes = engine::ReadFile(fullName);
  if (!bytes) throw std::runtime_error(fullName.string() + " cannot be read");
  std::string text;
  // Decodes the bytes from the given encoding to UTF-16, and then writes them as UTF-8, which Read
  // expects.
  icu::UnicodeString(bytes->data(), static_cast<std::int32_t>(bytes->size()), encoding.c_str())
      .toUTF8String(text);
  return text;
}

void CsvHelper::Read(std::string_view content, char note, const TypeDescription& type,
                     const Marks& marks, const std::function<void*()>& addRow) {
  constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
  // Otherwise the mark would stick to the first line and hide a comment or spoil the first
  // column's name.
  if (content.starts_with(byteOrderMark)) content.remove_prefix(byteOrderMark.size());
  std::vector<std::string_view> lines = SplitLines(content);
  titleNotes.clear();
  auto line = lines.begin();
  for (; line != lines.end() && IsComment(*line, note); ++line)
    titleNotes.push_back(SplitRow(*line));
  if (line == lines.end()) throw std::out_of_range("a table without a header row");

  std::vector<const FieldDescription*> columns;
  for (const std::string_view name : Split(Trim(*line++), ',')) {
    const auto marked = std::ranges::find(marks.columns, name, &CsvColumn::name);
    const auto* field = type.FindField(marked == marks.columns.end() ? name : marked->member);
    const bool isSkipped = field && std::ranges::count(marks.skipped, field->name) > 0;
    // Unknown and skipped columns keep a null entry, so that the index of a column still matches
    // that of its cell.
    columns.push_back(isSkipped ? nullptr : field);
  }
  for (; line != lines.end(); ++line) {
    if (IsComment(*line, note)) continue;
    const Cells cells = SplitRow(*line);
    const auto number = 1 + std::count(content.data(), line->data(), '\n');
    // Checked before addRow, so a short line adds no row. Extra cells are ignored.
    if (cells.size() < columns.size()) {
      throw std::out_of_range(fmt::format("a row with too few cells in line {}", number));
    }
    // The row exists before its cells are converted; if one fails, the caller still has the partly
    // filled row.
    void* row = addRow();
    try {
      for (std::size_t i = 0; i < columns.size(); ++i) {
        if (columns[i]) SetMember(cells[i], *columns[i], row);
      }
    } catch (const std::invalid_argument& mistake) {
      throw std::invalid_argument(fmt::format("{} in line {}", mistake.what(), number));
    }
  }
}

}  // namespace racer::net
