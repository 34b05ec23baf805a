#include "net/config/config_manager.h"

#include "core/events/event_bus.h"
#include "core/log/game_log.h"
#include "core/services/player_services.h"
#include "engine/base/log.h"
#include "engine/data/encoding.h"
#include "engine/task/waits.h"
#include "net/config/config_type.h"
#include "net/config/content_version.h"
#include "net/config/language_helper.h"
#include "net/http/base_api.h"
#include "net/push/map_entries.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "proto/launch.pb.h"

namespace racer::net {
namespace {

// The copy on the device when it is new enough.
std::optional<LocalConfigMeta> CheckLocalConfigMeta(const pb::ConfigMeta& announcement) {
  std::optional<LocalConfigMeta> record = Configurator::LoadConfigMeta(announcement.modelname());
  const bool isKept = record && IsUpToDate(*record, announcement.latestversion());
  return isKept ? std::move(record) : std::nullopt;
}

}  // namespace

void ConfigMsgHandler::AddListener() {
  routes.On(WsClientEvents::ConfigReceive,
            engine::Bind<&ConfigMsgHandler::EventConfigReceive>(this));
}

void ConfigMsgHandler::EventConfigReceive(const pb::ConfigControllerPush& push) {
  Mgr.HandleConfigController(push);
}

void ConfigManager::HandleConfigController(const pb::ConfigControllerPush& push) {
  constexpr int MostTables = 200;  // each is a download
  if (push.configmetas_size() > MostTables) {
    return engine::LogError(fmt::format("The server announces {} tables", push.configmetas_size()));
  }
  std::vector<const pb::ConfigMeta*> announcements;
  for (const auto& [name, entry] : UniqueEntries(push.configmetas())) {
    announcements.push_back(&entry->value());
  }
  std::stable_sort(announcements.begin(), announcements.end(),
                   [](const auto* a, const auto* b) { return a->priority() > b->priority(); });

  std::vector<LocalConfigMeta> kept;
  for (const pb::ConfigMeta* announcement : announcements) {
    if (!Configurator::IsModelName(announcement->modelname())) {
      engine::LogWarning("The server announced a table without a proper name");
      continue;
    }
    const int number = ++announced[announcement->modelname()];
    if (std::optional<LocalConfigMeta> record = CheckLocalConfigMeta(*announcement)) {
      kept.push_back(std::move(*record));
    } else {
      RequestConfigContent({*announcement, number});
    }
  }
  AddConfigFinish(kept);
}

void ConfigManager::RequestConfigContent(Wanted wanted) {
  const auto request = std::make_shared<BaseAPI>();
  request->RequestContentType = RequestContentType::File;
  // After a logout the next login asks again.
  const engine::Ref<ConfigManager> self = this;
  request->OnSuccessBytes = [self, wanted](const std::string& bytes) {
    if (self) self->OnRequestConfigContentSuccess(wanted, bytes);
  };
  request->OnError = [self, wanted](int code, const std::string& message) {
    if (self) self->OnRequestConfigContentError(wanted, message, code);
  };
  request->SendRequest(HttpClientBuilder().SetFullUrl(wanted.announcement.downloadurl()));
}

void ConfigManager::OnRequestConfigContentSuccess(const Wanted& wanted, const std::string& bytes) {
  const pb::ConfigMeta& announcement = wanted.announcement;
  // A hotspot's login page or half a file must not take the place of a table.
  if (!Configurator::IsTable(announcement.modelname(), bytes)) {
    return OnRequestConfigContentError(wanted, "no table", -1);
  }
  // One that was announced later may have arrived first, or be on its way.
  if (const auto newer = CheckLocalConfigMeta(announcement)) return AddConfigFinish({*newer});
  const bool isCounted = announcement.latestversion() >= 0;
  if (!isCounted && announced[announcement.modelname()] != wanted.announcements) return;
  LocalConfigMeta record;
  record.ModelName = announcement.modelname();
  record.LatestVersion = announcement.latestversion();
  record.MinVersion = announcement.minversion();
  record.DownloadUrl = announcement.downloadurl();
  record.Content = engine::EncodeBase64(bytes);
  Configurator::WriteNewestConfig(record);
  AddConfigFinish({record});
}

void ConfigManager::OnRequestConfigContentError(const Wanted& wanted, const std::string& message,
                                                int code) {
  const std::string text = fmt::format("{}_{}@{}@{}", wanted.announcement.modelname(),
                                       wanted.announcement.latestversion(), code, message);
  engine::LogWarning("A table could not be downloaded: " + text);
  core::Bus().Publish(EventConfigError{text});
  engine::StartTask(RequestAgain(this, wanted));
}

engine::Task<> ConfigManager::RequestAgain(engine::Ref<ConfigManager> self, Wanted wanted) {
  constexpr int LongestWait = 60;  // seconds
  const int wait = std::min(1 << std::min(wanted.failures, 6), LongestWait);
  co_await engine::RealSeconds(wait);
  // A later announcement counts.
  if (!self || self->announced[wanted.announcement.modelname()] != wanted.announcements) co_return;
  ++wanted.failures;
  self->RequestConfigContent(std::move(wanted));
}

void ConfigManager::AddConfigFinish(const std::vector<LocalConfigMeta>& records) {
  if (records.empty()) return;
  pb::LaunchConfigConfirmReq confirmation;
  for (const LocalConfigMeta& record : records) {
    core::GameLogManager::Instance().Log("ConfigManager AddConfigFinish configName => " +
                                         record.ModelName);
    engine::Guard(record.ModelName, [&] { DispatchConfigUpdate(record); });
    confirmation.add_modelname(record.ModelName);
  }
  WsClient::Instance().SendEvent(WsClientEvents::LaunchReadyConfig, confirmation);
}

void ConfigManager::DispatchConfigUpdate(const LocalConfigMeta& record) {
  if (record.ModelName == ConfigType::LanguageCfg) {
    LanguageHelper::HandleConfig(record);
    return;
  }
  core::Bus().Publish(EventConfigUpdate{record});
  core::Bus().Publish(EventConfigUpdated{record.ModelName});
}

RACER_PLAYER_SERVICE(ConfigManager);

}  // namespace racer::net
