/*
 * Registers samples that open the gift box dialog with a chosen level and time since the last
 * claim.
 */
#include "core/dialog/samples.h"
#include "core/kits/time_kit.h"
#include "economy/gifts/gifts_screens.h"
#include "net/push/receive_push.h"

namespace racer::economy {
namespace {

void OpenGifts(int level, int secondsSinceClaim) {
  // Comes before opening, because the dialog reads the level and claim time in Show().
  net::ReceivePush("game.idle.v2.sync",
                   fmt::format(R"({{"idleLevel": {}, "claimTime": {}}})", level,
                               core::TimeKit::GetServerTime() - secondsSinceClaim));
  core::Open<OfflineResDialog>();
}

}  // namespace

RACER_SAMPLE(OfflineResDialog) { OpenGifts(3, 7500); }
RACER_SAMPLE(OfflineResDialog, Waiting) { OpenGifts(15, 600); }

}  // namespace racer::economy
