#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/data/type_description.h"

namespace racer::net {

// A player's profile as the client stores it.
struct LocalUser {
  static constexpr std::string_view PrimaryKey = "UserID";

  std::string UserID, Nickname, FaceURL, Avf;
  std::int64_t UpdateTime = 0, LastLogin = 0;

  std::string GetDisplayName() const { return Nickname.empty() ? "Player_" + UserID : Nickname; }

  BOOST_DESCRIBE_CLASS(LocalUser, (), (UserID, Nickname, FaceURL, Avf, UpdateTime, LastLogin), (),
                       ())
};

// The signed-in player's profile, in a table of its own.
struct SelfLocalUser : LocalUser {
  BOOST_DESCRIBE_CLASS(SelfLocalUser, (LocalUser), (), (), ())
};

struct LocalUserEx {
  static constexpr std::string_view PrimaryKey = "UserID";

  std::string UserID, ClanID;
  std::int32_t Exp = 0, PvpScore = 0, PvpStage = 0, PraiseNum = 0;

  BOOST_DESCRIBE_CLASS(LocalUserEx, (), (UserID, ClanID, Exp, PvpScore, PvpStage, PraiseNum), (),
                       ())
};

}  // namespace racer::net
