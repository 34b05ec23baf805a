#pragma once

#include "core/events/auto_refresh.h"
#include "engine/text/text.h"
#include "net/push/awaited_answer.h"
#include "social/clan/clan_members.h"
#include "social/clan/clan_rec_panel.h"

namespace racer::social {

// The menu of the player's clan, with the actions that the player's role permits.
class ClanMainBubble : public ui::TipsBubbleBase {
 public:
  void SetLocalGroup(const LocalGroup& group);
  void OnClickBubble();
  void OnClickQuit();
  void OnClickApplication();
  void OnClickSetting();
  void OnClickChat();

  void OnCreated() override;

 private:
  void SetView();
  void Quit();

  engine::Ref<engine::SceneObject> applicationBtn, settingBtn;
  engine::Ref<engine::RectTransform> bubblePos;  // the button that opens the menu
  social::LocalGroup LocalGroup;
  core::AutoRefresh refresh;
  net::AwaitedAnswer leaving;

  BOOST_DESCRIBE_CLASS(ClanMainBubble, (TipsBubbleBase),
                       (OnClickBubble, OnClickQuit, OnClickApplication, OnClickSetting,
                        OnClickChat),
                       (), (applicationBtn, settingBtn, bubblePos))
};

// The clan's card, with name, badge and introduction.
class ClanInfoPanel : public ViewBase {
 public:
  std::string GroupId;

  void OnIdClick();
  void OnNameClick();

  void OnCreated() override;

 protected:
  void ViewShowInternal() override;

 private:
  engine::Ref<ClanAvatarFrame> clanIcon;
  engine::Ref<engine::Text> clanIDText, clanNameText, clanMemberText, sumScoreText, introduceText;
  engine::Ref<ClanMainBubble> clanMainBubble;
  engine::Ref<engine::SceneObject> menuRed, appRed;
  social::LocalGroup LocalGroup;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(ClanInfoPanel, (ViewBase), (OnIdClick, OnNameClick), (),
                       (clanIcon, clanIDText, clanNameText, clanMemberText, sumScoreText,
                        introduceText, clanMainBubble, menuRed, appRed))
};

// The clan tab of players who have a clan. Template: clan/hall_within.
class ClanHallWithinV2 : public ViewBase {
 public:
  void Init() override;
  void OnCreated() override;

 protected:
  void ViewShowInternal() override;
  void ViewHideInternal() override;

 private:
  engine::Ref<ClanInfoPanel> infoPanel;
  engine::Ref<ClanMemberPanel> memberPanel;

  BOOST_DESCRIBE_CLASS(ClanHallWithinV2, (ViewBase), (), (), (infoPanel, memberPanel))
};

// The clan tab of players without a clan. Template: clan/hall_outside.
class ClanHallOutside : public ViewBase {
 public:
  void OnClickCreate();

 protected:
  void ViewShowInternal() override { clanRecPanel->Show(); }
  void ViewHideInternal() override { clanRecPanel->Hide(); }

 private:
  engine::Ref<ClanRecPanel> clanRecPanel;

  BOOST_DESCRIBE_CLASS(ClanHallOutside, (ViewBase), (OnClickCreate), (), (clanRecPanel))
};

}  // namespace racer::social
