/*
 * Tests WebSocket and WebRequest against real servers on loopback that run on threads of their
 * own. A Peer plays a scripted server for one connection, while WebSocketServer accepts many and
 * SilentServer answers none. Socket events reach a Journal only when the test calls Dispatch(), so
 * the tests decide when handlers run. What a peer's thread records in local variables is read
 * after a sign that it has finished, such as its destructor or the closing of the socket. The
 * function getaddrinfo is replaced for the whole program, but differs from the original only while
 * localAddresses is filled.
 */
#include <dlfcn.h>
#include <netdb.h>

#include <boost/asio.hpp>
#include <boost/beast.hpp>
#include <deque>
#include <thread>

#include "engine/net/url.h"
#include "engine/net/web_request.h"
#include "engine/net/web_socket.h"
#include "support/engine_test.h"

namespace racer::engine {

// The addresses of "localhost", if a test sets them.
static std::vector<std::string> localAddresses;

// Replaces the function of the C library, which resolves the names of servers.
extern "C" int getaddrinfo(const char* name, const char* port, const addrinfo* hints,
                           addrinfo** found) {
  // RTLD_NEXT finds the next definition after this one, which is the library's own. A plain call
  // by name would end in this function again.
  static const auto resolve =
      reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (localAddresses.empty() || !name || std::string_view(name) != "localhost")
    return resolve(name, port, hints, found);
  for (const std::string& address : localAddresses) {
    if (const int error = resolve(address.c_str(), port, hints, found)) return error;
    // Each lookup writes its list to `found`. Moving `found` to the ai_next of that entry makes
    // the next lookup append there, so the caller gets one chain in the order of localAddresses.
    found = &(*found)->ai_next;
  }
  return 0;
}

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using tcp = asio::ip::tcp;

// Accepts one connection on loopback, and runs `serve` for it on its own thread.
class Peer {
 public:
  // Port 0 lets the system choose a free one. The acceptor listens before the thread starts, so a
  // client may connect as soon as the constructor returns.
  explicit Peer(std::function<void(tcp::socket)> serve)
      : acceptor(context, {asio::ip::address_v4::loopback(), 0}) {
    port = acceptor.local_endpoint().port();
    thread = std::thread([this, serve = std::move(serve)] {
      // An exception that left the thread's function would end the whole program.
      try {
        serve(acceptor.accept());
      } catch (const std::exception&) {
        // The client has disconnected, which some tests intend.
      }
    });
  }
  // Waits until `serve` has returned. Variables that it captures by reference must be declared
  // before the peer, and a test in which no client connects would hang here, in accept().
  ~Peer() { thread.join(); }
  std::string Url(const char* scheme, const char* path) const {
    return fmt::format("{}://127.0.0.1:{}{}", scheme, port, path);
  }

 private:
  asio::io_context context;
  tcp::acceptor acceptor;
  unsigned port;
  std::thread thread;
};

// Gives up after 4000 pauses of 5 ms, about 20 seconds. On success the condition is evaluated once
// more for the result, so it must stay true when repeated, even if it calls Dispatch().
template <class Condition>
bool WaitFor(Condition&& condition) {
  for (int i = 0; i < 4000 && !condition(); ++i)
    test::WaitForOtherThreads(std::chrono::milliseconds(5));
  return condition();
}

struct Journal : Tracked {
  // Subscribes on construction, so a journal must exist before the first Dispatch() to record the
  // opening.
  explicit Journal(WebSocket& socket) {
    socket.Opened += Bind<&Journal::OnOpened>(this);
    socket.Received += Bind<&Journal::OnReceived>(this);
    socket.Closed += Bind<&Journal::OnClosed>(this);
  }
  void OnOpened() { lines.push_back("open"); }
  void OnReceived(const std::string& frame) {
    // Plays a slow handler. The line is added after the sleep, so the count of lines tells how
    // many frames are finished.
    std::this_thread::sleep_for(work);
    lines.push_back(frame);
  }
  void OnClosed(int code) { lines.push_back(fmt::format("closed {}", code)); }
  std::vector<std::string> lines;
  std::chrono::milliseconds work{0};  // time spent on each received frame
};

TEST(WebSocketTest, DeliversFramesInOrderThenClose) {
  std::string target, cookie, echoed;
  Peer peer([&](tcp::socket socket) {
    beast::flat_buffer buffer;
    http::request<http::string_body> request;
    // The handshake is read by hand to see its target and cookie. The stream then accepts this
    // request instead of reading another from the socket.
    http::read(socket, buffer, request);
    target = request.target();
    cookie = request["Cookie"];
    beast::websocket::stream<tcp::socket> stream(std::move(socket));
    stream.accept(request);
    // This goes out as a text frame, since binary mode is set only afterwards. The journal
    // expected below lacks it: only the binary frames "one" and "two" are reported.
    stream.write(asio::buffer("a notice", 8));
    stream.binary(true);
    beast::flat_buffer frame;
    stream.read(frame);
    // Both reads append to the same buffer, so "ab" proves that two frames came, and in their
    // order.
    stream.read(frame);
    echoed = beast::buffers_to_string(frame.data());
    for (const char* text : {"one", "two"}) stream.write(asio::buffer(std::string(text)));
    stream.close(beast::websocket::close_reason(4001));
  });
  // The escaped space must arrive as it was written, neither decoded nor escaped again.
  WebSocket socket(peer.Url("ws", "/?token=a%20b"), {{"Cookie", "Basic-Info=x"}});
  Journal journal(socket);
  socket.Connect();
  EXPECT_TRUE(WaitFor([&] {
    socket.Dispatch();
    return !journal.lines.empty();
  }));
  socket.Send("a");
  socket.Send("b");
  // The peer has time to send its frames and the close, yet without Dispatch() the journal must
  // stay at its one line.
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_EQ(journal.lines.size(), 1u);
  EXPECT_TRUE(WaitFor([&] {
    socket.Dispatch();
    return journal.lines.size() == 4;
  }));
  EXPECT_EQ(journal.lines, (std::vector<std::string>{"open", "one", "two", "closed 4001"}));
  EXPECT_EQ(target, "/?token=a%20b");
  EXPECT_EQ(cookie, "Basic-Info=x");
  EXPECT_EQ(echoed, "ab");
}

// A time budget for Dispatch() spreads the handling of many frames over several calls, without
// losing or reordering any.
TEST(WebSocketTest, SlowHandlingContinuesInNextFrame) {
  constexpr int Frames = 20;
  Peer peer([&](tcp::socket socket) {
    beast::websocket::stream<tcp::socket> stream(std::move(socket));
    stream.accept();
    stream.binary(true);
    for (int i = 0; i < Frames; ++i) stream.write(asio::buffer(std::to_string(i)));
    stream.close(beast::websocket::close_reason(4001));
  });
  WebSocket socket(peer.Url("ws", "/"), {});
  Journal journal(socket);
  journal.work = std::chrono::milliseconds(2);
  socket.Connect();
  // The close is the last thing the peer sends, so once it is queued, all 20 frames are waiting
  // before it.
  EXPECT_TRUE(WaitFor([&] { return socket.IsCloseQueued(); }));
  // Opening costs no time and each frame 2 ms, so the budget of 5 ms is used up after the third
  // frame. That makes 4 lines, and the limit of 5 leaves some room. The close must still be
  // queued.
  socket.Dispatch(std::chrono::milliseconds(5));
  EXPECT_GE(journal.lines.size(), 1u);
  EXPECT_LE(journal.lines.size(), 5u);
  EXPECT_TRUE(socket.IsCloseQueued());
  // A generous budget handles all the rest in a single call.
  socket.Dispatch(std::chrono::minutes(10));
  std::vector<std::string> all{"open"};
  for (int i = 0; i < Frames; ++i) all.push_back(std::to_string(i));
  all.push_back("closed 4001");
  EXPECT_EQ(journal.lines, all);
}

// A client that does not dispatch must stop reading at some point, which blocks the server's
// writes instead of filling the memory. The peer tries to send 200 frames of 1 MiB.
TEST(WebSocketTest, UnreadDataIsLimited) {
  constexpr int Frames = 200, Size = 1 << 20;
  std::atomic<int> written = 0;
  Peer peer([&](tcp::socket socket) {
    beast::websocket::stream<tcp::socket> stream(std::move(socket));
    stream.accept();
    stream.binary(true);
    // By default, Beast splits messages into fragments of the size of its write buffer. This size
    // keeps a frame in one piece.
    stream.write_buffer_bytes(Size);
    for (const std::string frame(Size, 'x'); written < Frames; ++written)
      stream.write(asio::buffer(frame));
    stream.close(beast::websocket::close_reason(4001));
  });
  WebSocket socket(peer.Url("ws", "/"), {});
  Journal journal(socket);
  socket.Connect();
  // The first 32 MiB must get through without any Dispatch(). After another half second, fewer
  // than 100 frames may have been written, so the peer is stuck in write().
  EXPECT_TRUE(WaitFor([&] { return written >= 32; }));
  std::this_thread::sleep_for(std::chrono::milliseconds(500));
  EXPECT_LT(written, Frames / 2);
  EXPECT_TRUE(WaitFor([&] {
    socket.Dispatch();
    // The 200 frames, the opening and the close. They arrive only if dispatching makes the socket
    // read again.
    return journal.lines.size() == Frames + 2;
  }));
}

// Pings must go out even while messages keep coming in, and a peer that stays silent for several
// intervals must not count as lost.
TEST(WebSocketTest, SendsPingsAndToleratesSilence) {
  constexpr auto Interval = std::chrono::milliseconds(30);
  int pings = 0;
  Peer peer([&](tcp::socket socket) {
    beast::websocket::stream<tcp::socket> stream(std::move(socket));
    stream.accept();
    stream.binary(true);
    // 30 messages at 6 ms apart last 180 ms, about six intervals of 30 ms.
    for (int i = 0; i < 30; ++i) {
      stream.write(asio::buffer("news", 4));
      std::this_thread::sleep_for(Interval / 5);
    }
    // Beast calls this only while a read is running. Pings that arrived during the messages are
    // therefore counted when the read below passes over them on its way to "done".
    stream.control_callback([&](beast::websocket::frame_type kind, beast::string_view) {
      pings += kind == beast::websocket::frame_type::ping;
    });
    beast::flat_buffer frame;
    stream.read(frame);
    // For ten intervals the peer neither sends nor reads, so pings get no answer. The client must
    // still be connected to receive the code 4001 afterwards.
    std::this_thread::sleep_for(10 * Interval);
    stream.close(beast::websocket::close_reason(4001));
  });
  WebSocket socket(peer.Url("ws", "/"), {});
  socket.SetKeepAlive(Interval);
  Journal journal(socket);
  socket.Connect();
  EXPECT_TRUE(WaitFor([&] {
    socket.Dispatch();
    // The opening and 30 messages. Only then does "done" end the peer's read.
    return journal.lines.size() == 31;
  }));
  socket.Send("done");
  EXPECT_TRUE(WaitFor([&] { return socket.IsCloseQueued(); }));
  EXPECT_GE(pings, 3);
  socket.Dispatch();
  EXPECT_EQ(journal.lines.back(), "closed 4001");
}

// Destroying a socket must still deliver what was passed to Send() before. The string lives
// outside the block, because the peer's thread writes to it until the end of the block.
TEST(WebSocketTest, PendingFramesAreSentBeforeClosing) {
  std::string received;
  {
    Peer peer([&](tcp::socket socket) {
      beast::websocket::stream<tcp::socket> stream(std::move(socket));
      stream.accept();
      beast::flat_buffer frame;
      // Ends by the exception that read() throws once the client has closed, which Peer catches.
      // The buffer is not emptied between reads, so `received` holds all frames so far.
      while (true) {
        stream.read(frame);
        received = beast::buffers_to_string(frame.data());
      }
    });
    // Declared after the peer and thus destroyed first. In the other order, the peer would wait
    // for a disconnection that comes only after it.
    WebSocket socket(peer.Url("ws", "/"), {});
    Journal journal(socket);
    socket.Connect();
    EXPECT_TRUE(WaitFor([&] {
      socket.Dispatch();
      return !journal.lines.empty();
    }));
    // Every frame is one digit, so 100 frames give 100 characters.
    for (int i = 0; i < 100; ++i) socket.Send(std::to_string(i % 10));
  }
  EXPECT_EQ(received.size(), 100u);
}

// A failed connection is reported as a close without an opening. The code 1006 is the one that the
// WebSocket standard reserves for connections that end without a close frame.
TEST(WebSocketTest, ReportsRefusalsAndFailures) {
  Peer peer([](tcp::socket socket) {
    beast::flat_buffer buffer;
    http::request<http::string_body> request;
    http::read(socket, buffer, request);
    // A plain HTTP answer in place of the upgrade. Its status is what GetRefusal() returns.
    http::write(socket, http::response<http::string_body>(http::status::unauthorized, 11));
  });
  WebSocket refused(peer.Url("ws", "/"), {});
  WebSocket unreachable("ws://127.0.0.1:1/", {});
  for (WebSocket* socket : {&refused, &unreachable}) {
    Journal journal(*socket);
    socket->Connect();
    EXPECT_TRUE(WaitFor([&] {
      socket->Dispatch();
      return !journal.lines.empty();
    }));
    EXPECT_EQ(journal.lines, std::vector<std::string>{"closed 1006"});
  }
  EXPECT_EQ(refused.GetRefusal(), 401);
  // No server has answered, so there is no status to report.
  EXPECT_EQ(unreachable.GetRefusal(), 0);
  // Such addresses fail in the constructor, before any Connect(). Unencrypted sockets are accepted
  // for loopback, as in the other tests, but not for this host.
  EXPECT_THROW(WebSocket("ws://example.org/", {}), std::invalid_argument);
  EXPECT_THROW(WebSocket("nonsense", {}), std::invalid_argument);
}

// Accepts every WebSocket, and counts the open ones.
class WebSocketServer {
 public:
  // The first accept must be pending before the thread starts, since run() returns at once when
  // there is nothing to wait for.
  WebSocketServer() {
    Accept();
    thread = std::thread([this] { context.run(); });
  }
  // Stopping makes run() return, so that the thread can be joined. Guests that are still connected
  // are released with the handlers that the context holds.
  ~WebSocketServer() {
    context.stop();
    thread.join();
  }
  std::string GetUrl() const {
    return fmt::format("ws://127.0.0.1:{}/", acceptor.local_endpoint().port());
  }
  // Open connections, and completed handshakes so far. Both are declared before the context, so
  // they outlive it: guests that go down with the context still decrease the count.
  std::atomic<int> guests = 0, greeted = 0;

 private:
  // One connection. Nothing but its pending handler owns it, through `self`. When a handler
  // returns on an error and starts no further operation, the guest is destroyed and the count
  // falls.
  struct Guest : std::enable_shared_from_this<Guest> {
    Guest(tcp::socket socket, WebSocketServer& server) : stream(std::move(socket)), server(server) {
      ++server.guests;
    }
    ~Guest() { --server.guests; }
    void Greet() {
      stream.async_accept([self = shared_from_this()](beast::error_code error) {
        if (error) return;
        ++self->server.greeted;
        self->Listen();
      });
    }
    void Listen() {
      stream.async_read(buffer, [self = shared_from_this()](beast::error_code error, std::size_t) {
        // Reading on is how the server notices a disconnection, which arrives as an error.
        if (!error) self->Listen();
      });
    }
    beast::websocket::stream<tcp::socket> stream;
    beast::flat_buffer buffer;
    WebSocketServer& server;
  };
  void Accept() {
    acceptor.async_accept([this](beast::error_code error, tcp::socket socket) {
      if (error) return;
      std::make_shared<Guest>(std::move(socket), *this)->Greet();
      // Each accept takes one connection, so the next must be requested here.
      Accept();
    });
  }

  asio::io_context context;
  tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
  std::thread thread;
};

TEST(WebSocketTest, CanBeDestroyedWhileConnecting) {
  WebSocketServer server;
  // The pauses run from 0 to 499 microseconds, twice, so that destruction hits the connection at
  // many different stages.
  for (int i = 0; i < 1000; ++i) {
    WebSocket socket(server.GetUrl(), {});
    socket.Connect();
    std::this_thread::sleep_for(std::chrono::microseconds(i % 500));
  }
  // Without one finished handshake, the pauses would all have been too short to test the later
  // stages.
  EXPECT_GT(server.greeted, 0);
  // Each destroyed socket must have closed its connection, however far it had come.
  EXPECT_TRUE(WaitFor([&] { return server.guests == 0; }))
      << server.guests << " connections stay open";
}

// Drops all attempts to connect, because its queue is full.
class SilentServer {
 public:
  // A backlog of 0 still lets one connection wait on Linux, and `queued` takes that place. As
  // nothing accepts it, the system ignores later attempts, which then get neither an answer nor an
  // error.
  explicit SilentServer(const tcp::endpoint& endpoint) {
    acceptor.open(endpoint.protocol());
    acceptor.bind(endpoint);
    acceptor.listen(0);
    queued.connect(endpoint);
  }

 private:
  asio::io_context context;
  tcp::acceptor acceptor{context};
  tcp::socket queued{context};
};

// The name leads to two silent addresses first and to the real server last. Trying them one after
// the other until the system gives up would take far longer than allowed.
TEST(WebSocketTest, ReachesServerIfNetworkDropsIpv6) {
  WebSocketServer server;
  const std::string port = ParseUrl(server.GetUrl())->port;
  // A deque builds its elements in place and does not move them, which a server with its own
  // context would not permit.
  std::deque<SilentServer> silent;
  for (const char* address : {"127.0.0.2", "127.0.0.3"}) {
    silent.emplace_back(tcp::endpoint(asio::ip::make_address(address), std::stoi(port)));
    // An IPv4 address in IPv6 form: the client sees an IPv6 address, yet the attempt reaches the
    // silent server.
    localAddresses.push_back(std::string("::ffff:") + address);
  }
  localAddresses.push_back("127.0.0.1");
  WebSocket socket("ws://localhost:" + port, {});
  Journal journal(socket);
  const auto start = std::chrono::steady_clock::now();
  socket.Connect();
  EXPECT_TRUE(WaitFor([&] {
    socket.Dispatch();
    return !journal.lines.empty();
  }));
  // Other tests must get the usual addresses again. By now the connection is open and the lookup
  // is over.
  localAddresses.clear();
  EXPECT_EQ(journal.lines, std::vector<std::string>{"open"});
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
}

// Reads one request, answers it and returns the method, target, "appid" header and body in one
// line, so that a test can compare them at once. The call to prepare_payload() sets the
// Content-Length, by which the client knows where the body ends.
std::string AnswerOnce(tcp::socket& socket, http::status status, const std::string& body) {
  beast::flat_buffer buffer;
  http::request<http::string_body> request;
  http::read(socket, buffer, request);
  http::response<http::string_body> response(status, 11);
  response.set("X-Kind", "test");
  response.body() = body;
  response.prepare_payload();
  http::write(socket, response);
  return fmt::format("{} {} {} {}", std::string(request.method_string()),
                     std::string(request.target()), std::string(request["appid"]), request.body());
}

TEST(WebRequestTest, ReportsItsResult) {
  struct Case {
    http::status status;
    std::size_t limit;
    WebResult expected;
  };
  for (const Case& c : {Case{http::status::ok, 100, WebResult::Success},
                        Case{http::status::not_found, 100, WebResult::ProtocolError},
                        Case{http::status::ok, 3, WebResult::DataProcessingError}}) {
    std::string seen;
    {
      Peer peer([&](tcp::socket socket) { seen = AnswerOnce(socket, c.status, "answer"); });
      WebRequest request = WebRequest::Post(peer.Url("http", "/a?b=1"), "body");
      request.SetHeader("appid", "1");
      // Names of headers ignore case, so this replaces the first value and the peer sees "2". The
      // lookup of "x-kind" below relies on the same rule.
      request.SetHeader("AppId", "2");
      request.SetSizeLimit(c.limit);
      request.Send();
      EXPECT_TRUE(WaitFor([&] { return request.IsDone(); }));
      EXPECT_EQ(request.GetResult(), c.expected);
      // The headers are available even if the status or the size makes the request fail.
      EXPECT_EQ(request.GetResponseHeader("x-kind"), "test");
      if (c.expected == WebResult::Success) {
        EXPECT_EQ(request.GetBody(), "answer");
      }
    }
    EXPECT_EQ(seen, "POST /a?b=1 2 body");
  }
}

// The result is read right after Send(), without waiting: these addresses are refused before
// anything is sent.
TEST(WebRequestTest, RefusesForbiddenAddresses) {
  for (const char* url : {"http://example.org/", "file:///etc/passwd", ""}) {
    WebRequest forbidden = WebRequest::Get(url);
    forbidden.Send();
    EXPECT_EQ(forbidden.GetResult(), WebResult::ConnectionError) << url;
  }
}

// Whatever a server sends, a request must end within the time of WaitFor() and must not pass for a
// success. Each peer sends `head` once and then `again` until writing fails, that is, until the
// client has closed the connection.
TEST(WebRequestTest, EndsDespiteEndlessAnswers) {
  constexpr const char* Ok = "HTTP/1.1 200 OK\r\n";
  struct Case {
    const char* name;
    std::string head, again;  // `again` is sent endlessly
    std::chrono::milliseconds pause{0};
  };
  const Case cases[] = {
      {"endless body", std::string(Ok) + "\r\n", std::string(10'000, 'x')},
      {"endless headers", Ok, "X-Kind: " + std::string(1000, 'x') + "\r\n"},
      {"endless interim responses", "", "HTTP/1.1 100 Continue\r\n\r\n"},
      {"huge content length", std::string(Ok) + "Content-Length: 999999999999\r\n\r\n", ""},
      {"negative content length", std::string(Ok) + "Content-Length: -1\r\n\r\n", ""},
      {"incomplete body", std::string(Ok) + "Content-Length: 10\r\n\r\nhalf", ""},
      {"redirect loop", "HTTP/1.1 302 Found\r\nLocation: /\r\nContent-Length: 0\r\n\r\n", ""},
      {"single bytes with pauses", std::string(Ok) + "Content-Length: 9999\r\n\r\n", "x",
       std::chrono::milliseconds(100)}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    Peer peer([&](tcp::socket socket) {
      boost::system::error_code error;
      asio::write(socket, asio::buffer(c.head), error);
      // With nothing to repeat, the peer returns and closes the connection, so the promised
      // content stays incomplete.
      while (!error && !c.again.empty()) {
        asio::write(socket, asio::buffer(c.again), error);
        std::this_thread::sleep_for(c.pause);
      }
    });
    WebRequest request = WebRequest::Get(peer.Url("http", "/"));
    request.SetStallTimeout(std::chrono::seconds(1));
    request.Send();
    EXPECT_TRUE(WaitFor([&] { return request.IsDone(); }));
    EXPECT_NE(request.GetResult(), WebResult::Success);
  }
}

// Compares a limit for the whole request with one for stalls. The slow answer takes longer than
// the stall timeout, but keeps coming.
TEST(WebRequestTest, TimesOutOnSilenceButNotOnSlowness) {
  constexpr std::string_view head = "HTTP/1.1 200 OK\r\nContent-Length: 500\r\n\r\n";
  // Keeps the connection open without sending anything. The read fails only when the client
  // disconnects, which also lets the thread end.
  const auto stayUntilTheEnd = [](tcp::socket& socket) {
    char byte;
    boost::system::error_code error;
    while (!error) socket.read_some(asio::buffer(&byte, 1), error);
  };
  Peer silentPeer([&](tcp::socket socket) { stayUntilTheEnd(socket); });
  Peer stalledPeer([&](tcp::socket socket) {
    asio::write(socket, asio::buffer(std::string(head) + "the beginning"));
    stayUntilTheEnd(socket);
  });
  Peer slowPeer([&](tcp::socket socket) {
    asio::write(socket, asio::buffer(head));
    // 25 pieces of 20 bytes are the 500 that the header promises. They take 2.5 seconds, at about
    // 200 bytes per second, and must not count as a stall of 1 second.
    for (int i = 0; i < 25; ++i) {
      asio::write(socket, asio::buffer(std::string(20, 's')));
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
  });
  WebRequest limited = WebRequest::Get(silentPeer.Url("http", "/"));
  WebRequest stalled = WebRequest::Get(stalledPeer.Url("http", "/"));
  WebRequest slow = WebRequest::Get(slowPeer.Url("http", "/"));
  limited.SetTimeout(std::chrono::seconds(1));
  stalled.SetStallTimeout(std::chrono::seconds(1));
  slow.SetStallTimeout(std::chrono::seconds(1));
  // All are sent before the first wait, so the three run at the same time.
  for (WebRequest* request : {&limited, &stalled, &slow}) request->Send();
  EXPECT_TRUE(WaitFor([&] { return limited.IsDone() && stalled.IsDone() && slow.IsDone(); }));
  EXPECT_EQ(limited.GetResult(), WebResult::ConnectionError);
  EXPECT_EQ(stalled.GetResult(), WebResult::ConnectionError);
  EXPECT_EQ(slow.GetResult(), WebResult::Success);
}

}  // namespace
}  // namespace racer::engine
