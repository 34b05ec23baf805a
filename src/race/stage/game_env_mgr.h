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

// Weather and ground of the race themes for a span of server time, in Unix seconds.
struct GameEnvData {
  std::int64_t Start = 0;
  std::int64_t End = 0;  // the first second after it; -1: it does not end
  engine::OrderedMap<std::int32_t, pb::EnvironmentInfo> EnvInfo;  // by theme
};

// The environments that the server has announced. Reached with Context::Services<GameEnvMgr>().
class GameEnvMgr : public core::ManagerOf<GameEnvMgr, GameEnvMgrHandler> {
 public:
  std::vector<GameEnvData> Environments;

  void RaceEnvironmentSync(const pb::EnvironmentSync& message);
  // Nothing when none is known for now.
  std::optional<pb::EnvironmentInfo> GetCurEnv(std::int32_t scenesType) const;
};

struct GameEnvUtils {
  static std::string GetIcon(std::int32_t weather);  // its name
  static std::string GetWindDesc(std::int32_t wind);
  static std::string GetDesc(std::int32_t hardness);
};

}  // namespace racer::race
