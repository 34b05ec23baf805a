/*
 * Turns each simulated fault or update into an action that Do runs on the server's World. Lasting
 * settings are fields of the world or its battles; actions on connected players go through ForAll,
 * and closing goes through Close. Most actions capture copies, so the caller's values need not
 * outlive the call. Where a change must be announced, a second action follows the first and relies
 * on their order.
 */
#include "support/tested_server.h"

#include <boost/json.hpp>
#include <future>

#include "engine/data/encoding.h"
#include "net/config/content_version.h"
#include "server/battle/battles.h"
#include "server/connection.h"
#include "server/game_session.h"
#include "server/world.h"
#include "support/protocol_variation.h"

namespace racer::test {

using server::GameSession;
using server::World;

void TestedServer::ForAll(std::function<void(GameSession&)> action) {
  Do([action = std::move(action)](World& world) {
    // The players are looked up when the action runs, so those who connect later are not affected.
    for (server::Player* player : world.players.GetConnected()) action(*player->session);
  });
}

void TestedServer::Close(std::weak_ptr<server::Connection> server::PlayerConnections::*connection,
                         int code) {
  Do([=](World& world) {
    for (const auto& [player, lines] : world.connections) {
      // A connection that is already gone is skipped, because the list holds only weak pointers.
      if (const auto open = (lines.*connection).lock()) open->Close(code);
    }
  });
}
void TestedServer::Disconnect(int code) { Close(&server::PlayerConnections::game, code); }
void TestedServer::DisconnectRaces(int code) { Close(&server::PlayerConnections::race, code); }

void TestedServer::Push(server::EventName event, const google::protobuf::Message* message) {
  // Serializes before the action is passed on, because `message` belongs to the caller. Null gives
  // an empty payload.
  const std::string data = message ? message->SerializeAsString() : "";
  ForAll([=](GameSession& session) { session.GetPlayer().PushBytes(event, data); });
}
void TestedServer::PushNumbered(server_api_params::TopicType topic, server::EventName event,
                                const google::protobuf::Message* message) {
  const std::string data = message ? message->SerializeAsString() : "";
  ForAll([=](GameSession& session) { session.GetPlayer().PushNumberedBytes(topic, event, data); });
}

void TestedServer::StopResponding(bool ignoresRequests) {
  ForAll([=](GameSession& session) { session.StopResponding(ignoresRequests); });
}
void TestedServer::DelayPushes(bool value) {
  ForAll([=](GameSession& session) { session.Hold(value); });
}
void TestedServer::Kick() {
  ForAll([](GameSession& session) { session.KickOut(); });
}

void TestedServer::LoseNumberedPushes(int count) {
  Do([=](World& world) { world.lostPushes = count; });
}
void TestedServer::SetIsRepeating(bool value) {
  Do([=](World& world) { world.isRepeating = value; });
}
void TestedServer::SetIsReordering(bool value) {
  Do([=](World& world) { world.isReordering = value; });
}
void TestedServer::SetAnswersTwice(bool value) {
  Do([=](World& world) { world.answersTwice = value; });
}
void TestedServer::VaryProtocol(std::uint64_t seed) {
  Do([=](World& world) {
    // Clears both hooks first, so that seed 0 leaves them off and another seed starts afresh.
    world.varyPushes = nullptr;
    world.changeNumberedPush = nullptr;
    world.battles->roomIdsPerPlayer = static_cast<int>(seed % 3);
    if (seed == 0) return;
    // Both hooks share one variation, which lives until the last of them is replaced.
    const auto variation = std::make_shared<ProtocolVariation>(seed);
    world.changeNumberedPush = [variation](std::string_view event, std::string& bytes) {
      variation->RenameRooms(event, bytes);
    };
    world.varyPushes = [variation](GameSession& session, const server::PushReason& reason,
                                   ProtocolVariation::Pushes pushes) {
      variation->Push(session, reason, std::move(pushes));
    };
  });
}
void TestedServer::SetRefusesAll(bool value) {
  Do([=](World& world) { world.refusesAll = value; });
}
void TestedServer::Refuse(int status) {
  Do([=](World& world) { world.refusalStatus = status; });
}
void TestedServer::FailDownloads(int count) {
  Do([=](World& world) { world.refusedDownloads = count; });
}
void TestedServer::SetRaceSpeed(int value) {
  Do([=](World& world) { world.battles->speed = value; });
}
void TestedServer::HoldFrames(bool value) {
  Do([=](World& world) { world.battles->isHolding = value; });
}

void TestedServer::AnnounceTable(std::string name, std::string content) {
  Do([=](World& world) {
    server::Table& table = world.tables[name];
    // Allocates a new string instead of changing the old one, so whoever still holds the old
    // content keeps it intact.
    table.content = std::make_shared<std::string>(content);
    table.version = net::GetContentVersion(content);
  });
  ForAll([](GameSession& session) { session.Announce(); });
}

void TestedServer::AnnounceAsset(std::string name, std::string content, bool isRequired) {
  // Earlier offers stay in the map, so each manifest names every asset announced so far.
  offers[name] = std::move(content);
  Do([offers = offers, isRequired](World& world) {
    // A timestamp of 41 gives version 42 and the file manifest.42.
    const std::int64_t version = world.assets.timestamp() + 1;
    boost::json::array all;
    for (const auto& [name, content] : offers) {
      // The file is named after its content, so a changed text gets a new file and an unchanged
      // one keeps its name.
      const std::string file = fmt::format("asset.{}", engine::GetMd5(content));
      world.assetFiles[file] = std::make_shared<std::string>(content);
      all.push_back({{"name", name},
                     {"file", file},
                     {"size", content.size()},
                     {"hash", engine::GetMd5(content)}});
    }
    const std::string list = boost::json::serialize(all),
                      manifest = fmt::format("manifest.{}", version);
    world.assetFiles[manifest] = std::make_shared<std::string>(list);
    world.assets.set_timestamp(version);
    world.assets.set_assetversion(static_cast<std::int32_t>(version));
    world.assets.set_downloadurl(world.baseUrl + "/assets");
    // The world's list has just one entry, the manifest; the assets themselves are listed inside
    // it.
    world.assets.clear_data();
    server_api_params::AssetMeta& meta = *world.assets.add_data();
    meta.set_name("offer");
    meta.set_file(manifest);
    meta.set_size(static_cast<std::int32_t>(list.size()));
    meta.set_hash(engine::GetMd5(list));
    // The flag applies to the manifest as a whole, so the last call decides for earlier offers
    // too.
    meta.set_updatetype(isRequired ? 0 : 1);
  });
  ForAll([](GameSession& session) { session.AnnounceAssets(); });
}

std::vector<std::string> TestedServer::TakeRequestLog() {
  std::promise<std::vector<std::string>> journal;
  // Can capture the local promise by reference, because the function does not return before the
  // promise is fulfilled. The exchange empties the journal for the next call.
  Do([&](World& world) { journal.set_value(std::exchange(world.journal, {})); });
  return journal.get_future().get();
}

}  // namespace racer::test
