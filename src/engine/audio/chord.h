#pragma once

#include <string_view>
#include <vector>

namespace racer::engine {

// "C", "Am", "G7", "Dm7", "Fmaj7", "Gsus", "Bdim".
class Chord {
 public:
  explicit Chord(std::string_view name);

  // The half-tones above C4 of its root, and from there to its steps 1 to 8.
  int GetRoot() const { return root; }
  int GetInterval(int step) const;
  // All its notes where a hand takes them that has just been there: as near to that key as
  // possible.
  std::vector<int> GetHand(int near) const;

 private:
  int root = 0;
  int third = 4, fifth = 7, seventh = 10;
  bool hasSeventh = false;
};

}  // namespace racer::engine
