/*
 * Connects a player's stored JSON, the typed states loaded from it, and the pushes to the game.
 * Features get a typed state through Use, which marks it as touched if it may change; KeepStates
 * later writes the touched ones back. Plain pushes need a session, while numbered pushes are
 * stored first, so that they can be fetched later.
 */
#include "server/player.h"

#include <boost/json.hpp>

#include "engine/base/failure.h"
#include "server/game_session.h"
#include "server/numbered_pushes.h"
#include "server/scripted_players.h"
#include "server/world.h"

namespace racer::server {

namespace json = boost::json;
using server_api_params::GeneralMsgData;

namespace {

// Reserves memory for this many states, so that references to a state stay valid when the states of
// other features are added.
constexpr std::size_t MaxFeatures = 128;

}  // namespace

Player::Player(World& world, std::string userId) : world(world), userId(std::move(userId)) {}

bool Player::IsScripted() const { return FindScriptedPlayer(userId) != nullptr; }

std::string Player::GetToken() const {
  const Account* account = world.players.FindAccount(userId);
  return account ? account->token : "";
}

json::object& Player::GetStoredState(std::string_view feature) {
  json::object& features = world.players.GetDocument(userId).at("state").as_object();
  features.reserve(MaxFeatures);
  json::value& state = features[feature];
  // The null of a newly added key, or another value that is not an object, is replaced by an empty
  // object.
  return state.is_object() ? state.get_object() : state.emplace_object();
}

LoadedState& Player::Use(std::string_view name, const Open& open, bool mayChange) {
  auto found = inUse.find(name);
  if (found == inUse.end()) found = inUse.emplace(name, Part{open()}).first;
  Part& part = found->second;
  part.isUsed = true;
  // Adds a part once, however often it is used before the next KeepStates. The pointer stays valid
  // because std::map does not move its nodes.
  if (mayChange && !std::exchange(part.isTouched, true)) touched.push_back(&part);
  return *part.state;
}

void Player::KeepStates() {
  // Empties the list before the loop, so that a state touched during a Keep waits for the next
  // call.
  for (Part* part : std::exchange(touched, {})) {
    part->isTouched = false;
    engine::Guard("the state of a player", [&] { part->state->Keep(); });
  }
}

void Player::UnloadUnusedStates() {
  // Must come first: erasing a part that is still in `touched` would lose its changes and leave a
  // dangling pointer.
  KeepStates();
  for (auto part = inUse.begin(); part != inUse.end();) {
    part = std::exchange(part->second.isUsed, false) ? std::next(part) : inUse.erase(part);
  }
}

void Player::ForgetStates() {
  // Drops unwritten changes. The pointers must go together with the parts they point to.
  touched.clear();
  inUse.clear();
}

const json::object& Player::ReadStoredState(std::string_view feature) const {
  static const json::object none;
  const json::value* state =
      world.players.ReadDocument(userId).at("state").as_object().if_contains(feature);
  return state && state->is_object() ? state->get_object() : none;
}

void Player::PushBytes(EventName event, std::string data, int errCode) {
  if (!session) return;
  if (world.lastClient != this) world.hasPushedToOthers = true;
  GeneralMsgData push;
  push.set_event(std::string(event));
  push.set_data(std::move(data));
  push.set_errcode(errCode);
  session->SendPush(push);
}

void Player::Refuse(EventName event, Refusal why) { PushBytes(event, {}, why); }

void Player::PushNumberedBytes(server_api_params::TopicType topic, EventName event,
                               std::string data, const std::string& sender) {
  if (IsScripted()) return;
  if (world.lastClient != this) world.hasPushedToOthers = true;
  if (world.changeNumberedPush) world.changeNumberedPush(event, data);
  NumberedPushes kept(*this);
  const GeneralMsgData push = kept.Add(topic, event, std::move(data), sender);
  if (!session) return;
  if (world.lostPushes > 0) {
    // The push is already stored at this point, so it can still be found by its number.
    --world.lostPushes;
    return;
  }
  // Sends the pushes out of order: holds back each odd number until the next push has been sent.
  if (world.isReordering && push.seqid() % 2 == 1) return;
  session->SendPush(push);
  if (world.isRepeating) session->SendPush(push);
  if (!world.isReordering) return;
  // For pushes 7 and 8, 7 returns above, 8 is sent, and then the stored 7 follows.
  if (const auto earlier = kept.Find(topic, push.seqid() - 1)) session->SendPush(*earlier);
}

}  // namespace racer::server
