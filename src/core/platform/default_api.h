/*
 * Declares a platform API that needs no setup and can be used at once. Requests that make no sense
 * without a phone have empty bodies or constant answers here, and the rest are in the source file.
 * The constants repeat values of the fixed HTTP header there, so the two must change together.
 */
#pragma once

#include "core/platform/platform_api.h"
#include "core/settings/pref_keys.h"

namespace racer::core {

// An implementation without native classes. It has a test identity and logs what it would send.
class DefaultAPI : public IPlatformAPI {
 public:
  // Under another key, a stored id would not be found and GetDeviceId would compute one again.
  static constexpr DeviceKey DeviceIdKey{"DeviceIdKey"};

  void Initialize() override {}
  bool GetFBClassicLoginEnable() override { return true; }
  std::string GetHttpHeader() override;
  std::string GetDeviceId() override;
  // The same number as appid in the header that GetHttpHeader returns.
  std::string GetAppId() override { return "258"; }
  // The same number as cvc in that header.
  int GetVersionCode() override { return 1550; }
  void ContactUs() override;
  void RateUs() override {}
  bool IsAppInstalled(const std::string&) override { return false; }
  bool OpenInMarket(const std::string&) override { return false; }
  void Vibrate(int) override {}
  std::string eud(const std::string& str) override;
  std::string eudd(const std::string& str) override;
  void SetLanguage(const std::string&) override {}
  void CopyToClipboard(const std::string& input) override;
  void ReportEvent(const std::string& category, const Any& action, const Any& label) override;
  void ReportRealTimeEvent(const std::string& category, const Any& action,
                           const std::string& label) override;
  void ReportBasicAnalytics(const std::string& type) override;
  void ReportEventByFireBase(const std::string& eventName, const std::string& paramsJson) override;
  void RecordFbAppEvent(const std::string&) override {}
  void RecordFbAppEvent(const std::string&, const std::string&, const std::string&) override {}
  void RecordPurchaseSuccess(const std::string&, const std::string&) override {}
  void SaveUserInfo(const std::string&, const std::string&) override {}
  void HidePlatformSplash() override;
  void RestartShowSplash() override;
  void EndPreLoadingAnim() override;
  // The value that AndroidAPI also returns when it cannot ask its utility class.
  float GetSafeAreaTopHeight() override { return -1; }

 private:
  // Shared by all instances, and empty until the first call of GetDeviceId.
  static inline std::string testDeviceId;
};

}  // namespace racer::core
