#pragma once

#include <functional>
#include <memory>

#include "core/dialog/problem_box.h"
#include "engine/base/object.h"
#include "engine/task/completion.h"
#include "race/flow/race_data.h"

namespace racer::race {

// A view shown during matchmaking. Implemented by the match dialogs.
class IMatchView {
 public:
  virtual ~IMatchView() = default;
  virtual void ShowCancel(std::function<void()> onCancel) = 0;
  virtual void HideCancel(std::function<void()> onHide) = 0;
  virtual void CloseView() = 0;
  virtual engine::Completion<> CloseViewAsync() = 0;
};

// The message box for a lost connection, with a retry button.
core::CommonMsgDialogCtx MakeRetryBox(std::function<void()> retry, std::function<void()> cancel,
                                      int order = core::CommonMsgDialogCtx::OrderAboveLoading);

// Opens and closes the matching view of a race.
class MatchLoading : public engine::Tracked {
 public:
  std::function<std::shared_ptr<race::GameData>()> GetGameData;

  void ShowLoading(MatchType matchType);
  // Lets the player cancel, either in the view or, if there is none, in a message box with a retry
  // button.
  void ShowCancel(std::function<void()> onCancel, std::function<void()> onRetry = {});
  void HideCancel(std::function<void()> onHide);
  void CloseLoading();
  engine::Completion<> CloseLoadingAsync();
  // Hides the cancel button, and forgets the view without closing it.
  void Dispose();

 private:
  engine::Ref<IMatchView> matchView;
  core::ProblemBox cancelTip;
};

}  // namespace racer::race
