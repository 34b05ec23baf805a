#include "server/connection_listener.h"

#include <sys/resource.h>

#include <algorithm>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>
#include <list>
#include <set>

#include "engine/base/failure.h"
#include "engine/base/log.h"
#include "server/pace.h"
#include "server/world.h"

namespace racer::server {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using tcp = asio::ip::tcp;

namespace {

using Request = http::request<http::string_body>;

// The limit in bytes. The game's longest request, which asks for 10,000 missed pushes, is shorter.
// The limit is not higher, because all players wait while a request is handled.
constexpr std::size_t LargestRequest = 1 << 16;
// The limit of unsent bytes on all connections together. Beyond it, the connection with the most
// unsent bytes is dropped.
constexpr std::size_t MaxWaiting = 128 << 20;
// HTTP connections that send no request for this long are closed.
constexpr auto RequestTime = std::chrono::seconds(30);
// All HTTP requests together may use a third of the server's time, because races wait while a
// request is handled. A limit for each connection would not help, because a client may open
// thousands of connections.
constexpr int VisitShare = 3;
constexpr Pace::Clock::duration LeastForVisit = std::chrono::microseconds(300),
                                VisitAllowance = std::chrono::seconds(1);

// HTTP connections, the most recently used last. There may be MaxVisitors for each connected
// player, which is enough for a game's downloads.
using Visitors = std::list<beast::tcp_stream*>;
constexpr std::size_t MaxVisitors = 64;
class Visit {
 public:
  Visit(Visitors& visitors, beast::tcp_stream& stream)
      : visitors(visitors), place(visitors.insert(visitors.end(), &stream)) {}
  Visit(const Visit&) = delete;
  ~Visit() { End(); }

  void Renew() { visitors.splice(visitors.end(), visitors, *place); }
  void End() {
    if (place) visitors.erase(*std::exchange(place, std::nullopt));
  }

 private:
  Visitors& visitors;
  std::optional<Visitors::iterator> place;
};

class WebSocketConnection;
// All WebSocket connections, and the number of unsent bytes on them.
struct Backlog {
  std::set<WebSocketConnection*> lines;
  std::size_t bytes = 0;
};

// A WebSocket with its queue of outgoing frames.
class WebSocketConnection : public Connection,
                            public std::enable_shared_from_this<WebSocketConnection> {
 public:
  WebSocketConnection(beast::tcp_stream opened, Request asked, Backlog& backlog)
      : Connection(std::string(asked.target())),
        stream(std::move(opened)),
        request(std::move(asked)),
        backlog(backlog) {
    backlog.lines.insert(this);
  }
  ~WebSocketConnection() override {
    RemoveBacklog(0);
    backlog.lines.erase(this);
  }

  asio::awaitable<void> Accept() override {
    stream.next_layer().expires_never();
    // Pings silent clients, and closes the connection if they do not respond.
    stream.set_option(websocket::stream_base::timeout::suggested(beast::role_type::server));
    stream.read_message_max(LargestRequest);
    stream.binary(true);
    co_await stream.async_accept(request, use_awaitable);
  }
  asio::awaitable<void> Refuse(int status) override {
    http::response<http::empty_body> response(static_cast<http::status>(status), 11);
    response.prepare_payload();
    co_await http::async_write(stream.next_layer(), response, use_awaitable);
  }

  asio::awaitable<std::optional<std::string>> Read() override {
    beast::flat_buffer buffer;
    beast::error_code closed;
    co_await stream.async_read(buffer, asio::redirect_error(use_awaitable, closed));
    if (closed) co_return std::nullopt;
    co_return beast::buffers_to_string(buffer.data());
  }
  void Write(std::string frame) override {
    if (closeCode) return;
    waiting += frame.size();
    backlog.bytes += frame.size();
    frames.push_back(std::move(frame));
    if (frames.size() == 1) WriteNext();
    if (backlog.bytes <= MaxWaiting) return;
    const auto largest = std::ranges::max_element(backlog.lines, {}, &WebSocketConnection::waiting);
    (*largest)->Drop();
  }
  void Close(int code) override {
    if (code == 0) return Drop();
    if (closeCode) return;
    closeCode = code;
    if (frames.empty()) SendClose();
  }

 private:
  void Drop() {
    closeCode = 0;
    RemoveBacklog(1);  // the first frame is being written
    stream.next_layer().close();
  }
  void RemoveBacklog(std::size_t kept) {
    while (frames.size() > kept) {
      waiting -= frames.back().size();
      backlog.bytes -= frames.back().size();
      frames.pop_back();
    }
  }
  void SendClose() {
    stream.async_close(websocket::close_reason(static_cast<std::uint16_t>(*closeCode)),
                       [self = shared_from_this()](beast::error_code) {});
  }
  void WriteNext() {
    stream.async_write(asio::buffer(frames.front()),
                       [self = shared_from_this()](beast::error_code error, std::size_t) {
                         self->waiting -= self->frames.front().size();
                         self->backlog.bytes -= self->frames.front().size();
                         self->frames.pop_front();
                         if (error) {
                           self->RemoveBacklog(0);
                         } else if (!self->frames.empty()) {
                           self->WriteNext();
                         } else if (self->closeCode) {
                           self->SendClose();
                         }
                       });
  }

  websocket::stream<beast::tcp_stream> stream;
  const Request request;
  Backlog& backlog;
  std::deque<std::string> frames;
  std::size_t waiting = 0;  // bytes in `frames`
  std::optional<int> closeCode;
};

tcp::acceptor Listen(asio::io_context& context, std::uint16_t port) {
  try {
    return {context, {asio::ip::address_v4::loopback(), port}};
  } catch (const boost::system::system_error& error) {
    throw std::runtime_error(
        fmt::format("Port {} cannot be used: {}", port, error.code().message()));
  }
}

// Raises the limit of open files, because each connection counts as one. A player has one
// connection, or two during a race.
void AllowManyFiles() {
  rlimit limit;
  if (getrlimit(RLIMIT_NOFILE, &limit) != 0) return;
  limit.rlim_cur = limit.rlim_max;
  setrlimit(RLIMIT_NOFILE, &limit);
}

asio::awaitable<void> WaitUntil(Pace::Clock::time_point moment) {
  asio::steady_timer pause(co_await asio::this_coro::executor, moment);
  co_await pause.async_wait(use_awaitable);
}
asio::awaitable<void> Wait(std::chrono::milliseconds time) {
  return WaitUntil(Pace::Clock::now() + time);
}

}  // namespace

class ConnectionListener::Implementation {
 public:
  explicit Implementation(Host& host) : host(host) {}

  asio::awaitable<void> Accept(tcp::acceptor acceptor) {
    bool isFull = false;
    while (true) {
      beast::error_code error;
      tcp::socket socket =
          co_await acceptor.async_accept(asio::redirect_error(use_awaitable, error));
      if (error && !isFull) engine::LogWarning("Cannot accept connections: " + error.message());
      isFull = error.failed();
      if (isFull) {
        // Retries until another connection has closed.
        co_await Wait(std::chrono::milliseconds(100));
        continue;
      }
      beast::error_code gone;
      socket.set_option(tcp::no_delay(true), gone);
      asio::co_spawn(acceptor.get_executor(), Serve(beast::tcp_stream(std::move(socket))),
                     asio::detached);
    }
  }

 private:
  asio::awaitable<void> Serve(beast::tcp_stream stream) {
    Visit visit(visitors, stream);
    if (visitors.size() > MaxVisitors * (host.CountPlayers() + 1)) visitors.front()->close();
    try {
      beast::flat_buffer buffer;
      while (true) {
        stream.expires_after(RequestTime);
        http::request_parser<http::string_body> parser;
        parser.body_limit(LargestRequest);
        co_await http::async_read(stream, buffer, parser, use_awaitable);
        Request request = parser.release();
        if (websocket::is_upgrade(request)) {
          visit.End();
          co_await host.Play(std::make_shared<WebSocketConnection>(std::move(stream),
                                                                   std::move(request), backlog));
          co_return;
        }
        visit.Renew();
        const Answer answer = co_await AnswerInTurn(request, stream);
        http::response<http::span_body<const char>> response(
            static_cast<http::status>(answer.status), 11);
        if (answer.body) response.body() = {answer.body->data(), answer.body->size()};
        response.keep_alive(request.keep_alive());
        response.prepare_payload();
        co_await http::async_write(stream, response, use_awaitable);
        if (!request.keep_alive()) co_return;
      }
    } catch (const std::exception&) {
      // The client has disconnected. No other connection is affected.
    }
  }

  // Delays the answer if there are too many requests. If the host answers TooManyRequests, asks it
  // again, for up to RequestTime.
  asio::awaitable<Answer> AnswerInTurn(const Request& request, beast::tcp_stream& stream) {
    const auto deadline = Pace::Clock::now() + RequestTime;
    while (true) {
      Answer answer;
      const auto before = GetWorkingTime();
      engine::Guard("the local server's answer",
                    [&] { answer = host.Respond(std::string(request.target()), request.body()); });
      co_await WaitUntil(visits.Use(std::max<Pace::Clock::duration>(
          LeastForVisit, VisitShare * (GetWorkingTime() - before))));
      if (answer.status != HttpAnswer::TooManyRequests || Pace::Clock::now() > deadline ||
          !stream.socket().is_open())
        co_return answer;
      co_await Wait(std::chrono::milliseconds(200));
    }
  }

  Host& host;
  Visitors visitors;
  Pace visits{VisitAllowance};
  Backlog backlog;
};

ConnectionListener::ConnectionListener(Host& host)
    : implementation(std::make_unique<Implementation>(host)) {}
ConnectionListener::~ConnectionListener() = default;

std::uint16_t ConnectionListener::Open(asio::io_context& context, std::uint16_t port) {
  AllowManyFiles();
  tcp::acceptor acceptor = Listen(context, port);
  const std::uint16_t opened = acceptor.local_endpoint().port();
  asio::co_spawn(context, implementation->Accept(std::move(acceptor)), asio::detached);
  return opened;
}

}  // namespace racer::server
