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

// Keeps the configuration tables as new as the server announces them, and confirms each that has
// come. A download that fails is tried again until it succeeds. One that the game cannot use leaves
// the earlier copy in use and is asked for once more, then only when it is announced anew.
class ConfigManager : public core::ManagerOf<ConfigManager, ConfigMsgHandler> {
 public:
  void HandleConfigController(const pb::ConfigControllerPush& push);

 private:
  // A table that is not there yet.
  struct Wanted {
    pb::ConfigMeta announcement;
    int announcements = 0;  // of this table, with this one
    int failures = 0;
    bool isRefused = false;  // it has come, and was no such table
  };
  void RequestConfigContent(Wanted wanted);
  void OnRequestConfigContentSuccess(const Wanted& wanted, const std::string& bytes);
  void OnRequestConfigContentError(Wanted wanted, const std::string& message, int code);
  void Refuse(Wanted wanted);
  static void Report(const Wanted& wanted, const std::string& message, int code);
  static engine::Task<> RequestAgain(engine::Ref<ConfigManager> self, Wanted wanted, int seconds);
  static void AddConfigFinish(const std::vector<LocalConfigMeta>& records);
  static void DispatchConfigUpdate(const LocalConfigMeta& record);

  std::map<std::string, int> announced;  // how often, by the names of tables
};

}  // namespace racer::net
