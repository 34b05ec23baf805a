#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "net/push/routes.h"
#include "net/ws/pb.h"

namespace racer::race {

class GameEnvMgr;

class GameEnvMgrHandler : public net::ManagerMsgHandler<GameEnvMgr> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Weather and ground of the race themes during a period, in Unix seconds of server time.
struct GameEnvData {
  std::int64_t Start = 0;
  std::int64_t End = 0;  // exclusive; -1 if it does not end
  engine::OrderedMap<std::int32_t, pb::EnvironmentInfo> EnvInfo;  // by theme
};

// The race environments sent by the server. Available as Context::Services<GameEnvMgr>().
class GameEnvMgr : public core::ManagerOf<GameEnvMgr, GameEnvMgrHandler> {
 public:
  std::vector<GameEnvData> Environments;

  void RaceEnvironmentSync(const pb::EnvironmentSync& message);
  // Empty if no environment is known for the current time.
  std::optional<pb::EnvironmentInfo> GetCurEnv(std::int32_t scenesType) const;
};

struct GameEnvUtils {
  static std::string GetIcon(std::int32_t weather);  // the icon's name
  static std::string GetWindDesc(std::int32_t wind);
  static std::string GetDesc(std::int32_t hardness);
};

}  // namespace racer::race
