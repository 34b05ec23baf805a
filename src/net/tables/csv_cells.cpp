/*
 * Adds two cell types to the CSV reader by registering a parser for each during static
 * initialization.
 */
#include "net/tables/csv_cells.h"

#include "engine/text/utf8.h"

namespace racer::net {
namespace {

bool ParseCharacter(std::string_view text, CsvCharacter& value) {
  // Text left after the first character is an error, as is a character above 0xFFFF, which would
  // need two UTF-16 units.
  std::size_t end = 0;
  const char32_t character = engine::NextCharacter(text, end);
  if (end != text.size() || character > 0xFFFF) return false;
  value.unit = static_cast<char16_t>(character);
  return true;
}

// Digits with a sign, a point and commas between thousands; no exponent.
bool ParseDecimal(std::string_view text, CsvDecimal& value) {
  std::string digits(text);
  std::erase(digits, ',');
  // A sign counts only in front: "-1,234.50" gives -1234.50, while "1-2", "1.2.3" and "." are
  // refused.
  const std::size_t begin = digits.find_first_of("+-") == 0 ? 1 : 0;
  const bool isNumber = digits.find_first_not_of("0123456789.", begin) == digits.npos &&
                        std::ranges::count(digits, '.') <= 1 &&
                        digits.find_first_of("0123456789") != digits.npos;
  if (isNumber) value = CsvDecimal(digits);
  return isNumber;
}

const bool registered = CsvHelper::CustomConvert<CsvCharacter>(&ParseCharacter) &&
                        CsvHelper::CustomConvert<CsvDecimal>(&ParseDecimal);

}  // namespace
}  // namespace racer::net
