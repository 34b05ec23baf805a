#pragma once

#include <unistd.h>

#include <filesystem>

#include "server/game_session.h"
#include "server/local_server.h"
#include "server/player.h"
#include "server/progression/guides.h"
#include "server/route.h"
#include "server/world.h"
#include "support/player_test.h"
#include "support/widget_test.h"

namespace racer::test {

// A signed-in player who is connected to the features of the real server. The server runs on the
// test's thread, so the test may change the server's data directly.
class ServedPlayerTest : public WidgetTest {
 protected:
  ServedPlayerTest();
  ~ServedPlayerTest() override;

  // Runs frames in which the game and the server exchange messages. Afterwards, all messages have
  // been delivered, even on a busy machine.
  void Play(double seconds);
  template <class Condition>
  bool PlayUntil(Condition condition, double seconds = 10) {
    for (; seconds > 0 && !condition(); seconds -= 1.0 / 60) Play(0.001);
    return condition();
  }
  server::Player& GetServerPlayer() { return player; }
  server::GameSession& GetSession() { return session; }

  // Returns the center of an element in screen coordinates.
  static engine::Vector2 GetCenter(const engine::SceneObject& element);
  // Taps the first element of that name in the dialog. Then waits, because buttons ignore further
  // taps for a moment.
  void TapOn(const engine::Component& dialog, std::string_view name);

  // While true, the server ignores requests.
  bool ignoresRequests = false;
  // Makes the server respond again, and refuses a request that it has ignored.
  void RefuseIgnoredRequest(server::EventName event);

 private:
  void AwaitRequests();
  void Exchange();
  void Listen(ServerSession& connection);

  // Declared before `world`, which writes files into the folder until it is destroyed.
  struct Folder {
    ~Folder() { std::filesystem::remove_all(path); }
    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("racer-game-" + std::to_string(getpid()));
  } folder;
  server::World world{server::ServerOptions{folder.path, 0, 1, &server::FinishGuides}};
  server::Player& player = world.players.Create("device");
  std::vector<std::string> answers;
  server::GameSession session{player, [this](std::string frame) { answers.push_back(frame); }};
  std::mutex mutex;
  std::vector<std::string> requests;
  int sentMarks = 0, arrivedMarks = 0;
  ScriptedServer socket{{[this](ServerSession& connection) { Listen(connection); }}};
};

}  // namespace racer::test
