/*
 * Connects WebSockets on one network thread and hands their events to the caller's thread. A
 * WebSocket is a thin front for a shared link, whose Connection opens, reads, pings and writes in
 * coroutines and handlers on its own strand. Write and Close are posted to that strand, so the
 * fields of Connection need no lock. Events travel the other way: Run adds them to `events` under
 * the mutex, and Dispatch moves them to `waiting` and raises them. The keep-alive interval must be
 * set before Connect, because the network thread reads it without a lock.
 */
#include "engine/net/web_socket.h"

#include <array>
#include <atomic>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/connect.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/strand.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <condition_variable>
#include <deque>
#include <future>
#include <map>
#include <mutex>
#include <thread>

#include "engine/base/log.h"
#include "engine/net/url.h"

namespace racer::engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using PlainStream = websocket::stream<beast::tcp_stream>;
using SecureStream = websocket::stream<asio::ssl::stream<beast::tcp_stream>>;

// 16 MiB, the longest message accepted from a server. A longer one ends the connection.
constexpr std::size_t LargestFrame = 16 << 20;
// Reading pauses while more than this many bytes are waiting to be dispatched.
constexpr std::size_t MaxUndispatchedBytes = 2 * LargestFrame;
// Applies separately to reaching an address, to the TLS handshake and to the upgrade, so opening a
// secure connection can take up to 45 seconds plus the name lookup.
constexpr auto ConnectTime = std::chrono::seconds(15);
// The time to reach one address of a server that has others, too. All together have ConnectTime.
constexpr auto AddressTime = std::chrono::seconds(2);
// Limits for the time after which a silent server counts as lost. A connection can survive some
// seconds without a network, so ShortestSilence must be longer than that.
constexpr auto ShortestSilence = std::chrono::seconds(8), LongestSilence = std::chrono::seconds(20);
// When the process ends, it waits at most this long until all queued frames have been sent.
constexpr auto FarewellTime = std::chrono::milliseconds(500);
// The longest time that CatchUp blocks its caller.
constexpr auto LongestCatchUp = std::chrono::milliseconds(500);

// The thread that runs all connections. Starts with the first connection.
class NetworkThread {
 public:
  static NetworkThread& Instance() {
    static NetworkThread thread;
    return thread;
  }
  asio::io_context context;
  asio::ssl::context tls{asio::ssl::context::tls_client};

  // Call it on the network thread, because reading the certificates is slow. Only the first call
  // reads them.
  void ReadCertificates() {
    if (!std::exchange(hasCertificates, true)) tls.set_default_verify_paths();
  }

  // Start calls this before it spawns Run, so the destructor cannot miss a connection that is
  // about to begin.
  void Enter() {
    const std::lock_guard lock(mutex);
    ++connections;
  }
  void Leave() {
    const std::lock_guard lock(mutex);
    --connections;
    changed.notify_all();
  }

 private:
  // The work guard keeps context.run() from returning while there is no connection. The thread
  // starts last, when everything it uses exists.
  NetworkThread() : work(context.get_executor()) {
    tls.set_verify_mode(asio::ssl::verify_peer);
    thread = std::thread([this] { context.run(); });
  }
  ~NetworkThread() {
    {
      // Waits until each Run has ended, which gives closing connections time to send their last
      // frames. Without connections, it does not wait at all.
      std::unique_lock lock(mutex);
      changed.wait_for(lock, FarewellTime, [this] { return connections == 0; });
    }
    // Without this, the work guard would keep run() going and join would never return.
    context.stop();
    thread.join();
  }

  bool hasCertificates = false;
  asio::executor_work_guard<asio::io_context::executor_type> work;
  std::thread thread;
  std::mutex mutex;
  std::condition_variable changed;
  int connections = 0;
};

}  // namespace

// Shared by two threads. The network thread uses everything in Connection, the caller's thread uses
// `waiting`, and both use `events`.
struct WebSocketLink : std::enable_shared_from_this<WebSocketLink> {
  struct LinkEvent {
    enum class Kind { Opened, Received, Closed } kind;
    std::string frame;
    int code = 0;
    // Taken from the response when the upgrade fails. It stays 0 if another step failed.
    int refusal = 0;

    // Counting the event itself, too, makes a flood of empty frames reach the limit as well.
    std::size_t GetSize() const { return sizeof *this + frame.size(); }
  };

  virtual ~WebSocketLink() = default;
  virtual void Start() = 0;
  virtual void Write(std::string frame) = 0;
  virtual void Close(int code) = 0;
  virtual void CatchUp(std::promise<void> done) = 0;

  void AddEvent(LinkEvent item) {
    // Must come before push_back. Otherwise Dispatch could subtract the size before it was added,
    // and the unsigned counter would wrap around. The size must also be taken before the item is
    // moved.
    undispatchedBytes += item.GetSize();
    const std::lock_guard lock(mutex);
    events.push_back(std::move(item));
  }

  Url url;
  WebSocket::Headers headers;
  std::chrono::milliseconds keepAlive{10000};
  std::mutex mutex;
  std::vector<LinkEvent> events;
  std::deque<LinkEvent> waiting;
  std::atomic<std::size_t> undispatchedBytes = 0;  // bytes in `events` and `waiting`
};

namespace {

template <class Stream>
class Connection : public WebSocketLink {
 public:
  explicit Connection(Stream opened) : stream(std::move(opened)) {}

  void Start() override {
    // Each Enter is paired with the Leave in the completion handler, which also runs if Run ends
    // with an exception. Both lambda and coroutine hold the connection, so it can outlive its
    // WebSocket.
    NetworkThread::Instance().Enter();
    asio::co_spawn(stream.get_executor(), Run(Self()),
                   [self = Self()](std::exception_ptr) { NetworkThread::Instance().Leave(); });
  }
  void Write(std::string frame) override {
    asio::post(stream.get_executor(), [self = Self(), frame = std::move(frame)]() mutable {
      // Frames sent before the connection is open or after Close are dropped silently.
      if (!self->isOpen || self->closeCode) return;
      self->outgoing.push_back(std::move(frame));
      // The stream allows one write at a time. The first frame starts it, and a frame added behind
      // another is sent by the handler in WriteNext.
      if (self->outgoing.size() == 1) self->WriteNext();
    });
  }
  void Close(int code) override {
    asio::post(stream.get_executor(), [self = Self(), code] {
      // The first code wins, so the Close in the destructor of WebSocket does not change an
      // earlier one.
      if (self->closeCode) return;
      self->closeCode = code;
      // While the connection opens, cancelling makes the running step of Open fail. Once it is
      // open and idle, the close frame goes out now. If frames are still queued, nothing happens
      // here, and WriteNext sends the close frame after the last of them.
      if (!self->isOpen) {
        beast::get_lowest_layer(self->stream).cancel();
      } else if (self->outgoing.empty()) {
        self->SendClose();
      }
    });
  }
  void CatchUp(std::promise<void> done) override {
    asio::co_spawn(stream.get_executor(), WaitUntilIdle(Self(), std::move(done)), asio::detached);
  }

 private:
  std::shared_ptr<Connection> Self() {
    return std::static_pointer_cast<Connection>(this->shared_from_this());
  }

  // Static with a shared pointer as parameter, because the coroutine keeps its parameters and thus
  // the connection alive. Nothing else adds events, so a Closed event is the last one of a
  // connection, which IsCloseQueued relies on.
  static asio::awaitable<void> Run(std::shared_ptr<Connection> self) {
    LinkEvent end{LinkEvent::Kind::Closed, {}, WebSocket::Abnormal};
    try {
      co_await self->Open();
      self->isOpen = true;
      self->AddEvent({LinkEvent::Kind::Opened});
      self->PingLater();
      while (true) {
        beast::flat_buffer buffer;
        co_await self->stream.async_read(buffer, use_awaitable);
        if (self->stream.got_text()) continue;
        self->AddEvent({LinkEvent::Kind::Received, beast::buffers_to_string(buffer.data())});
        // Not reading lets the network buffers fill up, which slows the server down. The test
        // follows the read, so about 48 MiB can pile up: 32 MiB at the limit plus one largest
        // frame. Close ends the pause, so that reading can go on to the end of the connection.
        while (self->undispatchedBytes > MaxUndispatchedBytes && !self->closeCode) {
          asio::steady_timer pause(self->stream.get_executor(), std::chrono::milliseconds(20));
          co_await pause.async_wait(use_awaitable);
        }
      }
    } catch (const beast::system_error& error) {
      // After a closing handshake, the code is the one that the server sent.
      if (error.code() == websocket::error::closed) end.code = self->stream.reason().code;
    } catch (...) {
      // For any other error, the code stays 1006.
    }
    self->isOpen = false;
    // The timer's handler holds the connection, which would otherwise live on until the next ping
    // is due.
    self->nextPing.cancel();
    end.refusal = self->refusal;
    self->AddEvent(std::move(end));
  }

  // Sets `done` once there has been nothing to read for some milliseconds.
  static asio::awaitable<void> WaitUntilIdle(std::shared_ptr<Connection> self,
                                             std::promise<void> done) {
    asio::steady_timer pause(self->stream.get_executor());
    // Each pause lets Run read on the same strand. Pending bytes restart the count, so the loop
    // ends about 3 ms after the last ones were seen. It also ends when Run has stopped reading,
    // because then the pending bytes would not go away.
    for (int turns = 0;
         turns < 3 && self->isOpen && self->undispatchedBytes <= MaxUndispatchedBytes; ++turns) {
      beast::error_code error;
      if (beast::get_lowest_layer(self->stream).socket().available(error) > 0) turns = 0;
      pause.expires_after(std::chrono::milliseconds(1));
      co_await pause.async_wait(use_awaitable);
    }
    done.set_value();
  }

  asio::awaitable<void> Open() {
    auto& tcp = beast::get_lowest_layer(stream);
    asio::ip::tcp::resolver resolver(stream.get_executor());
    std::string host = url.host;
    // "[::1]" becomes "::1", since the resolver expects an address without brackets.
    if (host.starts_with('[')) host = host.substr(1, host.size() - 2);
    const auto addresses = co_await resolver.async_resolve(host, url.port, use_awaitable);
    ThrowIfClosed();
    co_await ConnectToAny(addresses);
    tcp.expires_after(ConnectTime);
    tcp.socket().set_option(asio::ip::tcp::no_delay(true));
    if constexpr (std::is_same_v<Stream, SecureStream>) {
      NetworkThread::Instance().ReadCertificates();
      // Tells the server which host is meant, so that it can choose the matching certificate. It
      // must be set before the handshake.
      if (!SSL_set_tlsext_host_name(stream.next_layer().native_handle(), host.c_str())) {
        throw std::runtime_error("no host name");
      }
      // Checking the chain alone would accept a valid certificate of another host. This also
      // compares the name.
      stream.next_layer().set_verify_callback(asio::ssl::host_name_verification(host));
      co_await stream.next_layer().async_handshake(asio::ssl::stream_base::client, use_awaitable);
      ThrowIfClosed();
    }
    // From here on, the WebSocket stream has its own timeouts. The TCP timer would otherwise still
    // expire and end the open connection.
    tcp.expires_never();
    co_await Upgrade(host);
    ThrowIfClosed();
  }

  // Tries one address after the other, IPv6 and IPv4 in turn, because some networks silently drop
  // everything that is sent to IPv6 addresses.
  asio::awaitable<void> ConnectToAny(const asio::ip::tcp::resolver::results_type& addresses) {
    // Equal keys keep their order of insertion. The IPv6 addresses A and B and the IPv4 address C
    // get the places 0, 1 and 0 and are tried as A, C, B.
    std::multimap<int, asio::ip::tcp::endpoint> inTurn;  // by the place in their family
    std::array<int, 2> familySizes{};
    for (const auto& address : addresses) {
      const asio::ip::tcp::endpoint endpoint = address;
      inTurn.emplace(familySizes[endpoint.address().is_v6()]++, endpoint);
    }
    auto& tcp = beast::get_lowest_layer(stream);
    const auto end = std::chrono::steady_clock::now() + ConnectTime;
    beast::error_code error;
    std::size_t left = inTurn.size();
    for (const auto& [place, endpoint] : inTurn) {
      // Connecting opens the socket again for the family of the next endpoint. One opened for IPv6
      // could not be used for IPv4.
      tcp.close();
      const auto next = std::chrono::steady_clock::now() + AddressTime;
      // The last address may use all the time that is left. Of three addresses, the first two get
      // 2 seconds each, which leaves at least about 11 for the third.
      tcp.expires_at(--left == 0 ? end : std::min(next, end));
      // The error is stored instead of thrown, so the loop can go on. If all addresses fail, the
      // last error is thrown.
      co_await tcp.async_connect(endpoint, asio::redirect_error(use_awaitable, error));
      ThrowIfClosed();
      if (!error) co_return;
    }
    throw beast::system_error(error);
  }

  // Called after each step of Open. Close cancels a running step, but between two steps, it has
  // nothing to cancel.
  void ThrowIfClosed() const {
    if (closeCode) throw std::runtime_error("closed while it opened");
  }

  asio::awaitable<void> Upgrade(const std::string& host) {
    // The connection is lost after four missed pings. Races ping more often, so they notice a lost
    // connection sooner.
    const auto silence =
        std::clamp<std::chrono::milliseconds>(4 * keepAlive, ShortestSilence, LongestSilence);
    // The default interval of 10 seconds gives 40, which is limited to 20. An interval of 1 second
    // gives 4, which is raised to 8.
    stream.set_option(websocket::stream_base::timeout{ConnectTime, silence, true});
    stream.set_option(websocket::stream_base::decorator([this](websocket::request_type& request) {
      for (const auto& [name, value] : headers) request.set(name, value);
    }));
    stream.read_message_max(LargestFrame);
    stream.binary(true);
    websocket::response_type response;
    try {
      co_await stream.async_handshake(response, host + ":" + url.port, url.target, use_awaitable);
    } catch (...) {
      // Run passes this on with the Closed event, so it must be stored before the exception
      // leaves.
      refusal = static_cast<int>(response.result_int());
      throw;
    }
  }

  // Pings even while the server is sending, because it may drop clients that send nothing.
  void PingLater() {
    nextPing.expires_after(keepAlive);
    nextPing.async_wait([self = Self()](beast::error_code ended) {
      // A cancelled timer reports an error, which ends the chain of pings.
      if (ended) return;
      self->stream.async_ping({}, [self](beast::error_code error) {
        // The next ping is scheduled only after this one has been sent, so two never overlap.
        if (!error && self->isOpen) self->PingLater();
      });
    });
  }

  void WriteNext() {
    // The buffer only refers to the string, so the frame stays in the queue until the handler
    // runs. Adding frames at the end of a deque does not move it.
    stream.async_write(asio::buffer(outgoing.front()),
                       [self = Self()](beast::error_code error, std::size_t) {
                         self->outgoing.pop_front();
                         if (error) {
                           self->outgoing.clear();
                         } else if (!self->outgoing.empty()) {
                           self->WriteNext();
                         } else if (self->closeCode) {
                           self->SendClose();
                         }
                       });
  }

  void SendClose() {
    // closeCode must be set. The handler does nothing but keep the connection alive until the
    // closing handshake is over, and Run notices the end through its read.
    stream.async_close(websocket::close_reason(static_cast<std::uint16_t>(*closeCode)),
                       [self = Self()](beast::error_code) {});
  }

  Stream stream;
  asio::steady_timer nextPing{stream.get_executor()};
  std::deque<std::string> outgoing;
  // Having a value also means that closing has been requested.
  std::optional<int> closeCode;
  bool isOpen = false;
  int refusal = 0;
};

}  // namespace

WebSocket::WebSocket(std::string text, Headers headers) {
  const std::optional<Url> url = ParseUrl(text);
  if (!url || !IsAllowed(*url)) throw std::invalid_argument("not an allowed WebSocket URL");
  NetworkThread& thread = NetworkThread::Instance();
  // The strand keeps the handlers of one connection from running at the same time. Nothing is sent
  // before Connect.
  const auto executor = asio::make_strand(thread.context);
  if (url->isSecure) {
    link = std::make_shared<Connection<SecureStream>>(SecureStream(executor, thread.tls));
  } else {
    link = std::make_shared<Connection<PlainStream>>(PlainStream(executor));
  }
  link->url = *url;
  link->headers = std::move(headers);
}

WebSocket::~WebSocket() { link->Close(Normal); }

void WebSocket::SetKeepAlive(std::chrono::milliseconds interval) { link->keepAlive = interval; }
void WebSocket::Connect() { link->Start(); }
void WebSocket::Send(std::string frame) { link->Write(std::move(frame)); }
void WebSocket::Close(int code) { link->Close(code); }

void WebSocket::CatchUp() {
  std::promise<void> done;
  const std::future<void> silence = done.get_future();
  link->CatchUp(std::move(done));
  // If the time runs out, the coroutine goes on and sets its promise later, which does no harm.
  // New events are only queued by then, and Dispatch still has to raise them.
  silence.wait_for(LongestCatchUp);
}

bool WebSocket::HasQueuedFrame(bool (*matches)(const std::string& frame)) const {
  const auto isFound = [matches](const WebSocketLink::LinkEvent& item) {
    return item.kind == WebSocketLink::LinkEvent::Kind::Received && matches(item.frame);
  };
  // The predicate runs under this lock, so it must not call anything that locks the same link,
  // such as Dispatch.
  const std::lock_guard lock(link->mutex);
  return std::ranges::any_of(link->waiting, isFound) || std::ranges::any_of(link->events, isFound);
}

bool WebSocket::IsCloseQueued() const {
  const auto isEnd = [](const auto& items) {
    return !items.empty() && items.back().kind == WebSocketLink::LinkEvent::Kind::Closed;
  };
  const std::lock_guard lock(link->mutex);
  return isEnd(link->events) || isEnd(link->waiting);
}

void WebSocket::Dispatch(std::chrono::nanoseconds longest) {
  // Keeps the link alive, because a handler may destroy this socket.
  const std::shared_ptr<WebSocketLink> kept = link;
  {
    const std::lock_guard lock(kept->mutex);
    // Events left over from an earlier call stay in front, which keeps the order. Handlers run
    // without the lock, so they may use the socket and do not block the network thread.
    std::ranges::move(kept->events, std::back_inserter(kept->waiting));
    kept->events.clear();
  }
  const Ref<WebSocket> self(this);
  const auto start = std::chrono::steady_clock::now();
  while (self && !kept->waiting.empty()) {
    const WebSocketLink::LinkEvent item = std::move(kept->waiting.front());
    kept->waiting.pop_front();
    kept->undispatchedBytes -= item.GetSize();
    switch (item.kind) {
      case WebSocketLink::LinkEvent::Kind::Opened:
        Opened.Raise();
        break;
      case WebSocketLink::LinkEvent::Kind::Received:
        Received.Raise(item.frame);
        break;
      case WebSocketLink::LinkEvent::Kind::Closed:
        // Set before the event is raised, so that handlers of Closed can already read it.
        refusal = item.refusal;
        Closed.Raise(item.code);
        break;
    }
    // Tested after each event, so even a limit of 0 lets one event through per call. The rest
    // stays in `waiting`. Only local variables are used here, because the handler may have
    // destroyed the socket.
    if (std::chrono::steady_clock::now() - start > longest) return;
  }
}

}  // namespace racer::engine
