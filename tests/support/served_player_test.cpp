/*
 * Connects the game to a server session that runs on the test's thread. Requests travel over a
 * real socket: Listen collects them on the socket's thread, and Exchange hands them to the
 * session. Answers skip the socket: they wait in `answers` until Exchange raises their pushes as
 * events of the game's client. Both threads use `requests` and `arrivedMarks`, which `mutex`
 * guards.
 */
#include "support/served_player_test.h"

#include "core/dialog/dialog.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screen_points.h"

namespace racer::test {
namespace {

constexpr const char* Mark = "all requests have arrived";

void Wait() {
  test::WaitForOtherThreads(std::chrono::microseconds(500));
  net::WsClient::Instance().OnUpdate();
}

// Waits until the condition holds. If it never does, throws `failure`, which ends the test.
template <class Condition>
void Await(const Condition& condition, const char* failure) {
  constexpr int Most = 5000;
  for (int i = 0; !condition(); ++i) {
    if (i == Most) throw std::runtime_error(failure);
    Wait();
  }
}

}  // namespace

ServedPlayerTest::ServedPlayerTest() {
  SignIn(player.GetUserId());
  Connect(socket.url);
  Await([] { return net::WsClient::Instance().IsConnected(); }, "the game cannot connect");
  server::StartStep::RunAll(world);
  server::LoginStep::RunAll(player);
  Exchange();
}
ServedPlayerTest::~ServedPlayerTest() {
  core::Dialog<>::CloseAllDialogs();
  // Ends the read in Listen. The members are destroyed after this body, `socket` first, and its
  // destructor joins the thread that runs Listen.
  net::WsClient::Instance().Close();
  core::Context::GetPlayerCtx()->Dispose();
}

void ServedPlayerTest::Play(double seconds) {
  for (; seconds > 0; seconds -= 1.0 / 60) {
    Wait();
    Exchange();
    Run(0);
  }
  // Requests of the last frame may still be on their way, so the final exchange comes after the
  // mark has arrived.
  AwaitRequests();
  Exchange();
}

void ServedPlayerTest::RefuseIgnoredRequest(server::EventName event) {
  ignoresRequests = false;
  player.Refuse(event, server::NotPossible);
  Play(0.1);
}

engine::Vector2 ServedPlayerTest::GetCenter(const engine::SceneObject& element) {
  const engine::Canvas& canvas = element.GetComponentInParent<engine::Canvas>()->GetRootCanvas();
  const engine::RectTransform& rect = *element.GetRect();
  return engine::LocalToScreen(rect, canvas.GetCamera(), rect.GetLocalRect().Center());
}

void ServedPlayerTest::TapOn(const engine::Component& dialog, std::string_view name) {
  const engine::SceneObject* element = dialog.GetObject().Find(name);
  if (!element) throw std::runtime_error("there is no element " + std::string(name));
  Tap(GetCenter(*element));
  Play(0.3);
}

// Waits until all requests of the game have arrived. Sends one more request as a mark and waits for
// it, because requests arrive in order.
void ServedPlayerTest::AwaitRequests() {
  if (!net::WsClient::Instance().IsConnected()) return;
  pb::ReportPageOpen last;
  // This is the only field set, so the serialized message ends with the text, by which Listen
  // recognizes it.
  last.set_event(Mark);
  net::WsClient::Instance().SendEvent("report.page.open", last);
  const int awaited = ++sentMarks;
  const auto hasArrived = [&] {
    const std::lock_guard lock(mutex);
    // A mark on a closed connection would not arrive, so a disconnect also ends the wait.
    return arrivedMarks >= awaited || !net::WsClient::Instance().IsConnected();
  };
  Await(hasArrived, "the requests of the game do not arrive");
}

void ServedPlayerTest::Exchange() {
  std::vector<std::string> frames;
  {
    const std::lock_guard lock(mutex);
    // Empties the list under the lock, so that Listen can add requests while the session handles
    // these.
    frames.swap(requests);
  }
  for (const std::string& frame : frames) {
    if (!ignoresRequests) session.Receive(frame);
  }
  // Answers added during the loop go into the emptied list and wait for the next exchange.
  for (const std::string& frame : std::exchange(answers, {})) {
    pb::Resp response;
    response.ParseFromString(frame);
    if (response.has_pushdata()) {
      net::WsClient::Instance().EventReceiveBytesMsg.Raise(response.pushdata());
    }
  }
}

void ServedPlayerTest::Listen(ServerSession& connection) {
  try {
    while (true) {
      const std::string frame = connection.Read();
      pb::Req request;
      request.ParseFromString(frame);
      // Locks only after Read, which can block for long; Exchange would otherwise wait for the
      // next request.
      const std::lock_guard lock(mutex);
      if (request.sendmsgreq().data().ends_with(Mark)) {
        ++arrivedMarks;
      } else {
        requests.push_back(frame);
      }
    }
  } catch (const ClientDisconnected&) {
  }
}

}  // namespace racer::test
