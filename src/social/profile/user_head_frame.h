#pragma once

#include <string>

#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"
#include "net/db/local_user.h"

namespace racer::social {

struct EventUserInfoUpdate;

// Shows something of one player's profile and follows its changes, also while it is hidden.
class ProfileView : public engine::Component {
 public:
  // A player whom nobody knows yet is asked for.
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

// A player's picture; the template is "social/head". Who has none is shown with the first avatar
// that the signed-in player has.
class UserHeadFrame : public ProfileView {
 public:
  void Reset();

 protected:
  void SetView() override;

 private:
  engine::Ref<engine::Image> headImg;
  engine::Ref<engine::Shape> ground;
  std::vector<std::string> grounds;  // the player's id picks one

  BOOST_DESCRIBE_CLASS(UserHeadFrame, (ProfileView), (), (), (headImg, ground, grounds))
};

// A player's name.
class UserNameText : public ProfileView {
 public:
  // Any other text; the player's name no longer changes it.
  void SetNameText(const std::string& userName);

 protected:
  void SetView() override;

 private:
  engine::Ref<engine::Text> nameText;

  BOOST_DESCRIBE_CLASS(UserNameText, (ProfileView), (), (), (nameText))
};

// Where a bubble points that belongs to a player's picture: just above its lower edge.
engine::Vector3 GetHeadPoint(const engine::RectTransform& head);

// A clan's badge; the template is "clan/badge".
class ClanAvatarFrame : public engine::Component {
 public:
  void Setup(const std::string& faceUrl);

 private:
  engine::Ref<engine::Image> headImg;

  BOOST_DESCRIBE_CLASS(ClanAvatarFrame, (Component), (), (), (headImg))
};

}  // namespace racer::social
