#include <algorithm>
#include <boost/json.hpp>

#include "proto/sync.pb.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/tasks.h"
#include "server/route.h"
#include "server/server_data.h"
#include "server/world.h"

// Players like each other's homes: each home once, and only so many a day.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

void SetIsLiked(Player& player, const std::string& userId, bool isLiked) {
  Player* owner = player.GetWorld().players.Find(userId);
  NumbersById& homes = GetState<NumbersById>(player, "likedHomes");  // since when
  if (!owner || owner == &player || homes.contains(userId) == isLiked) return;
  const std::int64_t now = Timers::Now();
  if (isLiked) {
    const auto today = std::ranges::count_if(
        homes, [&](const auto& home) { return home.second / Day == now / Day; });
    if (today >= GetServerData("home.json").at("praise").at("perDay").as_int64()) return;
    homes[userId] = now;
    CountDeed(player, "like");
  } else {
    homes.erase(userId);
  }
  ChangePush(*owner, "game.user.info.sync", [&](json::value& data) {
    json::value& text = data.at("userInfo").at("Ext");
    json::value extension = json::parse(text.as_string());
    json::value& count = extension.at("PraiseNum");
    count = count.as_int64() + (isLiked ? 1 : -1);
    text = json::serialize(extension);
  });
}

const Route praise(
    Events::UserPraise, +[](Player& player, const HomePraiseReq& request) {
      SetIsLiked(player, request.praiseuserid(), true);
    });
const Route cancelPraise(
    Events::UserUnPraise, +[](Player& player, const HomeCancelPraiseReq& request) {
      SetIsLiked(player, request.praiseuserid(), false);
    });

}  // namespace
}  // namespace racer::server
