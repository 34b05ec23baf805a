/*
 * Translates between named socket events and the game. An incoming push is looked up by name,
 * parsed into its message type and stored in the BattleRoomManager. An outgoing input becomes an
 * event name with a list of integers and goes out through the current game client.
 */
#include "race/room/battle_events.h"

#include "proto/battle_request.pb.h"
#include "proto/parse_message.h"
#include "race/flow/game_flow_manager.h"
#include "race/room/battle_room_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::race {
namespace {

// Ties a message type to the manager's method that stores it, so a new push needs just a line in
// the table. Bytes that do not parse are dropped.
template <class Message, void (BattleRoomManager::*Store)(const Message&)>
void Receive(const std::string& bytes) {
  Message message;
  if (ParseMessage(bytes, message)) (BattleRoomManager::Instance().*Store)(message);
}

void ReceiveFrame(const std::string& bytes) {
  auto& room = BattleRoomManager::Instance();
  // The frame is borrowed from the manager's pool and goes back on both paths: through the queue
  // if it parses, directly if not.
  BattleRoomManager::FramePointer frame = room.TakeEmptyFrame();
  if (ParseMessage(bytes, *frame)) {
    room.FrameStateOnAdd(std::move(frame));
  } else {
    room.RecycleFrame(std::move(frame));
  }
}

struct Receiver {
  std::string_view eventName;
  void (*handler)(const std::string& bytes);
};
constexpr Receiver ReceiveDict[] = {
    {"frame.state", &ReceiveFrame},
    {"field.event", &Receive<response::FieldEvent, &BattleRoomManager::FieldEventOnAdd>},
    {"broadcast.data", &Receive<response::BroadcastState, &BattleRoomManager::BroadcastStateOnAdd>},
    {"inside.buy", &Receive<response::InsideBuyChange, &BattleRoomManager::ResourceChange>},
};

// The integers have no names, so their order is their meaning and must match what the server
// expects for the event.
request::General MakeRequestGeneral(std::initializer_list<int> values) {
  request::General general;
  for (const int value : values) general.add_values(value);
  return general;
}

void Send(const std::string& eventName, std::initializer_list<int> values = {}) {
  IGameClient* client = GameFlowManager::Instance().GetGameClient();
  if (client) client->SendMessage(eventName, MakeRequestGeneral(values).SerializeAsString());
}

int TrackedUnit() { return GameCoreManager::Instance().GetTrackedUnit(); }

}  // namespace

void BattleEventsReceiver::OnReceiveEvent(const std::string& eventName, const std::string& bytes) {
  for (const Receiver& receiver : ReceiveDict) {
    // An event whose name is not in the table is ignored.
    if (receiver.eventName == eventName) return receiver.handler(bytes);
  }
}

void BattleEventsSender::InputOperate() { Send("input.operate", {0, TrackedUnit()}); }
void BattleEventsSender::PressHold(bool press) { PressHold(press, TrackedUnit()); }
void BattleEventsSender::PressHold(bool press, int unitId) {
  // The flag travels as a number: pressing for unit 5 sends 0, 5, 1 and releasing sends 0, 5, 0.
  Send("manual.speed.up", {0, unitId, press});
}
void BattleEventsSender::ItemRelease(int itemId) {
  // Here the item comes before the unit, and no leading 0 is sent.
  Send("item.release.v2", {itemId, TrackedUnit()});
}
void BattleEventsSender::CheckRTT(int lastRTT) { Send("check.rtt", {lastRTT, TrackedUnit()}); }
void BattleEventsSender::QuitGame() { Send("quit.mid.game"); }
void BattleEventsSender::ManualMove(int direction, int operateId) {
  Send("manual.move.v2", {direction, TrackedUnit(), operateId});
}
void BattleEventsSender::SkipToFinish() { Send("finish.jump"); }

}  // namespace racer::race
