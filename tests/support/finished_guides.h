#pragma once

#include <fmt/format.h>

#include "net/push/receive_push.h"

namespace racer::test {

// Marks all guides of the signed-in player as finished.
inline void FinishGuides() {
  constexpr int Last = 22;
  std::string guides;
  for (int guide = 1; guide <= Last; ++guide) {
    guides += fmt::format("{}\"{}\": 1", guides.empty() ? "" : ", ", guide);
  }
  net::ReceivePush("game.guide.sync", "{\"guideState\": {" + guides + "}}");
}

}  // namespace racer::test
