#pragma once

#include <functional>

#include "engine/task/task.h"
#include "ui/widgets/animated_button.h"

namespace racer::launch {

// One platform in the account panel.
class AccountItem : public engine::Component {
 public:
  // A linked platform cannot be clicked.
  void SetState(bool login, std::function<void()> onClick);
  void OnClick();

 private:
  // `state` is shown if the platform is linked, `arrow` if it is not.
  engine::Ref<engine::SceneObject> state, arrow;
  engine::Ref<ui::AnimatedButton> click;
  std::function<void()> action;

  BOOST_DESCRIBE_CLASS(AccountItem, (Component), (OnClick), (), (state, arrow, click))
};

// Shows which platforms are linked to the account, and links another platform when the player
// clicks it.
class AccountPanel : public engine::Component {
 public:
  // `refresh` is called after each new link.
  void Setup(std::function<void()> refresh) { onRefresh = std::move(refresh); }
  void UpdateView();
  // Whether the player can link any platform on this device.
  static bool HasPlatforms();

 private:
  void SetBindPlatform(AccountItem& item, int authType);
  engine::Task<> OnBindClick(int type);

  engine::Ref<AccountItem> facebook, googlePlay, appleId;
  std::function<void()> onRefresh;

  BOOST_DESCRIBE_CLASS(AccountPanel, (Component), (), (), (facebook, googlePlay, appleId))
};

}  // namespace racer::launch
