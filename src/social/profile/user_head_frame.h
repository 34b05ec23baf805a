#pragma once

#include <string>

#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"
#include "net/db/local_user.h"

namespace racer::social {

struct EventUserInfoUpdate;

// Base class of views that show a part of a player's profile. Follows changes, even while hidden.
class ProfileView : public engine::Component {
 public:
  // Requests the profile from the server if it is unknown.
  void Setup(const std::string& userId);
  void Setup(const net::LocalUser& playerData);
  const std::string& GetUserId() const { return DisplayPlayer.UserID; }

  void OnCreated() override;

 protected:
  virtual void SetView() = 0;

  net::LocalUser DisplayPlayer;

 private:
  void OnUserInfoUpdate(const EventUserInfoUpdate& update);

  BOOST_DESCRIBE_CLASS(ProfileView, (Component), (), (), ())
};

// A player's avatar. For players without an avatar, shows the first avatar of the signed-in player.
// Template: social/head.
class UserHeadFrame : public ProfileView {
 public:
  void Reset();

 protected:
  void SetView() override;

 private:
  engine::Ref<engine::Image> headImg;
  engine::Ref<engine::Shape> ground;
  std::vector<std::string> grounds;  // backgrounds; the player's ID determines which one is shown

  BOOST_DESCRIBE_CLASS(UserHeadFrame, (ProfileView), (), (), (headImg, ground, grounds))
};

// A player's name.
class UserNameText : public ProfileView {
 public:
  // Shows another text and stops following the player's name.
  void SetNameText(const std::string& userName);

 protected:
  void SetView() override;

 private:
  engine::Ref<engine::Text> nameText;

  BOOST_DESCRIBE_CLASS(UserNameText, (ProfileView), (), (), (nameText))
};

// A clan's badge. Template: clan/badge.
class ClanAvatarFrame : public engine::Component {
 public:
  void Setup(const std::string& faceUrl);

 private:
  engine::Ref<engine::Image> headImg;

  BOOST_DESCRIBE_CLASS(ClanAvatarFrame, (Component), (), (), (headImg))
};

}  // namespace racer::social
