#pragma once

#include <boost/multiprecision/cpp_dec_float.hpp>

#include "net/tables/csv_helper.h"

// Types for table cells that hold a UTF-16 character or an exact decimal number. Include this file
// to use them for the members of your rows.
namespace racer::net {

// Exactly one UTF-16 unit.
struct CsvCharacter {
  char16_t unit = 0;
  friend bool operator==(CsvCharacter, CsvCharacter) = default;
};

// Exact decimal numbers, such as prices.
using CsvDecimal = boost::multiprecision::number<boost::multiprecision::cpp_dec_float<28>>;

}  // namespace racer::net
