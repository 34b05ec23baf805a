#pragma once

#include <unistd.h>

#include <filesystem>

#include "core/dialog/dialog.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screen_points.h"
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
  ServedPlayerTest() {
    SignIn(player.GetUserId());
    Connect(socket.url);
    while (!net::WsClient::Instance().IsConnected()) Wait();
    server::StartStep::RunAll(world);
    server::LoginStep::RunAll(player);
    Exchange();
  }
  ~ServedPlayerTest() override {
    core::Dialog<>::CloseAllDialogs();
    net::WsClient::Instance().Close();
    core::Context::GetPlayerCtx()->Dispose();
  }

  // Frames in which requests reach the server and its pushes the game; afterwards none is on its
  // way, however busy the machine is.
  void Play(double seconds) {
    for (; seconds > 0; seconds -= 1.0 / 60) {
      Wait();
      Exchange();
      Run(0);
    }
    AwaitRequests();
    Exchange();
  }
  template <class Condition>
  bool PlayUntil(Condition condition, double seconds = 10) {
    for (; seconds > 0 && !condition(); seconds -= 1.0 / 60) Play(0.001);
    return condition();
  }
  server::Player& GetServerPlayer() { return player; }
  server::GameSession& GetSession() { return session; }

  // The middle of an element, in points of the screen.
  static engine::Vector2 GetCenter(const engine::SceneObject& element) {
    const engine::Canvas& canvas = element.GetComponentInParent<engine::Canvas>()->GetRootCanvas();
    const engine::RectTransform& rect = *element.GetRect();
    return engine::LocalToScreen(rect, canvas.GetCamera(), rect.GetLocalRect().Center());
  }
  // Taps the first element of that name below the dialog; buttons rest for a moment afterwards.
  void TapOn(const engine::Component& dialog, std::string_view name) {
    const engine::SceneObject* element = dialog.GetObject().Find(name);
    if (!element) throw std::runtime_error("there is no " + std::string(name));
    Tap(GetCenter(*element));
    Play(0.3);
  }

  // The server does not answer what is asked from now on.
  bool isDeaf = false;

 private:
  static void Wait() {
    std::this_thread::sleep_for(std::chrono::microseconds(500));
    net::WsClient::Instance().OnUpdate();
  }
  // What is sent last arrives last.
  void AwaitRequests() {
    if (!net::WsClient::Instance().IsConnected()) return;
    pb::ReportPageOpen last;
    last.set_event(Mark);
    net::WsClient::Instance().SendEvent("report.page.open", last);
    const int awaited = ++sentMarks;
    for (int i = 0; i < 5000; ++i) {
      {
        const std::lock_guard lock(mutex);
        if (arrivedMarks >= awaited) return;
      }
      Wait();
    }
  }
  void Exchange() {
    std::vector<std::string> frames;
    {
      const std::lock_guard lock(mutex);
      frames.swap(requests);
    }
    for (const std::string& frame : frames) {
      if (!isDeaf) session.Receive(frame);
    }
    for (const std::string& frame : std::exchange(answers, {})) {
      pb::Resp response;
      response.ParseFromString(frame);
      if (response.has_pushdata()) {
        net::WsClient::Instance().EventReceiveBytesMsg.Raise(response.pushdata());
      }
    }
  }
  void Listen(ServerSession& connection) {
    try {
      while (true) {
        const std::string frame = connection.Read();
        pb::Req request;
        request.ParseFromString(frame);
        const std::lock_guard lock(mutex);
        if (request.sendmsgreq().data().ends_with(Mark)) {
          ++arrivedMarks;
        } else {
          requests.push_back(frame);
        }
      }
    } catch (const boost::system::system_error&) {
      // The player has left.
    }
  }

  static constexpr const char* Mark = "all that was asked has arrived";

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
