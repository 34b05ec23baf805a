#include "race/flow/match_loading.h"

#include "core/dialog/common_msg_dialog.h"
#include "engine/data/localisation.h"
#include "race/flow/match_dialogs.h"

namespace racer::race {

void MatchLoading::ShowLoading(MatchType matchType) {
  switch (matchType) {
    case MatchType::StartNow:
      matchView = StartNowMatchDialog::ShowDialog();
      break;
    case MatchType::WaitingMatch: {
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

void MatchLoading::ShowCancel(std::function<void()> onCancel) {
  if (matchView) {
    matchView->ShowCancel(std::move(onCancel));
  } else {
    ShowCancelTip(std::move(onCancel));
  }
}

void MatchLoading::ShowCancelTip(std::function<void()> onCancel) {
  core::CommonMsgDialogCtx ctx;
  ctx.Title = engine::Localise("label_connect_error");
  ctx.Msg = engine::Localise("info_connect_error");
  ctx.BtnTxtPositive = engine::Localise("label_confirm");
  ctx.PositiveAction = std::move(onCancel);
  ctx.SortingOrder = core::CommonMsgDialogCtx::OrderAboveLoading;
  core::Open<core::CommonMsgDialog>(std::move(ctx));
}

void MatchLoading::HideCancel(std::function<void()> onHide) {
  if (matchView) matchView->HideCancel(std::move(onHide));
}

void MatchLoading::CloseLoading() {
  if (matchView) matchView->CloseView();
}

engine::Completion<> MatchLoading::CloseLoadingAsync() {
  if (matchView) return matchView->CloseViewAsync();
  engine::Completion<> done;
  done.Set();
  return done;
}

void MatchLoading::Dispose() { matchView = nullptr; }

}  // namespace racer::race
