/*
 * Passes the result of a Game Center sign-in from native code to the handlers of the current
 * attempt. Login stores both handlers, and the first report, success or failure, removes both, so
 * an attempt is answered at most once.
 */
#include "launch/account/links/game_center_verify.h"

#include "engine/data/json.h"

namespace racer::launch {

void GameCenterVerify::Login(std::function<void(net::ThirdBindInfo)> loginSuccess,
                             std::function<void(std::string)> loginFail) {
  onLoginSuccess = std::move(loginSuccess);
  onLoginFail = std::move(loginFail);
  // Comes after the handlers are stored, because the failure is reported through them, before
  // Login returns.
  if (!IsGameCenterAvailable()) GameCenterVerifyFailure("not available on this device");
}

void GameCenterVerify::GameCenterVerifySuccess(const std::string& jsonStr) {
  // Empties the member before the call, so that the handler can start a new Login without losing
  // the new handlers.
  const auto report = std::exchange(onLoginSuccess, nullptr);
  onLoginFail = nullptr;
  if (!report || jsonStr.empty()) return;
  GCVerifyResult result;
  engine::ReadJsonOrLog(jsonStr, result, "a Game Center identity");
  net::ThirdBindInfo info;
  info.authType = net::AuthType::AppleGameCenter;
  info.id = result.id;
  info.name = result.name;
  info.credential = result.v1;
  info.gameCenter = result.v2;
  report(std::move(info));
}

void GameCenterVerify::GameCenterVerifyFailure(const std::string& errorMsg) {
  const auto report = std::exchange(onLoginFail, nullptr);
  onLoginSuccess = nullptr;
  if (report) report(errorMsg);
}

}  // namespace racer::launch
