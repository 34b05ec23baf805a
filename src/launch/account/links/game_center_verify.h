#pragma once

#include <functional>
#include <string>

#include "engine/base/singleton.h"
#include "net/account/account_records.h"

namespace racer::launch {

struct GCVerifyResult {
  std::string id, name;
  std::string v1, v2;  // prove the identity together; never log or show them
  BOOST_DESCRIBE_CLASS(GCVerifyResult, (), (id, name, v1, v2), (), ())
};

// Signs in with Game Center. The native code of a platform reports the result. No platform has such
// code yet, so every sign-in fails at once.
class GameCenterVerify : public engine::Singleton<GameCenterVerify> {
 public:
  void Login(std::function<void(net::ThirdBindInfo)> loginSuccess,
             std::function<void(std::string)> loginFail);
  static bool IsGameCenterAvailable() { return false; }

  // Called by native code.
  void GameCenterVerifySuccess(const std::string& jsonStr);
  void GameCenterVerifyFailure(const std::string& errorMsg);

 private:
  std::function<void(net::ThirdBindInfo)> onLoginSuccess;
  std::function<void(std::string)> onLoginFail;
};

}  // namespace racer::launch
