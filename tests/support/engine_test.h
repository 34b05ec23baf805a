#pragma once

#include <gtest/gtest.h>

#include "core/services/context.h"
#include "engine/base/failure.h"
#include "engine/data/files.h"
#include "engine/loop/engine.h"
#include "engine/loop/time.h"
#include "engine/scene/scene.h"
#include "net/account/login_helper.h"
#include "net/time/server_time_manager.h"
#include "net/ws/ws_client.h"
#include "support/other_threads.h"

namespace racer::test {

// A new engine without a window for each test, with a clock that only the test advances. A failure
// that the engine has caught fails the test, unless the test accepts it with TakeFailures.
class EngineTest : public testing::Test {
 protected:
  EngineTest() : EngineTest(engine::MakeNullHost()) {}
  explicit EngineTest(std::unique_ptr<engine::Host> host) {
    engine::Time::UseManualClock(1'767'225'600'000);  // 2026-01-01
    earlier = engine::SetFailureHandler([this](std::string_view place, std::string_view what) {
      failures.push_back(std::string(place) + ": " + std::string(what));
    });
    running = std::make_unique<engine::Engine>(std::move(host));
  }
  ~EngineTest() override {
    // Signs out, so that the next test starts without a player.
    net::WsClient::Instance().CloseForGood();
    if (const auto player = core::Context::GetPlayerCtx()) player->Dispose();
    net::LoginHelper::ForgetUser();
    running.reset();
    engine::TakeSaveFailure();  // the lobby of a later test would show it first
    engine::SetFailureHandler(earlier);
    for (const std::string& failure : failures) ADD_FAILURE() << failure;
    net::ServerTimeManager::OnTimestampSynced(0);
    engine::Time::UseRealClock();
  }

  // Runs frames of 1/60 s until the time has passed. Run(0) runs one frame.
  void Run(double seconds) {
    constexpr double frame = 1.0 / 60;
    do {
      engine::Time::AdvanceManualClock(frame);
      running->RunFrame(frame);
    } while ((seconds -= frame) > frame / 2);
  }
  void RunFrames(int count) {
    while (count-- > 0) Run(0);
  }
  // Runs frames until other threads have met the condition. Gives up after about 20 seconds.
  template <class Condition>
  bool WaitFor(Condition&& condition) {
    for (int i = 0; i < 4000 && !condition(); ++i) {
      test::WaitForOtherThreads(std::chrono::milliseconds(5));
      RunFrames(1);
    }
    return condition();
  }
  std::vector<std::string> TakeFailures() { return std::exchange(failures, {}); }

  std::unique_ptr<engine::Engine> running;

 private:
  engine::FailureHandler earlier;
  std::vector<std::string> failures;
};

}  // namespace racer::test
