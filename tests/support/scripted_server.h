#pragma once

#include <fmt/format.h>

#include <boost/asio.hpp>
#include <boost/beast.hpp>
#include <functional>
#include <string>
#include <thread>
#include <vector>

namespace racer::test {

// One connection of a client, as a server sees it that does one thing after the other.
class ServerSession {
 public:
  explicit ServerSession(boost::asio::ip::tcp::socket socket) : stream(std::move(socket)) {
    boost::beast::flat_buffer buffer;
    boost::beast::http::read(stream.next_layer(), buffer, request);
    stream.accept(request);
    stream.binary(true);
  }
  std::string Read() {
    boost::beast::flat_buffer buffer;
    stream.read(buffer);
    return boost::beast::buffers_to_string(buffer.data());
  }
  void Write(const std::string& frame) { stream.write(boost::asio::buffer(frame)); }
  void Close(int code) {
    stream.close(boost::beast::websocket::close_reason(static_cast<std::uint16_t>(code)));
  }

  boost::beast::http::request<boost::beast::http::string_body> request;

 private:
  boost::beast::websocket::stream<boost::asio::ip::tcp::socket> stream;
};

// A server on loopback whose sessions follow each other on a thread of its own.
class ScriptedServer {
 public:
  using Script = std::function<void(ServerSession&)>;
  explicit ScriptedServer(std::vector<Script> scripts)
      : acceptor(context, {boost::asio::ip::address_v4::loopback(), 0}),
        url(fmt::format("ws://127.0.0.1:{}", acceptor.local_endpoint().port())) {
    thread = std::thread([this, scripts = std::move(scripts)] {
      for (const Script& script : scripts) {
        ServerSession session(acceptor.accept());
        script(session);
      }
    });
  }
  ~ScriptedServer() { thread.join(); }

 private:
  boost::asio::io_context context;
  boost::asio::ip::tcp::acceptor acceptor;
  std::thread thread;

 public:
  const std::string url;
};

}  // namespace racer::test
