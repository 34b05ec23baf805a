#pragma once

#include <string>
#include <vector>

#include "core/dialog/dialog.h"
#include "core/items/reward_data.h"
#include "race/flow/match_loading.h"

// The views shown during matchmaking. Each ShowDialog returns null if the view cannot be opened.
namespace racer::race {

// Base of the matching views. ShowCancel shows the cancel button.
template <class Context>
class MatchDialogBase : public core::Dialog<Context>, public IMatchView {
 public:
  void Show() override {
    core::Dialog<Context>::Show();
    cancelBtn->SetActive(false);
  }
  void ShowCancel(std::function<void()> onCancel) override {
    onCancelClick = std::move(onCancel);
    cancelBtn->SetActive(true);
  }
  void HideCancel(std::function<void()> onHide) override {
    cancelBtn->SetActive(false);
    if (onHide) onHide();
  }
  void CloseView() override { this->Close(); }
  bool DelaysRewards() const override { return true; }
  bool HandleBackEvent() override {
    if (cancelBtn->IsActive()) OnCancelClick();
    return true;
  }
  engine::Completion<> CloseViewAsync() override {
    this->Close();
    engine::Completion<> closed;
    closed.Set();
    return closed;
  }
  void OnCancelClick() {
    // Copies the action, because it closes this dialog.
    if (const auto action = onCancelClick) action();
  }

 protected:
  engine::Ref<engine::SceneObject> cancelBtn;
  std::function<void()> onCancelClick;

 private:
  BOOST_DESCRIBE_CLASS(MatchDialogBase, (core::Dialog<Context>), (OnCancelClick), (cancelBtn), ())
};

struct StartNowMatchContext : core::DialogContext {};

// For races that start at once. Slowly zooms out from the athlete on show.
class StartNowMatchDialog : public MatchDialogBase<StartNowMatchContext> {
 public:
  static IMatchView* ShowDialog();

  void Show() override;

 protected:
  void ShowAppearance() override {}

 private:
  BOOST_DESCRIBE_CLASS(StartNowMatchDialog, (MatchDialogBase<StartNowMatchContext>), (), (), ())
};

// A mode's list of players who have joined, inside the WaitingMatchDialog.
class IMatchingPanel {
 public:
  virtual ~IMatchingPanel() = default;
  virtual void Show(const std::vector<std::string>& tips,
                    const std::vector<core::RewardData>& selectItems) = 0;
};

struct WaitingMatchContext : core::DialogContext {
  std::vector<std::string> Tips;
  std::vector<core::RewardData> SelectItems;
};

class WaitingMatchDialog : public MatchDialogBase<WaitingMatchContext> {
 public:
  static IMatchView* ShowDialog(std::vector<std::string> tips,
                                std::vector<core::RewardData> selectItems);

  void Show() override;

 private:
  BOOST_DESCRIBE_CLASS(WaitingMatchDialog, (MatchDialogBase<WaitingMatchContext>), (), (), ())
};

struct CloudMatchContext : core::DialogContext {
  bool CloudImmediately = false;
};

// Moves the camera from the athlete on show into the clouds, which hide the loading.
class CloudMatchDialog : public MatchDialogBase<CloudMatchContext> {
 public:
  static IMatchView* ShowDialog(bool cloudImmediately);

  void Show() override;
  engine::Completion<> CloseViewAsync() override;

 protected:
  void OnClosed() override;
  void SetCanvas() override;
  void ShowAppearance() override {}

 private:
  static constexpr float cameraMoveTime = 0.5f, cloudMoveTime = 0.4f, animalMoveTime = 0.2f;

  void PlayEnterAnim();

  engine::Tween animSeq;

  BOOST_DESCRIBE_CLASS(CloudMatchDialog, (MatchDialogBase<CloudMatchContext>), (), (), ())
};

}  // namespace racer::race
