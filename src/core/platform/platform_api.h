#pragma once

#include <string>

#include "engine/data/format.h"

namespace racer::core {

// The platform's native functions: device identity, analytics, purchases, clipboard and rating.
// Available as Reg::PlatformAPI(). Methods return a default if the native class is missing.
class IPlatformAPI {
 public:
  // A number or a text, sent as text.
  using Any = engine::FormatArgument;

  virtual ~IPlatformAPI() = default;
  // Call it once, before all other methods.
  virtual void Initialize() = 0;

  virtual bool GetFBClassicLoginEnable() = 0;
  // The header with basic device information for every request to a server.
  virtual std::string GetHttpHeader() = 0;
  // Grants access to a guest's account. Never log or show it.
  virtual std::string GetDeviceId() = 0;
  virtual std::string GetAppId() = 0;
  virtual int GetVersionCode() = 0;

  virtual void ContactUs() = 0;
  virtual void RateUs() = 0;
  virtual bool IsAppInstalled(const std::string& appStoreId) = 0;
  virtual bool OpenInMarket(const std::string& appStoreId) = 0;
  virtual void Vibrate(int vibrateTime) = 0;  // milliseconds

  // eudd scrambles a text. eud decodes Base64 and unscrambles the result:
  // eud(EncodeBase64(eudd(text))) == text.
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
  // Returns the height in pixels; -1 if unknown.
  virtual float GetSafeAreaTopHeight() = 0;
};

}  // namespace racer::core
