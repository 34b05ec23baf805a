/*
 * Measures the connection by pairing sent event messages with the answers that carry the same
 * sequence number. RecordSend stores the send time in a waiting list, RecordReceive takes the
 * entry out again, and AddPing adds the difference to the totals and to a short window of recent
 * pings. OnUpdate looks for late answers at intervals and samples the frame rate. The counters
 * build up until SendRunReport reads them, and all ping times come from the room's stopwatch.
 */
#include "race/room/game_analyzer.h"

#include <numeric>

#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "core/items/reward_data.h"
#include "core/settings/game_settings.h"
#include "engine/base/find_value.h"
#include "engine/loop/time.h"
#include "engine/text/text.h"
#include "net/account/login_helper.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "race/room/battle_events.h"
#include "race/room/battle_room_manager.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_setting.h"

namespace racer::race {

RACER_COMPONENT(GameAnalyzer);

void GameAnalyzer::RecordSend(const proto::Msg& msg) {
  const auto self = Instance();
  if (!self || msg.type() != proto::EVENT) return;
  // A number that is sent again replaces its older entry, so the list holds it once and the ping
  // runs from the latest send.
  std::erase_if(self->waiting, [&](const Waiting& w) { return w.seq == msg.seq(); });
  self->waiting.push_back({msg.seq(), BattleRoomManager::Instance().GetStopwatch(), false});
}

void GameAnalyzer::RecordReceive(const proto::Msg& msg) {
  const auto self = Instance();
  if (!self || msg.type() != proto::EVENT) return;
  const auto sent =
      std::ranges::find_if(self->waiting, [&](const Waiting& w) { return w.seq == msg.seq(); });
  // A second answer to the same number ends here, because the first one removed the entry.
  if (sent == self->waiting.end()) return;
  // The send time is read before the erase, which invalidates the iterator.
  const std::int64_t ping = BattleRoomManager::Instance().GetStopwatch() - sent->sendTime;
  self->waiting.erase(sent);
  self->AddPing(ping);
}

void GameAnalyzer::AddPing(std::int64_t ping) {
  ++pingCount;
  totalPingTime += ping;
  lastPingTime = ping;
  minPingTime = std::min(minPingTime, ping);
  maxPingTime = std::max(maxPingTime, ping);
  latestPings.push_back(ping);
  const auto& config = GameCoreSetting::CoreConfig();
  // One ping is added per call, so dropping one is enough to keep the window at its size. With a
  // size of 3, the pings 40, 50, 60 and 70 leave 50, 60 and 70.
  if (std::ssize(latestPings) > config.RTTWaringSampleSize) latestPings.erase(latestPings.begin());
  if (pingText && pingText->GetObject().IsActiveInHierarchy()) {
    pingText->SetText(fmt::format("Ping: {}ms", ping));
  }
  // With a sample size of 0, the ping was just removed again, and the mean below would divide by
  // zero.
  if (latestPings.empty()) return;
  const std::int64_t sum = std::accumulate(latestPings.begin(), latestPings.end(), std::int64_t{0});
  if (sum / std::ssize(latestPings) > config.RTTWaringThreshold) {
    core::Bus().Publish(core::EventPingWarning{});
  }
}

void GameAnalyzer::CheckTimeout() {
  const std::int64_t now = BattleRoomManager::Instance().GetStopwatch();
  for (Waiting& sent : waiting) {
    // A late message is reported once but stays in the list, so that its answer still counts as a
    // ping if it comes.
    if (sent.isReported || now - sent.sendTime <= GameCoreSetting::MaxPingTime()) continue;
    sent.isReported = true;
    core::Bus().Publish(core::EventPingWarning{});
  }
}

void GameAnalyzer::OnUpdate() {
  // The counter restarts at 0 without carrying over the excess. With an interval of 1000 and
  // frames of 16 ms, the check runs once 1008 is reached.
  if (sinceCheck > static_cast<float>(GameCoreSetting::CoreConfig().RTTCheckInterval)) {
    sinceCheck = 0;
    CheckTimeout();
    BattleEventsSender::CheckRTT(static_cast<int>(lastPingTime));
  }
  sinceCheck += engine::Time::Delta() * 1000;
  CountFrame();
}

void GameAnalyzer::CountFrame() {
  const double now = engine::Time::UnscaledNow();
  ++frames;
  // Real time is used, so slowing or pausing the game's clock does not distort the rate. For
  // example, 31 frames in 0.52 seconds give 59.6, which is shown as 59.
  if (now <= lastSample + updateInterval) return;
  fps = static_cast<float>(frames / (now - lastSample));
  frames = 0;
  lastSample = now;
  if (fpsText && fpsText->GetObject().IsActiveInHierarchy()) {
    fpsText->SetText(fmt::format("FPS: {}", static_cast<int>(fps)));
  }
}

void GameAnalyzer::RecordWhistleUsed() {
  if (const auto self = Instance()) ++self->whistleUsed;
}

void GameAnalyzer::RecordItemUsed(const response::ItemState& itemState) {
  const auto self = Instance();
  if (!self) return;
  ItemUse& use = self->itemUses[itemState.id()];
  // The last cooldown starts at 0, so the values 0, 5, 4, 3, 5 count as two uses.
  if (itemState.itemcd() > use.LastCd) ++use.UseCnt;
  use.LastCd = itemState.itemcd();
}

void GameAnalyzer::SendRunReport() {
  const auto self = Instance();
  if (!self || core::GameSettings::DebugMode) return;
  pb::NetworkStatusReq report;
  report.set_fps(static_cast<int>(self->fps));
  report.set_pingcount(self->pingCount);
  // The mean is 0 without pings, which also avoids a division by zero.
  report.set_pingavg(self->pingCount ? static_cast<int>(self->totalPingTime / self->pingCount) : 0);
  report.set_pingmin(static_cast<int>(self->minPingTime));
  report.set_pingmax(static_cast<int>(self->maxPingTime));
  report.set_whistleusedtimes(self->whistleUsed);
  if (const auto core = AnimalsRunManager::Instance()) {
    report.set_frame_chased(core->GetFrameInterpolationCount());
  }
  // The number of uses of each item or, if it was not used, how many the player brought.
  std::map<int, int> items;
  const auto* const user =
      engine::FindValue(BattleRoomManager::Room().UserInfoMap, net::LoginHelper::GetUserId());
  if (user) {
    for (const response::Reward& item : user->selectitems()) {
      items[item.itemid()] = core::RewardData::ToCount(item.itemcnt());
    }
  }
  for (const auto& [id, use] : self->itemUses) items[id] = use.UseCnt;
  for (const auto& [id, count] : items) {
    pb::Int32Entry& entry = *report.add_itemused();
    entry.set_key(id);
    entry.set_value(count);
  }
  net::WsClient::Instance().SendEvent(net::WsClientEvents::ReportNetworkStatus, report);
}

}  // namespace racer::race
