#pragma once

#include <string>
#include <vector>

#include "core/dialog/dialog.h"
#include "core/items/reward_data.h"
#include "race/flow/match_loading.h"

// The views that cover the wait for a race. Each ShowDialog returns null when it cannot be opened.
namespace racer::race {

// The player can leave once the race flow offers it.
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
  bool HoldsGains() const override { return true; }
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
    // The action closes this dialog.
    if (const auto action = onCancelClick) action();
  }

 protected:
  engine::Ref<engine::SceneObject> cancelBtn;
  std::function<void()> onCancelClick;

 private:
  BOOST_DESCRIBE_CLASS(MatchDialogBase, (core::Dialog<Context>), (OnCancelClick), (cancelBtn), ())
};

struct StartNowMatchContext : core::DialogContext {};

// For races that begin at once: slowly draws away from the athlete on show.
class StartNowMatchDialog : public MatchDialogBase<StartNowMatchContext> {
 public:
  static IMatchView* ShowDialog();

  void Show() override;

 protected:
  void ShowAppearance() override {}

 private:
  BOOST_DESCRIBE_CLASS(StartNowMatchDialog, (MatchDialogBase<StartNowMatchContext>), (), (), ())
};

// What a mode shows of the players who gather: a component below the waiting view.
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

// Leads from the athlete on show up into the clouds, behind which the race is loaded.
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
