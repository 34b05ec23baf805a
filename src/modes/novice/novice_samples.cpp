/*
 * Opens the novice result dialog with made-up data, parsed from JSON along the same path as a
 * server message, so the dialog can be seen without a race.
 */
#include "core/dialog/samples.h"
#include "modes/novice/novice_complete_dialog.h"
#include "proto/message_json.h"
#include "race/units/game_core_manager.h"

namespace racer::modes {

RACER_SAMPLE(NoviceCompleteDialog) {
  // Matches the key "4" in allRankResult below, which gives the tracked unit rank 1.
  race::GameCoreManager::Instance().AthleteData.TrackedUnit = 4;
  pb::CommonPveFinishResp message;
  FromJson(R"({"battleTime": 58340, "allRankResult": {"4": {"rank": 1}},
               "changes": [{"itemId": 201, "itemCnt": 200}, {"itemId": 101, "itemCnt": 40},
                           {"itemId": 501, "itemCnt": 10}]})",
           message);
  auto result = std::make_shared<race::FinishResult>();
  race::FinishResultUtil::Parse(*result, message);
  core::Open<NoviceCompleteDialog>(
      NoviceCompleteCtx{{}, std::make_shared<race::RoomDetail>(), std::move(result)});
}

}  // namespace racer::modes
