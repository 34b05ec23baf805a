#pragma once

#include <string_view>
#include <vector>

namespace racer::engine {

// A chord by name: "C", "Am", "G7", "Dm7", "Fmaj7", "Gsus", "Bdim".
class Chord {
 public:
  explicit Chord(std::string_view name);

  int GetRoot() const { return root; }  // semitones above C4
  // Semitones from the root to a step of the chord's scale. `step` is from 1 (the root) to 8 (an
  // octave above it).
  int GetInterval(int step) const;
  // All notes of the chord in semitones above C4, each in the octave where it is nearest to the key
  // `near`.
  std::vector<int> GetVoicing(int near) const;

 private:
  int root = 0;
  int third = 4, fifth = 7, seventh = 10;
  bool hasSeventh = false;
};

}  // namespace racer::engine
