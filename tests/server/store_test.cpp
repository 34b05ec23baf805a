/*
 * Runs Store and World on a real folder and checks what survives a clean end, a damaged file, a
 * failed write and a kill. Where data must reach the disk, an inner scope ends the first object,
 * which writes its remaining changes, and a second object then reads the same folder. The kill
 * tests avoid that clean end: one copies the folder of a live World, the other kills a forked
 * child.
 */
#include "server/store.h"

#include <gtest/gtest.h>
#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include <boost/json.hpp>
#include <fstream>
#include <thread>

#include "engine/data/files.h"
#include "server/local_server.h"
#include "server/numbered_pushes.h"
#include "server/player.h"
#include "server/world.h"

namespace racer::server {
namespace {

namespace fs = std::filesystem;

class StoreTest : public testing::Test {
 protected:
  StoreTest() { fs::remove_all(folder); }
  ~StoreTest() override { fs::remove_all(folder); }

  // The offset wraps at the file size, so byte 56 in a 40 byte file hits byte 16. The file must
  // not be empty, as the remainder would divide by zero.
  static void FlipBit(const fs::path& file, std::size_t byte) {
    std::string content = *engine::ReadFile(file);
    content.at(byte % content.size()) ^= 4;
    std::ofstream(file, std::ios::binary) << content;
  }

  const fs::path folder = fs::temp_directory_path() / fmt::format("racer-store-{}", getpid());
};

TEST_F(StoreTest, StoresChangedObjectsUnderAnyName) {
  const std::vector<std::string> names{"..", "/etc/passwd", "a b", "Ünï", "clan_1"};
  {
    Store store(folder);
    for (const std::string& name : names) store.Get("clans", name)["name"] = name;
    store.Get("clans", "empty");
  }
  EXPECT_TRUE(fs::is_directory(folder / "clans"));
  Store store(folder);
  // A cleared object leaves the list at once, without a save: 5 names become 4. An object that was
  // requested but never filled is not listed either.
  store.Get("clans", "clan_1").clear();
  EXPECT_EQ(store.GetNames("clans").size(), names.size() - 1);
  for (const std::string& name : store.GetNames("clans")) {
    EXPECT_EQ(store.Get("clans", name).at("name").as_string(), name);
  }
}

TEST_F(StoreTest, DamagedObjectIsIgnoredAndOthersStay) {
  for (std::size_t byte = 0; byte < 60; byte += 7) {
    {
      Store store(folder);
      store.Get("players", "1") = {{"coins", 100}};
      store.Get("players", "2") = {{"coins", 200}};
    }
    // A flipped bit can leave valid JSON: '1' (0x31) becomes '5' (0x35), which would turn 100 into
    // 500. Parsing alone can't reveal that.
    FlipBit(folder / "players/1.json", byte);
    Store store(folder);
    EXPECT_TRUE(store.Get("players", "1").empty()) << byte;
    EXPECT_EQ(store.Get("players", "2").at("coins"), 200);
    EXPECT_TRUE(fs::exists(folder / "players/1.damaged"));
  }
}

TEST_F(StoreTest, FailedWritesAreRetried) {
  {
    Store store(folder);
    // A plain file where the folder must be makes writes of players fail while those of clans
    // succeed.
    std::ofstream(folder / "players") << "in the way";
    store.Get("players", "1")["coins"] = 100;
    store.Get("clans", "1")["name"] = "Hares";
    store.Save();
    for (int i = 0; i < 1000 && !fs::exists(folder / "clans/1.json"); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    fs::remove(folder / "players");
    // The coins are not touched again, so the store itself must remember their failed write and
    // repeat it when it ends.
    store.Get("clans", "1")["name"] = "Foxes";
  }
  Store store(folder);
  EXPECT_EQ(store.Get("players", "1").at("coins"), 100);
  EXPECT_EQ(store.Get("clans", "1").at("name"), "Foxes");
}

// Players may request any number of unknown names.
TEST_F(StoreTest, UnknownNamesUseNoMemory) {
  Store store(folder);
  const std::size_t before = mallinfo2().uordblks;
  for (int i = 0; i < 50'000; ++i) store.Get("groups", fmt::format("{} that nobody knows", i));
  store.Save();
  store.Save();
  // 2 MiB over 50,000 names is about 41 bytes each, too little to keep an entry for each name.
  EXPECT_LT(mallinfo2().uordblks, before + (2 << 20));
}

// Only the game knows of pushes after the last write to disk. Their numbers must not be reused.
TEST_F(StoreTest, PushNumbersAreNotReusedAfterKill) {
  const auto push = [](World& world, const std::string& userId) {
    return NumberedPushes(*world.players.Find(userId))
        .Add(server_api_params::Topic_User, SocketEvent<No, Empty>{"game.test"}, "")
        .seqid();
  };
  const fs::path killed = folder / "killed", running = folder / "running";
  std::uint32_t received = 0;
  std::string userId;
  {
    World world({.dataFolder = running});
    userId = world.players.Create("device").GetUserId();
    push(world, userId);
    world.Save();
    while (!fs::exists(running / "world/life.json") || !fs::exists(running / "players")) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    fs::copy(running, killed, fs::copy_options::recursive);
    // The copy is already made, so it can't know these numbers. With n saved, they are n+1 to n+3,
    // and a World on the copy must start above n+3.
    for (int i = 0; i < 3; ++i) received = push(world, userId);
  }
  World world({.dataFolder = killed});
  const std::uint32_t next = push(world, userId);
  EXPECT_GT(next, received);
  EXPECT_EQ(push(world, userId), next + 1);
  World ended({.dataFolder = running});
  EXPECT_EQ(push(ended, userId), received + 1)
      << "must continue the numbers after a clean shutdown";
}

// Two players exchange coins until the server is killed. No coin may be lost or duplicated.
TEST_F(StoreTest, KillLeavesOnlyCompleteChanges) {
  constexpr int Coins = 1000;
  for (int round = 0; round < 20; ++round) {
    const pid_t child = fork();
    // The child never leaves its loop, so it can't run the fixture's destructor and delete the
    // folder.
    if (child == 0) {
      Store store(folder);
      for (int i = 1;; ++i) {
        // At i = 1 the players hold 1 and 999, at i = 1000 they hold 0 and 1000. Between the two
        // assignments the sum is wrong, so both changes must reach the disk together.
        store.Get("players", "1")["coins"] = i % Coins;
        store.Get("players", "2")["coins"] = Coins - i % Coins;
        store.Save();
      }
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(5 + round));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    Store store(folder);
    const auto& first = store.Get("players", "1");
    if (first.empty()) continue;  // killed before it began
    EXPECT_EQ(first.at("coins").as_int64() + store.Get("players", "2").at("coins").as_int64(),
              Coins);
  }
  EXPECT_FALSE(fs::exists(folder / "players/1.damaged"));
}

}  // namespace
}  // namespace racer::server
