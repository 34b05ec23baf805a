/*
 * Compares the results of FormatWith and Format with expected texts. A table runs single arguments
 * through number patterns, and a second test covers how placeholders and braces in whole texts are
 * treated.
 */
#include "engine/data/format.h"

#include <gtest/gtest.h>

namespace racer::engine {
namespace {

TEST(Format, AppliesNumberPatterns) {
  struct Case {
    const char* format;
    FormatArgument argument;
    const char* expected;
  };
  // Halves are rounded away from zero by the decimal digits: 2.675 is stored slightly below that
  // value but still gives 2.68. A result that rounds to zero loses its minus sign, and "#" shows
  // no digit for a zero, so that 0 becomes an empty text.
  for (const Case& c : std::initializer_list<Case>{
           {"{0}", 0, "0"},
           {"{0}", -1234567, "-1234567"},
           {"{0}", std::numeric_limits<std::int64_t>::min(), "-9223372036854775808"},
           {"{0}", 12.5, "12.5"},
           {"{0}", 33.333f, "33.333"},
           {"{0}", 0.1 + 0.2, "0.3"},
           {"{0}", 1e20, "100000000000000000000"},
           {"{0}", 0.00002, "0.00002"},
           {"{0}", "x", "x"},
           {"{0:00}", 7, "07"},
           {"{0:00}", 123, "123"},
           {"{0:00}", -7, "-07"},
           {"{0:0}", 2.5, "3"},
           {"{0:0.##}", 12.0, "12"},
           {"{0:0.##}", 0.125, "0.13"},
           {"{0:0.##}", 2.675, "2.68"},
           {"{0:0.##}", -0.001, "0"},
           {"{0:0.#K}", 99.96, "100K"},
           {"{0:#.##}", 0.5, ".5"},
           {"{0:#.##}", 0, ""},
           {"{0:.00}", 0.5, ".50"},
           {"{0:#,0}", 1234567, "1,234,567"},
           {"{0:#,0}", 0, "0"},
           {"{0:#,0}", -123, "-123"},
           {"{0:f2}", 9.995, "10.00"},
           {"{0:F0}", 0.5, "1"},
           {"{0:f1}", 0.04f, "0.0"},
           {"{0:D3}", 7, "007"},
           {"{0:N0}", 12345.6, "12,346"},
           {"{0:P2}", 0.5, "50.00 %"},
           {"{0:P0}", 12.345, "1,235 %"},
           {"{0:0%}", 0.257, "26%"},
           {"{0:0.00}", std::nan(""), "NaN"},
       }) {
    EXPECT_EQ(FormatWith(c.format, {&c.argument, 1}), c.expected) << c.format;
  }
}

TEST(Format, ArgumentsAreNotParsedAndStrayBracesStay) {
  EXPECT_EQ(Format("{0:0}'{1:00}''{2:00}", 1, 2, 3), "1'02''03");
  // Arguments are inserted in a single pass. The "{1}" that replaces {0} is not replaced in turn.
  EXPECT_EQ(Format("{1}{0}{1}", "{1}", "{0:00}"), "{0:00}{1}{0:00}");
  // Doubled opening braces give one, and a placeholder without a matching argument stays as
  // written.
  EXPECT_EQ(Format("{{0}} {0} {1} {x} {-1} } { {0", 5), "{0} 5 {1} {x} {-1} } { {0");
  EXPECT_EQ(Format("{0}"), "{0}");
}

}  // namespace
}  // namespace racer::engine
