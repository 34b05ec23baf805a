/*
 * Turns a numeric grade into its text.
 */
#include "home/lobby/train_manager.h"

#include <array>

namespace racer::home {

std::string_view TrainManager::GetScoreLevelTextValue(AnimalScoreType score) {
  constexpr std::array<std::string_view, 17> names{
      "G", "G+", "F", "F+", "E", "E+", "D", "D+", "C", "C+", "B", "B+", "A", "A+", "S", "S+", "SS"};
  // Grades count from 1, the array from 0: 17 reads names[16], "SS", while 0 and 18 are outside.
  return score >= 1 && score <= std::ssize(names) ? names[score - 1] : std::string_view();
}

}  // namespace racer::home
