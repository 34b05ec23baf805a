#pragma once

#include <functional>
#include <string>

#include "net/config/race_records.h"
#include "server/battle/announcer.h"
#include "server/items.h"

namespace racer::server {

// Everything that is needed to create the room of a race, and to restore it after a restart of the
// server.
struct RoomPlan {
  net::CompetitionType type = net::CompetitionType::None;
  std::string roomId, roomRule;  // the rule as JSON text
  int mapId = 0;
  std::uint64_t seed = 0;
  // If above 1, the presentation of the athletes before the start is shorter.
  int firstFrame = 1;
  std::string userId;                           // the player's id
  int activityId = 0;                           // the time trial or relay; 0 in other races
  int opponentScore = 0;                        // the rival's score in the arena
  std::vector<server_api_params::Reward> paid;  // refunded if the match is canceled
  std::vector<Entrant> entrants;
  BOOST_DESCRIBE_CLASS(RoomPlan, (),
                       (type, roomId, roomRule, mapId, seed, firstFrame, userId, activityId,
                        opponentScore, paid, entrants),
                       (), ())
};

// Returns the points for each place in races of this type, or an empty list if there are no points.
std::vector<int> GetPointsByRank(net::CompetitionType type);

// A race with one player. Sends the frames and handles the player's input. The race starts when the
// player connects, or after a while without them. It continues if the connection drops.
class BattleRoom {
 public:
  using Send = std::function<void(std::string frame)>;
  // Deducts the costs and returns the new balances, or nothing if the player cannot afford them.
  using Pay = std::function<std::optional<std::map<int, std::int64_t>>(
      const std::vector<core::RewardData>& costs)>;

  BattleRoom(RoomPlan plan, Pay pay);

  const RoomPlan plan;
  const RaceSimulation& GetRace() const { return race; }

  // Replaces an earlier connection. A later call of Disconnect for the earlier one does nothing.
  void Connect(const void* connection, Send send);
  void Disconnect(const void* connection);
  void Receive(std::string_view frame);
  // Advances by one frame. If sendsFrames is false, no frame is sent, as if the connection had
  // stalled.
  void Advance(bool sendsFrames);
  // Advances to this frame without sending any frames.
  void SkipTo(int frameId);
  // Called when the player leaves. The race counts as quit, unless all the player's athletes have
  // finished.
  void Leave();

  // Whether the player has ever connected.
  bool HasConnected() const { return connection != nullptr; }
  bool HasEnded() const { return endFrames <= 0; }
  bool HasQuit() const { return hasQuit; }
  // The items that the player has used up in the race, as negative counts by item id.
  const std::map<int, std::int64_t>& GetSpending() const { return spending; }
  // How many items the player has used during the race, including those bought in it.
  int GetUsedItems() const { return usedItems; }
  // How often the player has blown the whistle.
  int GetWhistles() const;

 private:
  void Push(const std::string& event, const google::protobuf::Message* message = nullptr);
  void PushCountDown();
  void PushFinishes(std::size_t first);
  void Handle(const std::string& event, const std::vector<int>& values);
  void Follow(const Runner& followed);
  void UseItem(Runner& runner, int itemId);
  bool Buy(Runner& runner, int itemId);

  const Pay pay;
  RaceSimulation race;
  Announcer announcer{race};
  const void* connection = nullptr;
  Send send;
  bool hasBegun = false, hasQuit = false;
  int waitFrames = 100;  // until the race starts without the player
  int endFrames = 15;    // left to send after the last runner has finished
  std::map<int, std::int64_t> spending;
  int usedItems = 0;
};

}  // namespace racer::server
