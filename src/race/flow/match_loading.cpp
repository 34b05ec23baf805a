/*
 * Opens the matching view that fits a race's match type and passes the race flow's calls on to it.
 * ShowLoading has to come first, because the other calls go to the view it stored. If there is
 * none, canceling goes through a message box and closing has nothing to wait for.
 */
#include "race/flow/match_loading.h"

#include "engine/data/localisation.h"
#include "race/flow/match_dialogs.h"

namespace racer::race {

core::CommonMsgDialogCtx MakeRetryBox(std::function<void()> retry, std::function<void()> cancel,
                                      int order) {
  core::CommonMsgDialogCtx ctx;
  ctx.Title = engine::Localise("label_connect_error");
  ctx.Msg = engine::Localise("info_connect_error");
  ctx.BtnTxtPositive = engine::Localise("button_retry");
  ctx.BtnTxtNegative = engine::Localise("label_cancel");
  ctx.PositiveAction = std::move(retry);
  ctx.NegativeAction = std::move(cancel);
  ctx.SortingOrder = order;
  return ctx;
}

void MatchLoading::ShowLoading(MatchType matchType) {
  switch (matchType) {
    case MatchType::StartNow:
      matchView = StartNowMatchDialog::ShowDialog();
      break;
    case MatchType::WaitingMatch: {
      // Only this type reads the game data, so GetGameData must be set and return a race by now.
      const auto data = GetGameData();
      matchView = WaitingMatchDialog::ShowDialog(data->MatchTips, data->SelectItems);
      break;
    }
    case MatchType::CloudMatch:
    case MatchType::CloudMatchImmediately:
      matchView = CloudMatchDialog::ShowDialog(matchType == MatchType::CloudMatchImmediately);
      break;
    case MatchType::None:
      break;
  }
}

void MatchLoading::ShowCancel(std::function<void()> onCancel, std::function<void()> onRetry) {
  if (matchView) return matchView->ShowCancel(std::move(onCancel));
  // The condition never ends the box by itself; HideCancel does.
  cancelTip.Begin(MakeRetryBox(std::move(onRetry), std::move(onCancel)), [] { return true; });
}

void MatchLoading::HideCancel(std::function<void()> onHide) {
  // Ends the box even if a view exists. The onHide action runs only through a view; without one it
  // is dropped.
  cancelTip.End();
  if (matchView) matchView->HideCancel(std::move(onHide));
}

void MatchLoading::CloseLoading() {
  if (matchView) matchView->CloseView();
}

engine::Completion<> MatchLoading::CloseLoadingAsync() {
  if (matchView) return matchView->CloseViewAsync();
  // Returns a completion that is already set, so that a caller awaiting it goes straight on.
  engine::Completion<> done;
  done.Set();
  return done;
}

void MatchLoading::Dispose() {
  HideCancel({});
  matchView = nullptr;
}

}  // namespace racer::race
