#include "server/progression/promotions.h"

#include <boost/json.hpp>

#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/modules.h"
#include "server/route.h"
#include "server/server_data.h"
#include "server/timers.h"

// What pops up at a player's home when he comes: each promotion from a level on, and not again for
// some days.
namespace racer::server {
namespace {

namespace json = boost::json;

const json::array& GetPromotions() { return GetServerData("promotions.json").at("ads").as_array(); }
std::string GetId(const json::value& promotion) {
  return std::to_string(promotion.at("ad").at("adId").to_number<int>());
}
NumbersById& GetTimesSeen(Player& player) { return GetState<NumbersById>(player, "promotions"); }

bool IsDue(Player& player, const json::value& promotion) {
  const NumbersById& times = GetTimesSeen(player);
  const auto seen = times.find(GetId(promotion));
  const std::int64_t pause = promotion.at("everyDays").to_number<int>() * Day;
  return GetPlayerLevel(player) >= promotion.at("level").to_number<int>() &&
         (seen == times.end() || Timers::Now() - seen->second >= pause);
}

const LoginStep choose(-1, [](Player& player) {
  json::array due;
  for (const json::value& promotion : GetPromotions()) {
    if (IsDue(player, promotion)) due.push_back(promotion.at("ad"));
  }
  json::value sync = ReadPush(player, "game.advertisement.sync");
  sync.at("adPosList").at(0).at("adList") = std::move(due);
  player.GetKept("pushes")["game.advertisement.sync"] = std::move(sync);
});

const Route report(
    Events::AdvertiseReport,
    +[](Player& player, const server_api_params::AdvertisementReportReq& request) {
      for (const json::value& promotion : GetPromotions()) {
        if (GetId(promotion) == std::to_string(request.adid())) {
          GetTimesSeen(player)[GetId(promotion)] = Timers::Now();
        }
      }
    });

}  // namespace

void SeePromotions(Player& player) {
  for (const json::value& promotion : GetPromotions()) {
    GetTimesSeen(player)[GetId(promotion)] = Timers::Now();
  }
}

}  // namespace racer::server
