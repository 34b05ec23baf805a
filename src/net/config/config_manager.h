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

// EventConfigUpdate and then EventConfigUpdated are published for each table that the server
// announces, once the game has it. Neither is published for the language table, which updates the
// texts instead.
struct EventConfigUpdate {
  net::LocalConfigMeta LocalConfigMeta;
};
struct EventConfigUpdated {
  std::string ModelName;
};
// Published for analytics when a download has failed. The earlier copy stays in use.
struct EventConfigError {
  std::string Text;
};

// Keeps the configuration tables up to date with the server's announcements, and confirms each
// table. A failed download is retried until it succeeds. An invalid table is downloaded once more,
// then only after a new announcement; the earlier copy stays in use.
class ConfigManager : public core::ManagerOf<ConfigManager, ConfigMsgHandler> {
 public:
  void HandleConfigController(const pb::ConfigControllerPush& push);

 private:
  // A table that has yet to be downloaded.
  struct Wanted {
    pb::ConfigMeta announcement;
    int announcements = 0;  // number of announcements of the table, up to this one
    int failures = 0;
    bool isRefused = false;  // it was downloaded before, and was invalid
  };
  void RequestConfigContent(Wanted wanted);
  void OnRequestConfigContentSuccess(const Wanted& wanted, const std::string& bytes);
  void OnRequestConfigContentError(Wanted wanted, const std::string& message, int code);
  void Refuse(Wanted wanted);
  static void Report(const Wanted& wanted, const std::string& message, int code);
  static engine::Task<> RequestAgain(engine::Ref<ConfigManager> self, Wanted wanted, int seconds);
  static void AddConfigFinish(const std::vector<LocalConfigMeta>& records);
  static void DispatchConfigUpdate(const LocalConfigMeta& record);

  std::map<std::string, int> announced;  // how often each table was announced, by name
};

}  // namespace racer::net
