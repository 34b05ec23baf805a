#include <algorithm>
#include <boost/json.hpp>

#include "proto/sync.pb.h"
#include "server/home/home_rules.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/tasks.h"
#include "server/route.h"
#include "server/world.h"

// Likes for other players' homes: one for each home, and a limited number per day.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

// Adds or removes the player's like for a home. Returns false if that is not allowed.
bool SetIsLiked(Player& player, const std::string& userId, bool isLiked) {
  Player* owner = player.GetWorld().players.Find(userId);
  NumbersById& homes = GetState<NumbersById>(player, "likedHomes");  // with the time of each like
  if (!owner || owner == &player) return false;
  if (homes.contains(userId) == isLiked) return true;  // a repeated request
  const std::int64_t now = Timers::Now();
  if (isLiked) {
    const auto today = std::ranges::count_if(
        homes, [&](const auto& home) { return home.second / Day == now / Day; });
    if (today >= HomeRules::Get().praise.perDay) return false;
    homes[userId] = now;
    CountActionTo(player, TaskAction::like, *owner);
  } else {
    homes.erase(userId);
  }
  SyncUserInfoResp& user = GetPush(*owner, Events::UserSync);
  json::value extension = json::parse(user.userinfo().ext());
  json::value& count = extension.at("PraiseNum");
  count = count.as_int64() + (isLiked ? 1 : -1);
  user.mutable_userinfo()->set_ext(json::serialize(extension));
  UserInfoUpdateResp liked;
  *liked.mutable_userinfo() = user.userinfo();
  owner->Push(Events::UserUpdate, liked);
  return true;
}

const Route praise(
    Events::UserPraise, +[](Player& player, const HomePraiseReq& request) {
      if (!SetIsLiked(player, request.praiseuserid(), true))
        player.Refuse(Events::UserPraise, NotPossible);
    });
const Route cancelPraise(
    Events::UserUnPraise, +[](Player& player, const HomeCancelPraiseReq& request) {
      if (!SetIsLiked(player, request.praiseuserid(), false))
        player.Refuse(Events::UserUnPraise, NotPossible);
    });

}  // namespace
}  // namespace racer::server
