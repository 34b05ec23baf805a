#pragma once

#include <boost/multiprecision/cpp_dec_float.hpp>

#include "net/tables/csv_helper.h"

// Kinds of cells for which the language has no type. Who includes this file may use them as members
// of his rows.
namespace racer::net {

// Exactly one UTF-16 unit.
struct CsvCharacter {
  char16_t unit = 0;
  friend bool operator==(CsvCharacter, CsvCharacter) = default;
};

// Prices and shares to the last digit.
using CsvDecimal = boost::multiprecision::number<boost::multiprecision::cpp_dec_float<28>>;

}  // namespace racer::net
