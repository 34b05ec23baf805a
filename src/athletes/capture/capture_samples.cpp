/*
 * Registers samples that open the capture dialogs with prepared data. Some feed the services
 * through simulated server pushes, one writes a pool straight into the capture service, and one
 * passes everything in the dialog's context. The data is in place before the dialog opens, except
 * for the draw in the rolling sample, which is pushed to a dialog that is already open.
 */
#include "athletes/capture/athlete_capture.h"
#include "athletes/capture/capture_screens.h"
#include "core/dialog/samples.h"
#include "core/services/context.h"
#include "economy/resources/resources_screens.h"
#include "net/push/receive_push.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/sample_roster.h"

namespace racer::athletes {
namespace {

void SetTokens(int count) {
  // Doubled braces are literal braces to fmt. A count of 12 gives {"currencyBalance": {"1301": 12,
  // "901": 320}}.
  net::ReceivePush("game.item.sync",
                   fmt::format(R"({{"currencyBalance": {{"1301": {}, "901": 320}}}})", count));
}

}  // namespace

RACER_SAMPLE(CaptureGachaDialog) {
  SetTokens(12);
  core::Open<CaptureGachaDialog>(CaptureGachaCtx{});
}
RACER_SAMPLE(CaptureGachaDialog, NoTokens) {
  SetTokens(0);
  core::Open<CaptureGachaDialog>(CaptureGachaCtx{});
}

// Dispenses ten athletes from the roster.
RACER_SAMPLE(CaptureGachaDialog, Rolling) {
  // The roster must be filled first, because the loop below takes its item IDs from it.
  roster::FillSampleRoster();
  core::Open<CaptureGachaDialog>(CaptureGachaCtx{});
  std::string changes;
  for (const auto& [id, athlete] : core::Context::Services<roster::Athlete>().AthleteInfoDict) {
    changes += fmt::format(R"({}{{"itemId": {}, "itemCnt": 1}})", changes.empty() ? "" : ", ", id);
    // Each entry contains one opening brace, so counting braces counts entries. A roster with
    // fewer than ten athletes sends them all.
    if (std::ranges::count(changes, '{') == 10) break;
  }
  net::ReceivePush("game.item.change",
                   fmt::format(R"({{"rewardType": 1, "changes": [{}]}})", changes));
}

RACER_OPENING_TIME(CaptureRandomDialog, 7);
RACER_SAMPLE(CaptureRandomDialog) {
  SetTokens(12);
  core::Open<CaptureRandomDialog>();
}
RACER_OPENING_TIME(CaptureDialog, 7);
RACER_SAMPLE(CaptureDialog) {
  CapturePoolData pool{.CurLuckyValue = 64, .MaxLuckyValue = 100};
  for (const std::int32_t model : {102, 202, 402, 502, 702, 802, 1002, 1302, 1402, 1902}) {
    CaptureData& animal = pool.AnimalList.emplace_back();
    animal.Id = model;
    animal.BasicInfo.ModelId = model;
    // Assigned last, so that the entry carries the ID and the model set above.
    pool.AnimalDict[model] = animal;
  }
  core::Context::Services<AthleteCapture>().CaptureByFixed.CapturePoolData = pool;
  core::Open<CaptureDialog>();
}
RACER_SAMPLE(CaptureGachaRateDialog) { core::Open<CaptureGachaRateDialog>(); }

// A wrapping opens and reveals a new athlete.
RACER_SAMPLE(ResDetailDialog, Capsule) {
  using namespace economy;
  ResDetailCtx ctx;
  ctx.RewardData = {1002, 1};
  ctx.RewardDataList = {ctx.RewardData, {202, 1}};
  ctx.WrappingPrefab = "capture/GachaWrapping4";
  ctx.ShowSkip = true;
  core::Open<ResDetailDialog>(std::move(ctx));
}

}  // namespace racer::athletes
