#pragma once

#include <string>
#include <string_view>

namespace racer::core {

struct FireBaseEventName {
  static constexpr std::string_view Login = "login";
  static constexpr std::string_view AssetCheck = "asset_check";
  static constexpr std::string_view AssetCheckDone = "asset_check_done";
  static constexpr std::string_view HotUpdateChecking = "hot_update_checking";
  static constexpr std::string_view HotUpdateDownloadStart = "hot_update_download_start";
  static constexpr std::string_view HotUpdateDownloadFail = "hot_update_download_fail";
  static constexpr std::string_view HotUpdateDownloadOptionalFail =
      "hot_update_download_optional_fail";
  static constexpr std::string_view HotUpdateDownloadSuccess = "hot_update_download_success";
  static constexpr std::string_view HotUpdatePreDownload = "hot_update_pre_download";
  static constexpr std::string_view MapError = "map_error";
  static constexpr std::string_view BattleFinishError = "battle_finish_error";
  static constexpr std::string_view WsError = "ws_error";
  static constexpr std::string_view HttpError = "http_error";
  static constexpr std::string_view OnApplicationPause = "on_application_pause";
};

struct FireBaseParamsName {
  static constexpr std::string_view PARAMS_INFO = "info";
  static constexpr std::string_view PARAMS_EXT = "ext";
  static constexpr std::string_view PARAMS_LOCAL_TIME = "localTime";
};

// Sends analytics events through the platform API.
class FirebaseAnalyticsUtil {
 public:
  // If `info` is empty, the player's trophies, experience, coins, green gems and milk are sent.
  static void SendEvent(std::string_view eventName, const std::string& ext = {},
                        const std::string& info = {});

  // Returns the text to send if `info` is empty. Null until the currency manager starts.
  static inline std::string (*GetBasicInfo)() = nullptr;
};

}  // namespace racer::core
