#pragma once

#include <string>

#include "engine/data/format.h"

namespace racer::core {

// What the game asks of the machine's own side: who this device is, analytics, purchases,
// clipboard, rating. Reached through Reg::PlatformAPI(). Texts are empty where the native side is
// missing.
class IPlatformAPI {
 public:
  // A number or a text; it is sent as text.
  using Any = engine::FormatArgument;

  virtual ~IPlatformAPI() = default;
  // Once, before anything else is asked.
  virtual void Initialize() = 0;

  virtual bool GetFBClassicLoginEnable() = 0;
  // The basic-info header of every request to a server.
  virtual std::string GetHttpHeader() = 0;
  // Logs a guest in: never log or show it.
  virtual std::string GetDeviceId() = 0;
  virtual std::string GetAppId() = 0;
  virtual int GetVersionCode() = 0;

  virtual void ContactUs() = 0;
  virtual void RateUs() = 0;
  virtual bool IsAppInstalled(const std::string& appStoreId) = 0;
  virtual bool OpenInMarket(const std::string& appStoreId) = 0;
  virtual void Vibrate(int vibrateTime) = 0;  // milliseconds

  // Undoes eudd and the Base64 over it: eud(EncodeBase64(eudd(text))) == text.
  virtual std::string eud(const std::string& str) = 0;
  virtual std::string eudd(const std::string& str) = 0;

  virtual void SetLanguage(const std::string& language) = 0;
  virtual void CopyToClipboard(const std::string& input) = 0;

  virtual void ReportEvent(const std::string& category, const Any& action,
                           const Any& label = "") = 0;
  virtual void ReportRealTimeEvent(const std::string& category, const Any& action,
                                   const std::string& label) = 0;
  virtual void ReportBasicAnalytics(const std::string& type) = 0;
  virtual void ReportEventByFireBase(const std::string& eventName,
                                     const std::string& paramsJson) = 0;
  virtual void RecordFbAppEvent(const std::string& name) = 0;
  virtual void RecordFbAppEvent(const std::string& name, const std::string& valueToSumString,
                                const std::string& paramsString) = 0;
  virtual void RecordPurchaseSuccess(const std::string& valueToSumString,
                                     const std::string& paramsString) = 0;
  virtual void SaveUserInfo(const std::string& userId, const std::string& token) = 0;

  virtual void HidePlatformSplash() = 0;
  virtual void RestartShowSplash() = 0;
  virtual void EndPreLoadingAnim() = 0;
  // Pixels; -1 when unknown.
  virtual float GetSafeAreaTopHeight() = 0;
};

}  // namespace racer::core
