#include "net/config/config_manager.h"

#include "core/events/event_bus.h"
#include "core/log/game_log.h"
#include "core/services/player_services.h"
#include "engine/base/log.h"
#include "engine/data/encoding.h"
#include "engine/net/url.h"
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

constexpr int LongestWait = 60;  // seconds

// Returns the copy on the device if it is up to date.
std::optional<LocalConfigMeta> CheckLocalConfigMeta(const pb::ConfigMeta& announcement) {
  std::optional<LocalConfigMeta> record = Configurator::LoadConfigMeta(announcement.modelname());
  const bool isKept = record && IsUpToDate(*record, announcement.latestversion());
  return isKept ? std::move(record) : std::nullopt;
}

bool IsDownloadAllowed(const pb::ConfigMeta& announcement) {
  const std::optional<engine::Url> url = engine::ParseUrl(announcement.downloadurl());
  return url && engine::IsAllowed(*url) && Configurator::IsModelName(announcement.modelname());
}

// Confirms tables, even unusable ones, because the server lets the player in only after all tables
// are confirmed.
void Confirm(const std::vector<std::string>& names) {
  if (names.empty()) return;
  pb::LaunchConfigConfirmReq confirmation;
  confirmation.mutable_modelname()->Add(names.begin(), names.end());
  WsClient::Instance().SendEvent(WsClientEvents::LaunchReadyConfig, confirmation);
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
  constexpr int MaxDownloads = 200;
  std::vector<const pb::ConfigMeta*> announcements;
  for (const auto& [name, entry] : UniqueEntries(push.configmetas())) {
    announcements.push_back(&entry->value());
  }
  std::ranges::stable_sort(
      announcements, [](const auto* a, const auto* b) { return a->priority() > b->priority(); });

  std::vector<LocalConfigMeta> kept;
  std::vector<std::string> refused;
  int downloads = 0;
  for (const pb::ConfigMeta* announcement : announcements) {
    const int number = ++announced[announcement->modelname()];
    if (std::optional<LocalConfigMeta> record = CheckLocalConfigMeta(*announcement)) {
      kept.push_back(std::move(*record));
    } else if (downloads < MaxDownloads && IsDownloadAllowed(*announcement)) {
      ++downloads;
      RequestConfigContent({*announcement, number});
    } else {
      engine::LogWarning("The server announces a table that the game does not ask for");
      refused.push_back(announcement->modelname());
    }
  }
  AddConfigFinish(kept);
  Confirm(refused);
}

void ConfigManager::RequestConfigContent(Wanted wanted) {
  const auto request = std::make_shared<BaseAPI>();
  request->RequestContentType = RequestContentType::File;
  // Null after a logout during the download. The next login requests the tables again.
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
  // A hotspot's login page or a truncated file must not replace a table.
  if (!Configurator::IsTable(announcement.modelname(), bytes)) return Refuse(wanted);
  // Drops this copy if a newer one has arrived first. Copies without a version number cannot be
  // compared, so such a copy is dropped if its table has been announced again.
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

// Downloads an invalid table only once more, because it may have been truncated or requested too
// early.
void ConfigManager::Refuse(Wanted wanted) {
  Report(wanted, "invalid table", -1);
  Confirm({wanted.announcement.modelname()});
  if (std::exchange(wanted.isRefused, true)) return;
  engine::StartTask(RequestAgain(this, std::move(wanted), LongestWait));
}

// Tries the download again. After three failures, also confirms the table to the server, as if it
// had arrived. The player can then play with the earlier copy.
void ConfigManager::OnRequestConfigContentError(Wanted wanted, const std::string& message,
                                                int code) {
  constexpr int MaxFailures = 3;
  Report(wanted, message, code);
  const int wait = std::min(1 << std::min(wanted.failures, 6), LongestWait);
  if (++wanted.failures == MaxFailures) Confirm({wanted.announcement.modelname()});
  engine::StartTask(RequestAgain(this, std::move(wanted), wait));
}

void ConfigManager::Report(const Wanted& wanted, const std::string& message, int code) {
  const std::string text = fmt::format("{}_{}@{}@{}", wanted.announcement.modelname(),
                                       wanted.announcement.latestversion(), code, message);
  engine::LogWarning("A table could not be downloaded: " + text);
  core::Bus().Publish(EventConfigError{text});
}

engine::Task<> ConfigManager::RequestAgain(engine::Ref<ConfigManager> self, Wanted wanted,
                                           int seconds) {
  co_await engine::RealSeconds(seconds);
  // Stops if the table has been announced again, because the new announcement has its own download.
  if (!self || self->announced[wanted.announcement.modelname()] != wanted.announcements) co_return;
  self->RequestConfigContent(std::move(wanted));
}

void ConfigManager::AddConfigFinish(const std::vector<LocalConfigMeta>& records) {
  std::vector<std::string> names;
  for (const LocalConfigMeta& record : records) {
    core::GameLogManager::Instance().Log("ConfigManager AddConfigFinish configName => " +
                                         record.ModelName);
    engine::Guard(record.ModelName, [&] { DispatchConfigUpdate(record); });
    names.push_back(record.ModelName);
  }
  Confirm(names);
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
