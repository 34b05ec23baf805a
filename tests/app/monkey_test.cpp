#include "app/monkey.h"

namespace racer::app {
namespace {

struct LonelyMonkeyTest : MonkeyTest {
  LonelyMonkeyTest()
      : MonkeyTest(static_cast<std::uint64_t>(ReadSetting("RACER_MONKEY_SEED", 1))) {}
};

TEST_F(LonelyMonkeyTest, FindsAWayHomeFromEverywhere) {
  Play(ReadSetting("RACER_MONKEY_MINUTES", 3) * 60);
}

}  // namespace
}  // namespace racer::app
