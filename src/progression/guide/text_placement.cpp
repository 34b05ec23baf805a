/*
 * Looks for a place where the text hides as little of the subjects as possible, while staying
 * between low and high. FindPlace() compares candidates by the result of GetHidden(), and IsFree()
 * tests one place with the same measure.
 */
#include "progression/guide/text_placement.h"

namespace racer::progression {

using engine::Rect;
using engine::Vector2;

Vector2 TextPlacement::FindPlace(Vector2 wanted) const {
  constexpr float Step = 20;
  const Vector2 start = glm::clamp(wanted, low, high);
  Vector2 best = start;
  // Pairs compare by hidden area first, so distance only decides between equally hidden places.
  std::pair least(GetHidden(start), 0.0f);  // hidden area, distance
  // Tries three columns from bottom to top in steps of 20.
  for (const float x : {start.x, low.x, high.x}) {
    for (Vector2 place(x, low.y); place.y <= high.y; place.y += Step) {
      const std::pair cost(GetHidden(place), glm::distance(place, start));
      // On a tie the earlier place stays, so a start that hides nothing is kept.
      if (cost >= least) continue;
      least = cost;
      best = place;
    }
  }
  return best;
}

bool TextPlacement::IsFree(Vector2 place) const {
  return glm::clamp(place, low, high) == place && GetHidden(place) == 0;
}

// Returns how much of the subjects is hidden, or would be if they were a little larger.
float TextPlacement::GetHidden(Vector2 place) const {
  constexpr float Gap = 24;
  const auto getShared = [](float one, float length, float other, float otherLength) {
    // Spans 0 to 100 and 110 to 200 give 100 - 110 + 24 = 14, so a gap below 24 counts as overlap.
    return std::min(one + length, other + otherLength) - std::max(one, other) + Gap;
  };
  float hidden = 0;
  for (const Rect& part : parts) {
    for (const Rect& subject : subjects) {
      const float width = getShared(place.x + part.x, part.width, subject.x, subject.width),
                  height = getShared(place.y + part.y, part.height, subject.y, subject.height);
      if (width > 0 && height > 0) hidden += width * height;
    }
  }
  return hidden;
}

}  // namespace racer::progression
