#pragma once

namespace racer::race {

// When whoever leads is seen from the front, with those at his heels behind him: soon when nobody
// else is in the picture, and never for the last steps alone.
class LeadWatch {
 public:
  // Metres before the next runner, negative behind the first, and metres to the finish line.
  bool Update(float lead, float left, float seconds) {
    constexpr float Alone = 2, NotInLast = 45;
    const float wait = isInFront ? 0.7f : lead > Alone ? 0.4f : 1.5f;
    const bool wants = lead > 0 && (isInFront || left > NotInLast);
    changing = wants == isInFront ? 0 : changing + seconds;
    if (changing >= wait) Reset(!isInFront);
    return isInFront;
  }
  void Reset(bool value = false) {
    isInFront = value;
    changing = 0;
  }

 private:
  bool isInFront = false;
  float changing = 0;  // seconds since it should be the other way
};

}  // namespace racer::race
