#pragma once

#include "engine/text/text.h"
#include "social/profile/user_head_frame.h"

namespace racer::social {

// The clan on a player's card, as far as it is known. Template: social/clan_card.
class PlayerInfoClanView : public engine::Component {
 public:
  void Setup(const net::LocalUserEx& player);
  void OnGuildNameClick();

 private:
  void SetInfoView(const std::string& name, const std::string& role, const std::string& faceUrl);
  void SetEmptyView();

  engine::Ref<ClanAvatarFrame> clanIcon;
  engine::Ref<engine::Text> clanName, roleName;
  engine::Ref<engine::SceneObject> emptyView;

  BOOST_DESCRIBE_CLASS(PlayerInfoClanView, (Component), (OnGuildNameClick), (),
                       (clanIcon, clanName, roleName, emptyView))
};

}  // namespace racer::social
