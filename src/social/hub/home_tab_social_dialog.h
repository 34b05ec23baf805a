#pragma once

#include "social/clan/clan_hall.h"
#include "ui/home/home_panel.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::social {

enum class SocialTabType { None = 0, ClanPage = 1, FriendsPage = 2, ChatPanel = 3 };

// The clan tab: the player's clan, or clans to join.
class HomeTabSocialClanView : public engine::Component {
 public:
  void Show();
  void Hide();
  void OnCreated() override;

 private:
  void UpdateView();
  void OnGroupAdded(const LocalGroup& group);
  void OnGroupDeleted(const LocalGroup& group);

  engine::Ref<ClanHallWithinV2> clanHallWithin;
  engine::Ref<ClanHallOutside> clanHallOutside;
  engine::Ref<engine::CanvasGroup> confetti;  // shown when the player joins a clan

  BOOST_DESCRIBE_CLASS(HomeTabSocialClanView, (Component), (Show, Hide), (),
                       (clanHallWithin, clanHallOutside, confetti))
};

// The social hub, a tab of the home with clan, friends and chats. Locked for new players.
class HomeTabSocialDialog : public ui::HomePanelBase {
 public:
  // Shows the clan page first. If the player returns from a screen that hid the home, the current
  // page stays open.
  void Open() override;
  void Close() override { isAway = true; }
  void SelectTab(SocialTabType tabType);
  void ScrollTo(std::int32_t tab) override { SelectTab(static_cast<SocialTabType>(tab)); }

 private:
  engine::Ref<ui::TabButtonHub> tabButtonHub;
  engine::Ref<engine::SceneObject> tabContent, lockMsg;
  engine::Ref<engine::Text> lockText;
  std::vector<engine::Ref<engine::SceneObject>> tabRedDot;
  std::vector<engine::Ref<engine::Text>> tabRedCount;
  bool unlock = false, isAway = true;

  BOOST_DESCRIBE_CLASS(HomeTabSocialDialog, (HomePanelBase), (), (),
                       (tabButtonHub, tabContent, lockMsg, lockText, tabRedDot, tabRedCount))
};

}  // namespace racer::social
