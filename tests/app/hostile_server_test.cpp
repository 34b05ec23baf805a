#include "app/monkey.h"
#include "app/played_game.h"
#include "engine/base/log.h"
#include "support/mischief.h"

namespace racer::app {
namespace {

double GetProcessorTime() {
  timespec now;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

class HostileServerTest : public PlayedGameTest {
 protected:
  // The box that tells of a lost connection leads back.
  void ComeBack() {
    const auto isOver = [] { return IsConnected() || FindPlace("positiveBtn"); };
    for (int i = 0; i < 5 && !IsConnected() && Await(isOver); ++i) {
      if (!IsConnected()) Tap("positiveBtn");
    }
  }
};

// A server that tells anything, with numbers at their ends, does not stop the game.
TEST_F(HostileServerTest, WhateverItTellsTheGameGoesOn) {
  constexpr int Pushes = 1500;
  constexpr double LongestFrame = 1;
  const engine::LogListener before = engine::SetLogListener([](engine::LogLevel, auto) {});
  test::Mischief mischief(static_cast<std::uint64_t>(ReadSetting("RACER_SEED", 1)),
                          {"", "1", "10000001", "200007", "{}", "[1]", "<b>x</b>",
                           std::string(3000, 'x'), "مرحبا", "🐸🐸", "http://127.0.0.1:1/x"});
  for (int i = 0; i < Pushes; ++i) {
    const auto push = mischief.MakePush();
    server->Push(*FindMainEvent(push.event), push.message.get());
    test::LetOthersWork(std::chrono::milliseconds(1));
    const double start = GetProcessorTime();
    RunFrames(1);
    ASSERT_LT(GetProcessorTime() - start, LongestFrame) << push.event;
    if (!IsConnected()) ComeBack();
    ASSERT_TRUE(IsConnected()) << push.event;
  }
  engine::SetLogListener(before);
  TakeFailures();  // what cannot be read is left out
}

}  // namespace
}  // namespace racer::app
