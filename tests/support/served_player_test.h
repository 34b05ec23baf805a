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

// A player who is signed in, against the features of the real server: what he asks for is done and
// told within some frames. The test may change what the server knows, and touches the screens.
class ServedPlayerTest : public WidgetTest {
 protected:
  ServedPlayerTest();
  ~ServedPlayerTest() override;

  // Frames in which requests reach the server and its pushes the game; afterwards none is on its
  // way, however busy the machine is.
  void Play(double seconds);
  template <class Condition>
  bool PlayUntil(Condition condition, double seconds = 10) {
    for (; seconds > 0 && !condition(); seconds -= 1.0 / 60) Play(0.001);
    return condition();
  }
  server::Player& GetServerPlayer() { return player; }
  server::GameSession& GetSession() { return session; }

  // The middle of an element, in points of the screen.
  static engine::Vector2 GetCenter(const engine::SceneObject& element);
  // Taps the first element of that name below the dialog; buttons rest for a moment afterwards.
  void TapOn(const engine::Component& dialog, std::string_view name);

  // The server does not answer what is asked from now on.
  bool isDeaf = false;
  // It hears again, and refuses what it has not answered.
  void RefuseLate(server::EventName event);

 private:
  void AwaitRequests();
  void Exchange();
  void Listen(ServerSession& connection);

  // Gone after the world, which writes until its end.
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
