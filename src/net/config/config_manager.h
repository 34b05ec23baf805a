#pragma once

#include "net/config/configurator.h"
#include "net/push/routes.h"
#include "net/ws/pb.h"
#include "proto/config.pb.h"

namespace racer::net {

class ConfigManager;

class ConfigMsgHandler : public net::ManagerMsgHandler<ConfigManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void EventConfigReceive(const pb::ConfigControllerPush& push);
};

// Published on the app's bus, in this order, for each table that the server has announced and the
// game now holds, also when it held it before. The language table goes to the texts instead.
struct EventConfigUpdate {
  net::LocalConfigMeta LocalConfigMeta;
};
struct EventConfigUpdated {
  std::string ModelName;
};
// A download failed; the earlier copy stays in use. For analytics, as "http_error".
struct EventConfigError {
  std::string Text;
};

// Keeps the configuration tables as new as the server announces them, and confirms to the server
// which ones the game holds.
class ConfigManager : public core::ManagerOf<ConfigManager, ConfigMsgHandler> {
 public:
  void HandleConfigController(const pb::ConfigControllerPush& push);

 private:
  void RequestConfigContent(const pb::ConfigMeta& announcement);
  static void OnRequestConfigContentSuccess(const pb::ConfigMeta& announcement,
                                            const std::string& bytes);
  static void OnRequestConfigContentError(const pb::ConfigMeta& announcement,
                                          const std::string& message, int code);
  static void AddConfigFinish(const std::vector<LocalConfigMeta>& records);
  static void DispatchConfigUpdate(const LocalConfigMeta& record);
};

}  // namespace racer::net
