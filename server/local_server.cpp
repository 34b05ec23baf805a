#include "server/local_server.h"

#include <sys/resource.h>

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/json.hpp>
#include <charconv>
#include <deque>
#include <list>
#include <set>
#include <thread>

#include "engine/base/failure.h"
#include "engine/base/log.h"
#include "engine/data/encoding.h"
#include "engine/loop/time.h"
#include "net/config/content_version.h"
#include "net/http/http_encoder.h"
#include "server/battle/battles.h"
#include "server/game_session.h"
#include "server/pace.h"
#include "server/turns.h"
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
// Many downloads share one text, and some never read it.
struct Answer {
  http::status status = http::status::internal_server_error;
  std::shared_ptr<const std::string> body;
};

// A table whose download fails is never confirmed; the player gets in all the same.
constexpr auto ConfirmTime = std::chrono::seconds(8);

// The close code for a race that is over or never was.
constexpr int NoSuchRoom = 4001;

// The game's longest one asks for 10,000 missed pushes. Everybody waits while one is answered.
constexpr std::size_t LargestRequest = 1 << 16;
// What nobody has read yet, on all sockets together. Beyond that, who lets the most wait makes room
// for all others.
constexpr std::size_t MostWaiting = 128 << 20;
// Who asks for nothing so long makes room for others.
constexpr auto RequestTime = std::chrono::seconds(30);

// A player is heard 200 times a second. What others are told takes their games' time, too, and
// keeps their own answers waiting.
using Clock = Pace::Clock;
constexpr Clock::duration LeastForRequest = std::chrono::milliseconds(5),
                          LeastForNews = std::chrono::milliseconds(100),
                          Allowance = std::chrono::seconds(1);

// Sockets of a player. A game has one or two; those that broke off stay for a while.
constexpr int MostSockets = 32;

// Connections that are no player's, those that have asked for something last at the end. For each
// game there may be as many as it opens for its downloads.
using Visitors = std::list<beast::tcp_stream*>;
constexpr std::size_t MostVisitors = 64;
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

class SocketLink;
// What waits on all sockets together.
struct Backlog {
  std::set<SocketLink*> links;
  std::size_t bytes = 0;
};

// One player's socket with the frames on their way out.
class SocketLink : public std::enable_shared_from_this<SocketLink> {
 public:
  SocketLink(beast::tcp_stream opened, Backlog& backlog)
      : stream(std::move(opened)), backlog(backlog) {
    backlog.links.insert(this);
    stream.next_layer().expires_never();
    // Silent players are asked whether they are still there.
    stream.set_option(websocket::stream_base::timeout::suggested(beast::role_type::server));
    stream.read_message_max(LargestRequest);
    stream.binary(true);
  }
  ~SocketLink() {
    Forget(0);
    backlog.links.erase(this);
  }

  void Write(std::string frame) {
    if (closeCode) return;
    waiting += frame.size();
    backlog.bytes += frame.size();
    frames.push_back(std::move(frame));
    if (frames.size() == 1) WriteNext();
    if (backlog.bytes <= MostWaiting) return;
    const auto largest = std::ranges::max_element(backlog.links, {}, &SocketLink::waiting);
    (*largest)->Drop();
  }
  // After all frames written before; 0 drops the connection at once.
  void Close(int code) {
    if (code == 0) return Drop();
    if (closeCode) return;
    closeCode = code;
    if (frames.empty()) SendClose();
  }

  websocket::stream<beast::tcp_stream> stream;

 private:
  void Drop() {
    closeCode = 0;
    Forget(1);  // the first one is being written
    stream.next_layer().close();
  }
  void Forget(std::size_t kept) {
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
                           self->Forget(0);
                         } else if (!self->frames.empty()) {
                           self->WriteNext();
                         } else if (self->closeCode) {
                           self->SendClose();
                         }
                       });
  }

  Backlog& backlog;
  std::deque<std::string> frames;
  std::size_t waiting = 0;  // bytes in them
  std::optional<int> closeCode;
};

std::string Unescape(std::string_view text) {
  std::string result;
  for (std::size_t i = 0; i < text.size(); ++i) {
    unsigned byte = 0;
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(text.data() + i + 1, text.data() + i + 3, byte, 16).ec == std::errc()) {
      result += static_cast<char>(byte);
      i += 2;
    } else {
      result += text[i];
    }
  }
  return result;
}

std::string GetParameter(std::string_view target, std::string_view name) {
  std::size_t at = target.find('?');
  while (at != std::string_view::npos) {
    const std::string_view pair = target.substr(at + 1, target.find('&', at + 1) - at - 1);
    if (pair.substr(0, pair.find('=')) == name) return Unescape(pair.substr(name.size() + 1));
    at = target.find('&', at + 1);
  }
  return {};
}

tcp::acceptor Listen(asio::io_context& context, std::uint16_t port) {
  try {
    return {context, {asio::ip::address_v4::loopback(), port}};
  } catch (const boost::system::system_error& error) {
    throw std::runtime_error(
        fmt::format("Port {} cannot be used: {}", port, error.code().message()));
  }
}

// Each player takes one of the program's files, or two while he races.
void AllowManyFiles() {
  rlimit limit;
  if (getrlimit(RLIMIT_NOFILE, &limit) != 0) return;
  limit.rlim_cur = limit.rlim_max;
  setrlimit(RLIMIT_NOFILE, &limit);
}

}  // namespace

class LocalServer::Implementation {
 public:
  explicit Implementation(const ServerOptions& options)
      : world(options), acceptor(Listen(context, options.port)) {
    AllowManyFiles();
    port = acceptor.local_endpoint().port();
    world.baseUrl = fmt::format("http://127.0.0.1:{}", port);
    // On the server's own thread, before it hears anybody: the game starts meanwhile.
    Do([this] { StartStep::RunAll(world); });
    asio::co_spawn(context, Accept(), asio::detached);
    asio::co_spawn(context, RunRaces(), asio::detached);
    asio::co_spawn(context, KeepTime(), asio::detached);
    thread = std::thread([this] {
      // What fails in it is logged, and the rest goes on.
      while (!engine::Guard("the local server", [this] { context.run(); })) continue;
    });
  }
  ~Implementation() {
    context.stop();
    thread.join();
    // Their sockets must not outlive the context.
    racers.clear();
    world.battles.reset();
  }

  void AdvanceRaces() {
    engine::Guard("the local server's races", [this] { world.battles->Advance(); });
  }

  template <class Action>
  void Do(Action action) {
    asio::post(context, std::move(action));
  }
  template <class Action>
  void ForAll(Action action) {
    Do([this, action] {
      for (const auto& [player, game] : std::map(players)) action(*game.session, *game.link);
    });
  }

  World world;
  std::uint16_t port = 0;
  int raceSpeed = 1;
  bool hasOwnClock = true;
  Backlog backlog;                                              // outlives the sockets
  std::map<const Player*, std::shared_ptr<SocketLink>> racers;  // each runs one race
  std::map<std::string, boost::json::object> offers;            // newer assets, by name

 private:
  asio::awaitable<void> Accept() {
    asio::steady_timer pause(context);
    bool isFull = false;
    while (true) {
      beast::error_code error;
      tcp::socket socket =
          co_await acceptor.async_accept(asio::redirect_error(use_awaitable, error));
      if (error && !isFull) engine::LogWarning("Nobody else can come: " + error.message());
      isFull = error.failed();
      if (isFull) {
        // Until somebody goes.
        pause.expires_after(std::chrono::milliseconds(100));
        co_await pause.async_wait(use_awaitable);
        continue;
      }
      beast::error_code gone;
      socket.set_option(tcp::no_delay(true), gone);
      asio::co_spawn(context, Serve(beast::tcp_stream(std::move(socket))), asio::detached);
    }
  }

  asio::awaitable<void> Serve(beast::tcp_stream stream) {
    Visit visit(visitors, stream);
    if (visitors.size() > MostVisitors * (players.size() + 1)) visitors.front()->close();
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
          co_await Play(std::move(stream), std::move(request));
          co_return;
        }
        visit.Renew();
        const Answer answer = co_await Consider(request, stream);
        http::response<http::span_body<const char>> response(answer.status, 11);
        if (answer.body) response.body() = {answer.body->data(), answer.body->size()};
        response.keep_alive(request.keep_alive());
        response.prepare_payload();
        co_await http::async_write(stream, response, use_awaitable);
        if (!request.keep_alive()) co_return;
      }
    } catch (const std::exception&) {
      // The client is gone, which ends its connection and nothing else.
    }
  }

  // When too many come, not before their turn.
  asio::awaitable<Answer> Consider(const Request& request, beast::tcp_stream& stream) {
    const auto patience = Clock::now() + RequestTime;
    asio::steady_timer pause(context);
    while (true) {
      Answer answer;
      engine::Guard("the local server's answer", [&] { answer = Respond(request); });
      if (static_cast<int>(answer.status) != HttpAnswer::TooManyCome || Clock::now() > patience ||
          !stream.socket().is_open())
        co_return answer;
      pause.expires_after(std::chrono::milliseconds(200));
      co_await pause.async_wait(use_awaitable);
    }
  }

  Answer Respond(const Request& request) {
    const std::string target(request.target());
    const std::size_t mark = target.find('?');
    const std::string path = target.substr(0, mark);
    world.Note(path);
    if (path.starts_with("/tables/"))
      return Download(path.substr(std::string_view("/tables/").size()));
    if (path.starts_with("/assets/"))
      return DownloadAsset(path.substr(std::string_view("/assets/").size()));
    const net::HttpEncoder encoder;
    const std::string query = mark == std::string::npos ? "" : Unescape(target.substr(mark + 1));
    const HttpAnswer answer = AnswerAccountRequest(
        world, path, query, encoder.Decode(request.body()).value_or(request.body()));
    return {static_cast<http::status>(answer.status),
            std::make_shared<std::string>(encoder.Encode(answer.body).value_or(""))};
  }

  bool IsRefused() { return world.refusedDownloads > 0 && world.refusedDownloads--; }
  Answer Download(const std::string& name) {
    const auto table = world.tables.find(name);
    if (IsRefused() || table == world.tables.end()) return {http::status::not_found, {}};
    return {http::status::ok, table->second.content};
  }

  Answer DownloadAsset(const std::string& name) {
    const auto file = world.assetFiles.find(name);
    if (IsRefused() || file == world.assetFiles.end()) return {http::status::not_found, {}};
    return {http::status::ok, file->second};
  }

  asio::awaitable<void> Play(beast::tcp_stream stream, Request request) {
    const std::string target(request.target());
    Player* player = world.players.FindByToken(GetParameter(target, "token"));
    const int refusal = world.refusalStatus              ? world.refusalStatus
                        : !player                        ? 401
                        : sockets[player] >= MostSockets ? HttpAnswer::TooManyCome
                                                         : 0;
    if (refusal) {
      http::response<http::empty_body> response(static_cast<http::status>(refusal), 11);
      response.prepare_payload();
      co_await http::async_write(stream, response, use_awaitable);
      co_return;
    }
    const auto leave = [this](const Player* gone) { --sockets[gone]; };
    const std::unique_ptr<const Player, decltype(leave)> presence(player, leave);
    ++sockets[player];
    const auto link = std::make_shared<SocketLink>(std::move(stream), backlog);
    co_await link->stream.async_accept(request, use_awaitable);
    co_await Hear(*player, 1, [] {});
    if (std::string_view(target).starts_with(Battles::Path)) {
      co_await Race(*player, link, target);
      co_return;
    }
    if (GetParameter(target, "reconnect").empty()) world.battles->BeginAnew(*player);
    const auto session = std::make_shared<GameSession>(
        *player, [link](std::string frame) { link->Write(std::move(frame)); },
        [link] { link->Close(websocket::close_code::policy_error); });
    players[player] = {session, link};
    co_await Converse(session, *link);
    std::erase_if(players, [&](const auto& game) { return game.second.link == link; });
  }

  asio::awaitable<void> Race(Player& player, std::shared_ptr<SocketLink> link, std::string target) {
    const std::shared_ptr<BattleRoom> room =
        world.battles->Find(player, GetParameter(target, "roomId"));
    if (!room) {
      link->Close(NoSuchRoom);
      co_return;
    }
    const std::shared_ptr<SocketLink> earlier = std::exchange(racers[&player], link);
    if (earlier) earlier->Close(NoSuchRoom);
    room->Connect(link.get(), [link](std::string frame) { link->Write(std::move(frame)); });
    try {
      while (true) {
        beast::flat_buffer buffer;
        co_await link->stream.async_read(buffer, use_awaitable);
        co_await Hear(player, raceSpeed, [&] {
          engine::Guard("a request of a race", [&] {
            room->Receive({static_cast<const char*>(buffer.data().data()), buffer.size()});
          });
        });
      }
    } catch (const beast::system_error&) {
      // Closed by either side.
    }
    room->Disconnect(link.get());
    std::erase_if(racers, [&](const auto& racer) { return racer.second == link; });
  }

  asio::awaitable<void> RunRaces() {
    asio::steady_timer clock(context, std::chrono::steady_clock::now());
    while (true) {
      clock.expires_at(
          clock.expiry() +
          std::chrono::microseconds(BattleRules::Get().frames.FrameTime * 1000 / raceSpeed));
      co_await clock.async_wait(use_awaitable);
      if (hasOwnClock) AdvanceRaces();
    }
  }

  asio::awaitable<void> KeepTime() {
    asio::steady_timer clock(context);
    while (true) {
      clock.expires_after(std::chrono::milliseconds(100));
      co_await clock.async_wait(use_awaitable);
      world.timers.Advance();
      engine::Guard("the local server's store", [this] { world.SaveInTurns(); });
    }
  }

  // Who asks more than any game does, or for what takes long, is heard later: nobody else has to
  // wait for him.
  template <class Action>
  asio::awaitable<void> Hear(const Player& player, int speed, Action action) {
    // A test plays minutes in a second, and asks for as much as in minutes.
    const bool isRushed = engine::Time::HasManualClock();
    return turns.Hear(speakers.try_emplace(&player, turns).first->second,
                      [=, this, &player, action = std::move(action)]() -> Clock::duration {
                        world.speaker = &player;
                        world.tellsOthers = false;
                        action();
                        if (isRushed) return {};
                        return (world.tellsOthers ? LeastForNews : LeastForRequest) / speed;
                      });
  }

  asio::awaitable<void> Converse(std::shared_ptr<GameSession> session, SocketLink& link) {
    try {
      co_await Hear(session->GetPlayer(), 1, [&] { session->Begin(); });
      asio::steady_timer patience(context, ConfirmTime);
      patience.async_wait([game = std::weak_ptr(session)](beast::error_code error) {
        const auto waiting = game.lock();
        if (!error && waiting) waiting->FinishLaunch();
      });
      while (true) {
        beast::flat_buffer buffer;
        co_await link.stream.async_read(buffer, use_awaitable);
        co_await Hear(session->GetPlayer(), 1, [&] {
          session->Receive({static_cast<const char*>(buffer.data().data()), buffer.size()});
        });
      }
    } catch (const beast::system_error&) {
      // Closed by either side.
    } catch (const std::exception& error) {
      engine::LogError(fmt::format("The local server ends a connection: {}", error.what()));
      link.Close(websocket::close_code::internal_error);
    }
  }

  Visitors visitors;
  std::map<const Player*, Turns::Speaker> speakers;
  std::map<const Player*, int> sockets;  // that are open
  asio::io_context context;
  Turns turns{context, Allowance};
  tcp::acceptor acceptor;
  struct Game {
    std::shared_ptr<GameSession> session;
    std::shared_ptr<SocketLink> link;
  };
  std::map<const Player*, Game> players;
  std::thread thread;
};

LocalServer::LocalServer(ServerOptions options)
    : implementation(std::make_unique<Implementation>(options)) {}
LocalServer::~LocalServer() = default;

std::uint16_t LocalServer::GetPort() const { return implementation->port; }
std::string LocalServer::GetHttpUrl() const {
  return fmt::format("http://127.0.0.1:{}", GetPort());
}
std::string LocalServer::GetSocketUrl() const {
  return fmt::format("ws://127.0.0.1:{}", GetPort());
}

void LocalServer::Push(EventName event, const google::protobuf::Message* message) {
  const std::string data = message ? message->SerializeAsString() : "";
  implementation->ForAll([event, data](GameSession& session, SocketLink&) {
    session.GetPlayer().PushBytes(event, data);
  });
}

void LocalServer::PushNumbered(server_api_params::TopicType topic, EventName event,
                               const google::protobuf::Message* message) {
  const std::string data = message ? message->SerializeAsString() : "";
  implementation->ForAll([topic, event, data](GameSession& session, SocketLink&) {
    session.GetPlayer().PushNumberedBytes(topic, event, data);
  });
}

void LocalServer::Withhold(int count) {
  implementation->Do([this, count] { implementation->world.withheld = count; });
}
void LocalServer::SetIsRepeating(bool value) {
  implementation->Do([this, value] { implementation->world.isRepeating = value; });
}
void LocalServer::SetIsReordering(bool value) {
  implementation->Do([this, value] { implementation->world.isReordering = value; });
}
void LocalServer::SetRefusesAll(bool value) {
  implementation->Do([this, value] { implementation->world.refusesAll = value; });
}
void LocalServer::Interrupt(bool isDeaf) {
  implementation->ForAll(
      [isDeaf](GameSession& session, SocketLink&) { session.Interrupt(isDeaf); });
}
void LocalServer::HoldAnswers(bool value) {
  implementation->ForAll([value](GameSession& session, SocketLink&) { session.Hold(value); });
}
void LocalServer::SetAnswersTwice(bool value) {
  implementation->Do([this, value] { implementation->world.answersTwice = value; });
}
void LocalServer::Cut(int code) {
  implementation->ForAll([code](GameSession&, SocketLink& link) { link.Close(code); });
}
void LocalServer::Kick() {
  implementation->ForAll([](GameSession& session, SocketLink&) { session.KickOut(); });
}
void LocalServer::Refuse(int status) {
  implementation->Do([this, status] { implementation->world.refusalStatus = status; });
}
void LocalServer::RefuseDownloads(int count) {
  implementation->Do([this, count] { implementation->world.refusedDownloads = count; });
}

void LocalServer::SetRaceSpeed(int value) {
  implementation->Do([this, value] { implementation->raceSpeed = value; });
}
void LocalServer::StepRaces() {
  implementation->Do([this] {
    implementation->hasOwnClock = false;
    implementation->AdvanceRaces();
  });
}
void LocalServer::HoldFrames(bool value) {
  implementation->Do([this, value] { implementation->world.battles->isHolding = value; });
}
void LocalServer::CutRaces(int code) {
  implementation->Do([this, code] {
    for (const auto& [player, link] : std::map(implementation->racers)) link->Close(code);
  });
}

void LocalServer::AnnounceTable(std::string name, std::string content) {
  implementation->Do([this, name, content] {
    Table& table = implementation->world.tables[name];
    table.content = std::make_shared<std::string>(content);
    table.version = net::GetContentVersion(content);
  });
  implementation->ForAll([](GameSession& session, SocketLink&) { session.Announce(); });
}

void LocalServer::OfferAsset(std::string name, std::string content, bool isRequired) {
  implementation->Do([this, name, content, isRequired] {
    World& world = implementation->world;
    const std::int64_t version = world.assets.timestamp() + 1;
    const std::string file = fmt::format("asset.{}", version),
                      manifest = fmt::format("manifest.{}", version);
    implementation->offers[name] = {{"name", name},
                                    {"file", file},
                                    {"size", content.size()},
                                    {"hash", engine::GetMd5(content)}};
    boost::json::array all;
    for (const auto& [offered, asset] : implementation->offers) all.push_back(asset);
    const std::string list = boost::json::serialize(all);
    world.assetFiles[file] = std::make_shared<std::string>(content);
    world.assetFiles[manifest] = std::make_shared<std::string>(list);
    world.assets.set_timestamp(version);
    world.assets.set_assetversion(static_cast<std::int32_t>(version));
    world.assets.set_downloadurl(world.baseUrl + "/assets");
    world.assets.clear_data();
    server_api_params::AssetMeta& meta = *world.assets.add_data();
    meta.set_name("offer");
    meta.set_file(manifest);
    meta.set_size(static_cast<std::int32_t>(list.size()));
    meta.set_hash(engine::GetMd5(list));
    meta.set_updatetype(isRequired ? 0 : 1);
  });
  implementation->ForAll([](GameSession& session, SocketLink&) { session.AnnounceAssets(); });
}

std::vector<std::string> LocalServer::TakeJournal() { return implementation->world.TakeJournal(); }

}  // namespace racer::server
