/*
 * Declares the implementation of the platform API that works through native classes. Initialize
 * must come first, because it fills the pointers on which the other methods depend. Before that,
 * calls behave as they do after a failed lookup.
 */
#pragma once

#include "core/platform/platform_api.h"

namespace racer::core {

// A declaration is enough here, because the class holds only pointers to NativeClass.
class NativeClass;

// Forwards all calls to five native classes. If a class could not be loaded, its methods do nothing
// or return a default value.
class AndroidAPI : public IPlatformAPI {
 public:
  void Initialize() override;
  // Answered here without a native class, so it holds even before Initialize.
  bool GetFBClassicLoginEnable() override { return true; }
  std::string GetHttpHeader() override;
  std::string GetDeviceId() override;
  std::string GetAppId() override;
  int GetVersionCode() override;
  void ContactUs() override;
  void RateUs() override;
  bool IsAppInstalled(const std::string& appStoreId) override;
  bool OpenInMarket(const std::string& appStoreId) override;
  void Vibrate(int vibrateTime) override;
  // Returns an empty text if the bridge is not loaded, which callers cannot tell from an empty
  // result.
  std::string eud(const std::string& str) override;
  std::string eudd(const std::string& str) override;
  void SetLanguage(const std::string& language) override;
  void CopyToClipboard(const std::string& input) override;
  void ReportEvent(const std::string& category, const Any& action, const Any& label) override;
  void ReportRealTimeEvent(const std::string& category, const Any& action,
                           const std::string& label) override;
  void ReportBasicAnalytics(const std::string& type) override;
  void ReportEventByFireBase(const std::string& eventName, const std::string& paramsJson) override;
  void RecordFbAppEvent(const std::string& name) override;
  void RecordFbAppEvent(const std::string& name, const std::string& valueToSumString,
                        const std::string& paramsString) override;
  void RecordPurchaseSuccess(const std::string& valueToSumString,
                             const std::string& paramsString) override;
  void SaveUserInfo(const std::string& userId, const std::string& token) override;
  void HidePlatformSplash() override;
  void RestartShowSplash() override;
  void EndPreLoadingAnim() override;
  // Returns -1 if the utility class is not loaded.
  float GetSafeAreaTopHeight() override;

 private:
  // The five pointers refer to classes that NativeClass::Load returns by reference, so this object
  // must not delete them. Each stays null until its own lookup succeeds.
  const NativeClass* activityClass = nullptr;
  const NativeClass* engineBridgeClass = nullptr;
  const NativeClass* androidUtility = nullptr;
  const NativeClass* analyticsHelperClass = nullptr;
  const NativeClass* firebaseAnalyticsHelperClass = nullptr;
};

}  // namespace racer::core
