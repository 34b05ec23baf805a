/*
 * Runs a WebSocket server for tests on one background thread. The constructor binds a listening
 * socket, then the thread accepts a client for each script, one after the other, and passes the
 * script a session whose calls block that thread. A connection ends with its script. The
 * destructor joins the thread, so it returns once the scripts are done or an accept has failed.
 */
#include "support/scripted_server.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <boost/asio.hpp>
#include <boost/beast.hpp>

namespace racer::test {

namespace beast = boost::beast;
using boost::asio::ip::tcp;

struct ServerSession::Connection {
  explicit Connection(tcp::socket socket) : stream(std::move(socket)) {
    beast::flat_buffer buffer;
    // Reads the upgrade request separately and keeps it, so that scripts can still ask for its
    // target and headers after the handshake.
    beast::http::read(stream.next_layer(), buffer, request);
    stream.accept(request);
    stream.binary(true);
  }

  beast::http::request<beast::http::string_body> request;
  beast::websocket::stream<tcp::socket> stream;
};

std::string ServerSession::GetTarget() const { return std::string(connection.request.target()); }
std::string ServerSession::GetHeader(std::string_view name) const {
  return std::string(connection.request[{name.data(), name.size()}]);
}
std::string ServerSession::Read() {
  beast::flat_buffer buffer;
  boost::system::error_code failure;
  connection.stream.read(buffer, failure);
  if (failure) throw ClientDisconnected(failure.message());
  return beast::buffers_to_string(buffer.data());
}
void ServerSession::Write(const std::string& frame) {
  connection.stream.write(boost::asio::buffer(frame));
}
void ServerSession::Close(int code) {
  connection.stream.close(beast::websocket::close_reason(static_cast<std::uint16_t>(code)));
}

namespace {

// Returns a loopback address that only this process uses. Tests run in parallel, and a game that
// tries to reconnect to a closed server could reach another test's server on the same port.
boost::asio::ip::address_v4 GetOwnLoopback() {
  const auto process = static_cast<unsigned>(getpid());
  // Puts the low 24 bits of the process ID under 127: process 70000 is 0x011170, which gives
  // 127.1.17.112.
  return boost::asio::ip::address_v4((127u << 24) | (process & 0xff'ffff));
}

}  // namespace

struct ScriptedServer::Listener {
  boost::asio::io_context context;
  // Port 0 lets the system pick a free port, which `url` then reads back.
  tcp::acceptor acceptor{context, {GetOwnLoopback(), 0}};
};

ScriptedServer::ScriptedServer(std::vector<Script> scripts)
    : listener(std::make_unique<Listener>()),
      url(fmt::format("ws://{}:{}", GetOwnLoopback().to_string(),
                      listener->acceptor.local_endpoint().port())) {
  thread = std::thread([this, scripts = std::move(scripts)] {
    for (const Script& script : scripts) {
      boost::system::error_code failure;
      tcp::socket client = listener->acceptor.accept(failure);
      if (failure) return;
      ServerSession::Connection connection(std::move(client));
      ServerSession session(connection);
      script(session);
    }
  });
}
ScriptedServer::~ScriptedServer() {
  // After a failure, stops waiting for clients, because they may never connect.
  if (testing::Test::HasFailure()) shutdown(listener->acceptor.native_handle(), SHUT_RDWR);
  // The shutdown makes a blocked accept fail, which ends the thread's loop.
  thread.join();
}

}  // namespace racer::test
