/*
 * Drives the running game and the local server in step. SyncWithServer sends a request that the
 * route registered here answers: it runs on the server and pushes the balances back, where a
 * Listener catches them. Kill and SignUp work on the data folder instead, Kill by saving its files
 * before the shutdown and putting them back before the next start.
 */
#include "support/game_test.h"

#include <boost/json.hpp>

#include "launch/account/account_flow.h"
#include "net/db/db.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/world.h"

namespace racer::test {
namespace {

namespace fs = std::filesystem;

constexpr SocketEvent<Empty, No> Asked{"test.settle"};
constexpr SocketEvent<No, pb::ItemBalanceResp> Answered{"test.settled"};

// Runs the server's due timers, then sends the player's balances. By then, the server has handled
// all earlier requests.
const server::Route settle(
    Asked, +[](server::Player& player) {
      player.GetWorld().timers.Advance();
      pb::ItemBalanceResp balances;
      *balances.mutable_currencybalance() =
          server::GetPush(player, server::Events::BaseSync).item();
      player.Push(Answered, balances);
    });

struct Listener : engine::Tracked {
  void OnPush(const pb::GeneralMsgData& push) {
    // Stays false if the data does not parse, so SyncWithServer keeps waiting after a malformed
    // answer.
    if (push.event() == Answered) isSettled = balances.ParseFromString(push.data());
  }
  pb::ItemBalanceResp balances;
  bool isSettled = false;
};

// Skips the server's files, because the server is not killed. Also skips unfinished files, because
// another thread may rename them in the meantime.
void CopyFiles(const fs::path& from, const fs::path& to) {
  fs::create_directories(to);
  for (const auto& file : fs::directory_iterator(from)) {
    const fs::path name = file.path().filename();
    if (file.path() == engine::Device::GetDataFolder() / "server") continue;
    if (name.extension() == ".unfinished") continue;
    // Kill copies back over existing files, and fs::copy fails if the target file exists.
    fs::remove_all(to / name);
    file.is_directory() ? CopyFiles(file, to / name) : fs::copy(file, to / name);
  }
}

}  // namespace

void GameTest::AwaitRequest(const std::string& event) {
  for (int i = 0; i < 5000; ++i) {
    const std::vector<std::string> journal = server->TakeRequestLog();
    if (std::ranges::find(journal, event) != journal.end()) return;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  ADD_FAILURE() << event << " was not received by the server";
}

void GameTest::Kill(double secondsBetween) {
  const fs::path files = engine::Device::GetDataFolder(), kept = files.string() + "-kept";
  test::WaitForOtherThreads({});
  // Comes before the logout, because the logout and the engine's end may still write files, which
  // the second copy then overwrites.
  CopyFiles(files, kept);
  core::Bus().Publish(launch::EventLogout{});
  running.reset();
  net::DB::New("");
  CopyFiles(kept, files);
  fs::remove_all(kept);
  Start(secondsBetween, engine::MakeNullHost());
}

void GameTest::SignUp() {
  net::LoginHelper::ForgetUser();
  // Must happen before the sign-in, which could otherwise find the previous id. A missing file is
  // no error.
  fs::remove(engine::Device::GetDataFolder() / "device_id");
  launch::AccountFlow::OnInit();
  launch::AccountFlow::SignInAgain();
}

pb::ItemBalanceResp GameTest::SyncWithServer(double seconds) {
  engine::Time::AdvanceManualClock(seconds);
  RunFrames(1);
  Listener listener;
  auto& received = net::WsClient::Instance().EventReceiveBytesMsg;
  received += engine::Bind<&Listener::OnPush>(&listener);
  net::WsClient::Instance().SendEvent(Asked);
  // A dropped connection ends the wait too, without a test failure; the caller then gets empty
  // balances.
  const auto isOver = [&] {
    return listener.isSettled || !net::WsClient::Instance().IsConnected();
  };
  EXPECT_TRUE(WaitFor(isOver)) << "the server does not answer";
  received -= engine::Bind<&Listener::OnPush>(&listener);
  return listener.balances;
}

}  // namespace racer::test
