/*
 * Tracks how far a player's trophies have opened the career road, and pays out its rows. Follow
 * runs as a balance step for trophies and raises allowclaimindex, the upper limit for Claim. Claim
 * moves claimindex up towards that limit. Both indices live in the CareerRoadSync push, which is
 * sent again after each change.
 */
#include <algorithm>

#include "net/config/range.h"
#include "progression/career_road/career_road_cfg.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/table.h"

// The rewards along the career road. Trophies unlock them, and they stay unlocked.
namespace racer::server {

using namespace server_api_params;

namespace {

const progression::CareerRoadCfgBundle& GetRoad() {
  return GetTable<progression::CareerRoadCfgBundle>("abCareerRoadCfg");
}

void Follow(Player& player) {
  const std::int64_t trophies = GetBalance(player, ResType::Trophy);
  CareerRoadSyncV2& road = GetPush(player, Events::CareerRoadSync);
  // Starting from the stored index and only taking larger ones keeps rows open when trophies are
  // lost.
  int reached = road.allowclaimindex();
  for (const auto& row : GetRoad().CareerRoadCfg) {
    if (trophies >= row.Trophy) reached = std::max(reached, row.Index);
  }
  if (reached == road.allowclaimindex()) return;
  road.set_prog(static_cast<int>(trophies));
  road.set_allowclaimindex(reached);
  player.Push(Events::CareerRoadSync, road);
}
const BalanceStep follow(ResType::Trophy, &Follow);

// Claiming a row also claims all rows before it.
void Claim(Player& player, const CareerRoadClaim& request) {
  CareerRoadSyncV2& road = GetPush(player, Events::CareerRoadSync);
  const auto& rows = GetRoad().CareerRoadCfg;
  const int from = road.claimindex() + 1, to = request.claimindex();
  // A repeated claim fails because `to` is then below `from`. Rows are looked up by position but
  // allowclaimindex comes from row.Index, so both must agree in the table.
  if (to < from || to > road.allowclaimindex() || to >= std::ssize(rows) ||
      rows[to].StyleId != GetRoad().ClaimStyleId) {
    return player.Refuse(Events::CareerRoadClaimReq, NotPossible);
  }
  PushCareerRoadClaimMsg claimed;
  claimed.set_index(to);
  for (int index = from; index <= to; ++index) {
    // With claimindex 3 and a request for 6, rows 4 to 6 are visited. Those of another style give
    // nothing, but claimindex still passes them.
    if (rows[index].StyleId != GetRoad().ClaimStyleId) continue;
    AddRewards(*claimed.mutable_changes(), rows[index].Rewards);
  }
  road.set_claimindex(to);
  player.Push(Events::CareerRoadSync, road);
  ChangeBalances(player, claimed.changes());
  player.Push(Events::CareerRoadClaim, claimed);
}
const Route claim(Events::CareerRoadClaimReq, &Claim);

}  // namespace
}  // namespace racer::server
