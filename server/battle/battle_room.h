#pragma once

#include <functional>
#include <string>

#include "net/config/race_records.h"
#include "server/battle/announcer.h"
#include "server/items.h"

namespace racer::server {

// All that makes a room, so that it can be made again after a restart.
struct RoomPlan {
  net::CompetitionType type = net::CompetitionType::None;
  std::string roomId, roomRule;  // the rule as JSON text
  int mapId = 0;
  std::uint64_t seed = 0;
  int firstFrame = 1;                           // a later one shortens the presentation
  std::string userId;                           // of the player
  int activityId = 0;                           // of a time trial or relay
  int opponentScore = 0;                        // in the arena
  std::vector<server_api_params::Reward> paid;  // comes back when the race is not found
  std::vector<Entrant> entrants;
  BOOST_DESCRIBE_CLASS(RoomPlan, (),
                       (type, roomId, roomRule, mapId, seed, firstFrame, userId, activityId,
                        opponentScore, paid, entrants),
                       (), ())
};

// What places bring in races of that kind; nothing where they bring no points.
std::vector<int> GetPointsByRank(net::CompetitionType type);

// A race with a player: tells the frames, takes the inputs. It begins when the player connects, or
// without him when he does not come, and goes on when the connection breaks.
class BattleRoom {
 public:
  using Send = std::function<void(std::string frame)>;
  // Takes the costs from the player and gives what he has left of each; nothing when it is too
  // little.
  using Pay = std::function<std::optional<std::map<int, std::int64_t>>(
      const std::vector<core::RewardData>& costs)>;

  BattleRoom(RoomPlan plan, Pay pay);

  const RoomPlan plan;
  const RaceSimulation& GetRace() const { return race; }

  // A later connection replaces an earlier one, whose end then means nothing.
  void Connect(const void* connection, Send send);
  void Disconnect(const void* connection);
  void Receive(std::string_view frame);
  // One frame further. Unheard, the player's side gets nothing, as when the line hangs.
  void Advance(bool isHeard);
  // To where the race would be after a pause.
  void SkipTo(int frameId);
  // The player goes. Once his athletes have arrived their places are his all the same.
  void Leave();

  // Whether the player has ever been there.
  bool HasMet() const { return connection != nullptr; }
  bool HasEnded() const { return endFrames <= 0; }
  bool HasQuit() const { return hasQuit; }
  // What the player has used up of what he had, by item id; negative.
  const std::map<int, std::int64_t>& GetSpending() const { return spending; }
  // How often he has blown the whistle.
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
  int waitFrames = 100;  // for the player
  int endFrames = 15;    // that are told after the last one has arrived
  std::map<int, std::int64_t> spending;
};

}  // namespace racer::server
