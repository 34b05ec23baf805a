/*
 * Runs one race and links it to the player's connection. Each call of Advance steps the
 * simulation, lets the announcer listen and pushes the results, while Receive parses a message,
 * echoes it and passes its values on to the runner concerned. The race doesn't depend on the
 * connection: without one, Push drops its messages and the steps go on. Items used from the stock
 * are only counted here, while purchases are paid at once through the callback.
 */
#include "server/battle/battle_room.h"

#include <algorithm>

#include "proto/battle_request.pb.h"
#include "proto/message.pb.h"
#include "proto/parse_message.h"
#include "server/arena/arena_rules.h"
#include "server/battle/battle_rules.h"
#include "server/invalid_requests.h"
#include "server/races/activity_rules.h"

namespace racer::server {

std::vector<int> GetPointsByRank(net::CompetitionType type) {
  if (type == net::CompetitionType::Arena) return ArenaRules::Get().pointsByRank;
  if (type == net::CompetitionType::RelayRace) return ActivityRules::Get().relay.pointsByRank;
  return {};
}

// The race is built from plan, so plan must stay declared before it. The loop then steps to just
// before firstFrame: with 60 it stops at 59, and the first Advance yields frame 60. The announcer
// doesn't hear the skipped frames.
BattleRoom::BattleRoom(RoomPlan made, Pay pay)
    : plan(std::move(made)),
      pay(std::move(pay)),
      race(RaceTables::Get().GetMap(plan.mapId), plan.entrants, plan.seed) {
  race.pointsByRank = GetPointsByRank(plan.type);
  while (race.GetFrameId() + 1 < plan.firstFrame) race.Step();
}

void BattleRoom::Push(const std::string& event, const google::protobuf::Message* message) {
  if (!send) return;
  proto::Msg frame;
  frame.set_type(proto::PUSH);
  frame.set_event(event);
  if (message) message->SerializeToString(frame.mutable_data());
  send(frame.SerializeAsString());
}

void BattleRoom::Connect(const void* newConnection, Send newSend) {
  connection = newConnection;
  // Must be set before the pushes below, which would otherwise be dropped. They bring a game that
  // connects in the middle of a race up to date.
  send = std::move(newSend);
  hasBegun = true;
  response::InitRoomInfo room;
  race.Describe(room);
  room.set_belongroomid(plan.roomId);
  room.set_roomrule(plan.roomRule);
  Push("init.room.info", &room);
  if (race.GetFrameId() < BattleRules::Get().frames.runFrom) PushCountDown();
  PushFinishes(0);
  for (const auto& runner : race.GetRunners()) runner->RepeatLastingStates();
}

void BattleRoom::Disconnect(const void* ended) {
  // A late call for a replaced connection must not cut off the new one. The field keeps its value
  // afterwards, so HasConnected stays true.
  if (connection != ended) return;
  send = nullptr;
  // Without a connection, no message could end the whistle.
  for (const auto& runner : race.GetRunners()) runner->ReleaseWhistle();
}

void BattleRoom::PushCountDown() {
  const auto& steps = BattleRules::Get().frames.countDownList;
  response::FieldEvent event;
  event.set_eventtype(static_cast<int>(race::BattleEventType::RunCountDownEvent));
  // The list of steps must have at least one entry.
  event.set_startframe(steps.front().startFrame);
  for (const FrameRules::Step& step : steps) {
    response::CountDown& entry = *event.add_countdownlist();
    entry.set_startframe(step.startFrame);
    entry.set_endframe(step.endFrame);
    entry.set_viewdata(step.viewData);
  }
  Push("field.event", &event);
}

void BattleRoom::PushFinishes(std::size_t first) {
  const auto& finishes = race.GetFinishes();
  // `first` is the number of finishes already pushed. If there are more now, the whole list is
  // sent, not just the new ones.
  if (finishes.size() <= first) return;
  response::FieldEvent event;
  event.set_eventtype(static_cast<int>(race::BattleEventType::RankResultEvent));
  event.set_startframe(race.GetFrameId());
  for (const auto& finish : finishes) *event.add_finishlist() = finish;
  Push("field.event", &event);
}

void BattleRoom::Advance(bool sendsFrames) {
  // With 100 waitFrames, 99 calls return here and the 100th starts the race without the player.
  if (HasEnded() || (!hasBegun && --waitFrames > 0)) return;
  hasBegun = true;
  const std::size_t arrived = race.GetFinishes().size();
  const response::FrameState frame = race.Step();
  // Called even if nothing is sent, because the announcer has to hear every frame.
  const auto line = announcer.Listen(frame);
  if (sendsFrames) {
    if (line) Push("broadcast.data", &*line);
    Push("frame.state", &frame);
    PushFinishes(arrived);
  }
  // Counts from the step that ends the race, so 14 more frames follow. The end is pushed even if
  // sendsFrames is false.
  if (race.IsOver() && --endFrames == 0) Push("game.end");
}

int BattleRoom::GetWhistles() const {
  int whistles = 0;
  for (const auto& runner : race.GetRunners()) {
    if (runner->entrant.userId == plan.userId) whistles += runner->whistles;
  }
  return whistles;
}

void BattleRoom::SkipTo(int frameId) {
  // Ends the wait for the player, so that the next Advance already steps the race.
  waitFrames = 0;
  while (race.GetFrameId() < frameId && !HasEnded()) Advance(false);
}

void BattleRoom::Leave() {
  // A single athlete of the player still on the track is enough to count as quitting. This only
  // records it: the race itself can still be advanced.
  hasQuit = std::ranges::any_of(race.GetRunners(), [&](const auto& runner) {
    return runner->entrant.userId == plan.userId && runner->finishSeconds <= 0;
  });
  if (hasQuit) Push("game.end");  // in case the game still shows this race
}

void BattleRoom::Receive(std::string_view bytes) {
  proto::Msg frame;
  request::General general;
  if (!ParseMessage(bytes, frame) || !ParseMessage(frame.data(), general)) {
    return LogInvalidRequest("The battle server received an unreadable frame");
  }
  // Sends the frame back without its data, because the game measures the latency by this echo.
  frame.set_type(proto::EVENT);
  frame.clear_data();
  if (send) send(frame.SerializeAsString());
  Handle(frame.event(), {general.values().begin(), general.values().end()});
}

void BattleRoom::Handle(const std::string& event, const std::vector<int>& values) {
  if (event == "quit.mid.game") Leave();
  // values[1] is the runner's id. The values {0, 3, 1} with "manual.speed.up" make runner 3
  // whistle, and any third value but 1 stops it. Quitting is handled earlier because it needs no
  // values.
  if (values.size() < 2) return;
  Runner* runner = race.FindRunner(values[1]);
  // Players can control only their own athletes.
  if (!runner || runner->entrant.userId != plan.userId) return;
  // Done before the check below, so the player can also follow an athlete who has finished.
  Follow(*runner);
  if (runner->finishSeconds > 0) return;
  if (event == "input.operate") {
    race.Attack(*runner);
  } else if (event == "manual.speed.up" && values.size() > 2) {
    runner->SetWhistle(values[2] == 1);
  } else if (event == "item.release.v2") {
    UseItem(*runner, values[0]);
  }
}

// Lets the player control this athlete. The player's other athletes run by themselves.
void BattleRoom::Follow(const Runner& followed) {
  for (const auto& runner : race.GetRunners()) {
    runner->isFollowedByCamera = runner.get() == &followed;
    if (!runner->isFollowedByCamera) runner->ReleaseWhistle();
  }
}

void BattleRoom::UseItem(Runner& runner, int itemId) {
  if (runner.UseItem(itemId)) {
    // Stock is counted as negative: two used make -2. An item bought on the spot isn't entered,
    // because Buy has already paid for it.
    --spending[itemId];
  } else if (!Buy(runner, itemId) || !runner.UseItem(itemId)) {
    return;
  }
  ++usedItems;
}

bool BattleRoom::Buy(Runner& runner, int itemId) {
  const auto& items = RaceTables::Get().battle.ItemSkillCfg;
  const auto item =
      std::ranges::find_if(items, [&](const auto& entry) { return entry.Id == itemId; });
  // All checks come before the payment, so nothing is deducted for an item that the runner cannot
  // take.
  if (item == items.end() || !item->AllowBuy || !runner.CanTakeMore(itemId)) return false;
  const auto left = pay(item->Costs);
  if (!left) return false;
  response::InsideBuyChange change;
  change.set_frameid(race.GetFrameId());
  change.set_buyuserid(plan.userId);
  change.add_buyitems()->set_itemid(itemId);
  change.mutable_buyitems(0)->set_itemcnt(1);
  for (const auto& [costId, count] : *left) {
    response::Int64Entry& balance = *change.add_basicbalance();
    balance.set_key(costId);
    balance.set_value(count);
  }
  runner.AddItem(itemId, 1);
  Push("inside.buy", &change);
  return true;
}

}  // namespace racer::server
