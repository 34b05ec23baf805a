#include "server/gifts/idle.h"

#include <boost/json.hpp>
#include <cmath>

#include "net/config/boot_bundles.h"
#include "net/config/range.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/progression/tasks.h"
#include "server/route.h"
#include "server/table.h"
#include "server/timers.h"

// Gift boxes that fill at home, also while the player is away.
namespace racer::server {

namespace json = boost::json;

namespace {

constexpr const char* Sync = "game.idle.v2.sync";

const std::vector<net::OfflineResLvCfg>& GetRows() {
  return GetTable<net::PvpCfgBundle>("pvpCfg_min1540").IdleRewardCfg;
}

const net::OfflineResLvCfg& GetRow(int level) {
  return GetRows().at(std::clamp(level, 1, static_cast<int>(GetRows().size())) - 1);
}

struct Boxes {
  explicit Boxes(Player& player) {
    const json::value state = ReadPush(player, Sync);
    level = state.at("idleLevel").to_number<int>();
    claimTime = state.at("claimTime").to_number<std::int64_t>();
  }
  void Keep(Player& player) const {
    ChangePush(player, Sync, [&](json::value& data) {
      data = {{"idleLevel", level}, {"claimTime", claimTime}};
    });
  }

  int level = 1;
  std::int64_t claimTime = 0;
};

void ClaimBoxes(Player& player) {
  Boxes boxes(player);
  const net::OfflineResLvCfg& row = GetRow(boxes.level);
  const std::int64_t now = Timers::Now(), passed = now - boxes.claimTime;
  const std::int64_t ready = std::min<std::int64_t>(passed / row.PerBoxTime, row.BoxLimit);
  if (ready < 1) return player.Refuse("idle.reward.claim.v2", NotPossible);
  // A box that is half full stays so, but nothing was packed when there was no room.
  boxes.claimTime = ready < row.BoxLimit ? now - passed % row.PerBoxTime : now;
  Rewards rewards;
  AddRewards(rewards, row.IdleReward, ready);
  ChangeBalances(player, rewards);
  CountDeed(player, "idle", ready);
  boxes.Keep(player);
}
const Route claimBoxes(Events::IdleClaim, &ClaimBoxes);

// From his first visit on the boxes fill.
const LoginStep beginToPack(-1, [](Player& player) {
  player.GetKept("pushes")[Sync] = ReadPush(player, Sync);
  UpdateGiftLevel(player);
});

}  // namespace

void UpdateGiftLevel(Player& player) {
  const auto best =
      ReadPush(player, "game.pvp.sync").at("seasonMaxTrophy").to_number<std::int64_t>();
  const auto row = std::find_if(GetRows().begin(), GetRows().end(),
                                [&](const auto& cfg) { return net::InRange(cfg, best); });
  Boxes boxes(player);
  if (row == GetRows().end() || row->Level <= boxes.level) return;
  const net::OfflineResLvCfg& before = GetRow(boxes.level);
  const double packed = std::min<double>(
      static_cast<double>(Timers::Now() - boxes.claimTime) / before.PerBoxTime, before.BoxLimit);
  boxes.level = row->Level;
  boxes.claimTime = Timers::Now() - static_cast<std::int64_t>(std::ceil(packed * row->PerBoxTime));
  boxes.Keep(player);
}

}  // namespace racer::server
