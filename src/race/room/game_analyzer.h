#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/singleton.h"
#include "proto/battle_response.pb.h"
#include "proto/message.pb.h"

namespace racer::engine {
class Text;
}

namespace racer::race {

// Measures the connection during a race, and counts the player's actions. Without the race scene
// the static functions do nothing.
class GameAnalyzer : public engine::MonoSingleton<GameAnalyzer> {
 public:
  static void RecordSend(const proto::Msg& msg);
  // Measures the ping: how long the battle server takes to return a message's sequence number.
  static void RecordReceive(const proto::Msg& msg);
  static void RecordWhistleUsed();
  // Called with each item state. Counts a use whenever the cooldown rises.
  static void RecordItemUsed(const response::ItemState& itemState);
  // Sends the connection's quality to the server.
  static void SendRunReport();

  void OnUpdate() override;

 private:
  struct Waiting {
    std::string seq;
    std::int64_t sendTime;
    bool isReported;  // whether it was already reported as late
  };
  struct ItemUse {
    int UseCnt = 0, LastCd = 0;
  };

  void AddPing(std::int64_t ping);
  void CheckTimeout();
  void CountFrame();

  engine::Ref<engine::Text> pingText, fpsText;
  float updateInterval = 0.5f;  // seconds between FPS samples

  std::vector<Waiting> waiting;  // sent messages, until acknowledged
  std::vector<std::int64_t> latestPings;
  int pingCount = 0;
  std::int64_t totalPingTime = 0, lastPingTime = 0;
  std::int64_t minPingTime = std::numeric_limits<std::int64_t>::max();
  std::int64_t maxPingTime = std::numeric_limits<std::int64_t>::min();
  float sinceCheck = 0;  // milliseconds
  float fps = 0;
  int frames = 0;
  double lastSample = 0;
  int whistleUsed = 0;
  std::map<int, ItemUse> itemUses;

  BOOST_DESCRIBE_CLASS(GameAnalyzer, (Component), (), (), (pingText, fpsText, updateInterval))
};

}  // namespace racer::race
