#pragma once

#include <functional>
#include <memory>

#include "core/dialog/trouble_box.h"
#include "engine/base/object.h"
#include "engine/task/completion.h"
#include "race/flow/race_data.h"

namespace racer::race {

// A view that covers the wait for a race. Implemented by the match dialogs.
class IMatchView {
 public:
  virtual ~IMatchView() = default;
  virtual void ShowCancel(std::function<void()> onCancel) = 0;
  virtual void HideCancel(std::function<void()> onHide) = 0;
  virtual void CloseView() = 0;
  virtual engine::Completion<> CloseViewAsync() = 0;
};

// Says that there is no connection and offers to try again.
core::CommonMsgDialogCtx MakeRetryBox(std::function<void()> retry, std::function<void()> cancel,
                                      int order = core::CommonMsgDialogCtx::OrderAboveLoading);

// Shows the matching view that a race asks for.
class MatchLoading : public engine::Tracked {
 public:
  std::function<std::shared_ptr<race::GameData>()> GetGameData;

  void ShowLoading(MatchType matchType);
  // Offers the player to leave: in the view, or without one in a box, where he may also try again.
  void ShowCancel(std::function<void()> onCancel, std::function<void()> onRetry = {});
  void HideCancel(std::function<void()> onHide);
  void CloseLoading();
  engine::Completion<> CloseLoadingAsync();
  // Forgets the view without closing it.
  void Dispose();

 private:
  engine::Ref<IMatchView> matchView;
  core::TroubleBox cancelTip;
};

}  // namespace racer::race
