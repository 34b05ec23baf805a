#include <boost/json.hpp>

#include "net/config/range.h"
#include "progression/career_road/career_road_cfg.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/table.h"

// The prizes along the career road: trophies open them, and once open they stay so.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

constexpr const char* Sync = "game.career.road.v2.sync";

const progression::CareerRoadCfgBundle& GetRoad() {
  return GetTable<progression::CareerRoadCfgBundle>("abCareerRoadCfg");
}

int GetNumber(const json::value& road, const char* name) { return road.at(name).to_number<int>(); }

void Follow(Player& player) {
  const std::int64_t trophies = GetBalance(player, ResType::Trophy);
  int reached = GetNumber(ReadPush(player, Sync), "allowClaimIndex");
  const int before = reached;
  for (const auto& row : GetRoad().CareerRoadCfg) {
    if (trophies >= row.Trophy) reached = std::max(reached, row.Index);
  }
  if (reached == before) return;
  ChangePush(player, Sync, [&](json::value& road) {
    road.as_object()["prog"] = trophies;
    road.as_object()["allowClaimIndex"] = reached;
  });
}
const BalanceStep follow(ResType::Trophy, &Follow);

// With a row all before it are claimed, so it pays for them too.
void Claim(Player& player, const CareerRoadClaim& request) {
  const json::value road = ReadPush(player, Sync);
  const auto& rows = GetRoad().CareerRoadCfg;
  const int from = GetNumber(road, "claimIndex") + 1, to = request.claimindex();
  if (to < from || to > GetNumber(road, "allowClaimIndex") || to >= std::ssize(rows) ||
      rows[to].StyleId != GetRoad().ClaimStyleId) {
    return player.Refuse("career.road.claim.v2", NotPossible);
  }
  PushCareerRoadClaimMsg claimed;
  claimed.set_index(to);
  for (int index = from; index <= to; ++index) {
    if (rows[index].StyleId != GetRoad().ClaimStyleId) continue;
    AddRewards(*claimed.mutable_changes(), rows[index].Rewards);
  }
  ChangePush(player, Sync, [&](json::value& data) { data.as_object()["claimIndex"] = to; });
  ChangeBalances(player, claimed.changes());
  player.Push(Events::CareerRoadClaim, claimed);
}
const Route claim(Events::CareerRoadClaimReq, &Claim);

}  // namespace
}  // namespace racer::server
