/*
 * Answers platform requests with fixed test data, log lines and a device id derived from the
 * computer. The id is kept in a static field and in the preferences, so the hardware address is
 * read only if neither has one. Scrambling and the clipboard do real work here.
 */
#include "core/platform/default_api.h"

#include <fstream>

#include "core/platform/scrambler.h"
#include "core/settings/player_prefs.h"
#include "engine/base/log.h"
#include "engine/data/encoding.h"
#include "engine/loop/engine.h"

namespace racer::core {
namespace {

// Returns the hardware address of the first network card that has one.
std::string ReadHardwareAddress() {
  // This name is tried before the others, whether or not such a card exists.
  std::vector<std::filesystem::path> cards{"/sys/class/net/en0"};
  std::error_code error;
  // With the error code, a folder that cannot be opened gives an empty loop instead of an
  // exception.
  for (const auto& card : std::filesystem::directory_iterator("/sys/class/net", error)) {
    cards.push_back(card.path());
  }
  // Directory order is unspecified, so sorting keeps the choice the same between runs. The first
  // entry keeps its place.
  std::sort(cards.begin() + 1, cards.end());
  for (const auto& card : cards) {
    std::string address;
    std::ifstream(card / "address") >> address;
    // Skips an address that could not be read, which is empty, and one of zeros only, such as
    // 00:00:00:00:00:00.
    if (address.find_first_not_of("0:") != std::string::npos) return address;
  }
  return {};
}

}  // namespace

std::string DefaultAPI::GetHttpHeader() {
  return engine::EncodeBase64(
      R"({"svc":25,"cvc":1550,"device":"test","uid":"test","chan":"10001","adid":"",)"
      R"("gaid":"test","network":"wifi","lang":"en_US","pf":"android","appid":258})");
}

std::string DefaultAPI::GetDeviceId() {
  // Looks in memory first, then in the preferences. A computed id is stored, so a later change of
  // network card does not alter it.
  if (testDeviceId.empty()) testDeviceId = CPlayerPrefs::GetString(DeviceIdKey);
  if (testDeviceId.empty()) {
    testDeviceId = engine::GetMd5(ReadHardwareAddress());
    CPlayerPrefs::SetString(DeviceIdKey, testDeviceId);
  }
  // Returns a JSON object, not the bare id. The doubled braces print as single ones.
  return fmt::format(R"({{"deviceId":"{}"}})", testDeviceId);
}

std::string DefaultAPI::eud(const std::string& str) {
  // The input must be Base64; if it cannot be decoded, an empty text is scrambled instead.
  return Scramble(engine::DecodeBase64(str).value_or(""));
}
std::string DefaultAPI::eudd(const std::string& str) { return Scramble(str); }

void DefaultAPI::CopyToClipboard(const std::string& input) {
  engine::Engine::Instance().GetHost().SetClipboard(input);
}

void DefaultAPI::ContactUs() { engine::LogInfo("ContactUs"); }
void DefaultAPI::ReportEvent(const std::string& category, const Any& action, const Any& label) {
  engine::LogInfo(engine::Format("ReportEvent,{0},{1},{2}", category, action, label));
}
void DefaultAPI::ReportRealTimeEvent(const std::string& category, const Any& action,
                                     const std::string& label) {
  engine::LogInfo(engine::Format("ReportRealTimeEvent,{0},{1},{2}", category, action, label));
}
void DefaultAPI::ReportBasicAnalytics(const std::string& type) {
  engine::LogInfo("ReportBasicAnalytics type:" + type);
}
void DefaultAPI::ReportEventByFireBase(const std::string& eventName,
                                       const std::string& paramsJson) {
  engine::LogInfo("ReportEventByFireBase eventName:" + eventName + " paramsJson" + paramsJson);
}
void DefaultAPI::HidePlatformSplash() { engine::LogInfo("########## HidePlatformSplash"); }
void DefaultAPI::RestartShowSplash() { engine::LogInfo("########## RestartShowSplash"); }
void DefaultAPI::EndPreLoadingAnim() { engine::LogInfo("########## EndPreLoadingAnim"); }

}  // namespace racer::core
