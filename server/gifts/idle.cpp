#include "server/gifts/idle.h"

#include <cmath>

#include "net/config/boot_bundles.h"
#include "net/config/range.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/progression/tasks.h"
#include "server/route.h"
#include "server/table.h"
#include "server/timers.h"

// Gift boxes at home. They fill even while the player is away.
namespace racer::server {

using server_api_params::IdleSync;

namespace {

const std::vector<net::OfflineResLvCfg>& GetRows() {
  return GetTable<net::PvpCfgBundle>("pvpCfg_min1540").IdleRewardCfg;
}

const net::OfflineResLvCfg& GetRow(int level) {
  return GetRows().at(std::clamp(level, 1, static_cast<int>(GetRows().size())) - 1);
}

void ClaimBoxes(Player& player) {
  IdleSync& boxes = GetPush(player, Events::IdleSync);
  const net::OfflineResLvCfg& row = GetRow(boxes.idlelevel());
  const std::int64_t now = Timers::Now(), passed = now - boxes.claimtime();
  const std::int64_t ready = std::min<std::int64_t>(passed / row.PerBoxTime, row.BoxLimit);
  if (ready < 1) return player.Refuse(Events::IdleClaim, NotPossible);
  // Keeps the content of a partly filled box. If all boxes were full, there is no such box.
  boxes.set_claimtime(ready < row.BoxLimit ? now - passed % row.PerBoxTime : now);
  Rewards rewards;
  AddRewards(rewards, row.IdleReward, ready);
  ChangeBalances(player, rewards);
  CountAction(player, TaskAction::idle, ready);
  player.Push(Events::IdleSync, boxes);
}
const Route claimBoxes(Events::IdleClaim, &ClaimBoxes);

// The boxes start to fill at the player's first login.
const LoginStep beginToPack(-1, [](Player& player) {
  StoreInitialState(player, Events::IdleSync);
  IdleSync& boxes = GetPush(player, Events::IdleSync);
  // Corrects a time in the future, which is possible if the machine's clock was set back.
  boxes.set_claimtime(std::min(boxes.claimtime(), Timers::Now()));
  UpdateGiftLevel(player);
});

}  // namespace

void UpdateGiftLevel(Player& player) {
  const int best = GetPush(player, Events::PvPInfoSync).seasonmaxtrophy();
  const auto row =
      std::ranges::find_if(GetRows(), [&](const auto& cfg) { return net::InRange(cfg, best); });
  IdleSync& boxes = GetPush(player, Events::IdleSync);
  if (row == GetRows().end() || row->Level <= boxes.idlelevel()) return;
  const net::OfflineResLvCfg& before = GetRow(boxes.idlelevel());
  const double packed = std::min<double>(
      static_cast<double>(Timers::Now() - boxes.claimtime()) / before.PerBoxTime, before.BoxLimit);
  boxes.set_idlelevel(row->Level);
  boxes.set_claimtime(Timers::Now() -
                      static_cast<std::int64_t>(std::ceil(packed * row->PerBoxTime)));
  player.Push(Events::IdleSync, boxes);
}

}  // namespace racer::server
