// Checks whether races stay smooth with a thousand players on a server that may use only one core.
// A hundred of the players race.
#include <sched.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/json.hpp>
#include <csignal>
#include <filesystem>

#include "bench/measure.h"
#include "engine/net/url.h"
#include "net/http/http_encoder.h"
#include "proto/config.pb.h"
#include "proto/launch.pb.h"
#include "proto/match.pb.h"
#include "proto/message.pb.h"
#include "server/local_server.h"
#include "server/progression/guides.h"

namespace racer::bench {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using namespace server_api_params;
using asio::use_awaitable;
using Clock = std::chrono::steady_clock;
using Socket = beast::websocket::stream<beast::tcp_stream>;

// The longest time between two frames, in seconds, that the 99th percentile may reach, in both the
// small and the large test.
constexpr double MaxInterval = 0.12;
// Timeout applies to each wait separately and must outlast the staggered sign-in: with 1000
// players started 45 ms apart, the last one begins only after 999 * 45 ms, about 45 s.
constexpr auto WatchTime = std::chrono::seconds(20), Timeout = std::chrono::seconds(120);

// Runs a server in a child process, on the last core that this process may use.
class ServerProcess {
 public:
  // Returns only when the child has sent its port, so a finished object means that the server can
  // be reached. The child never leaves Serve, so only the parent runs the lines after it.
  ServerProcess() {
    std::filesystem::remove_all(folder);
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no pipe");
    process = fork();
    if (process == 0) Serve(ends[1]);
    // The parent must give up its copy of the writing end. Otherwise, if the child ended before it
    // wrote a port, the read below would wait forever instead of returning 0.
    close(ends[1]);
    if (read(ends[0], &port, sizeof port) != sizeof port) throw std::runtime_error("no server");
    close(ends[0]);
  }
  ~ServerProcess() {
    // Waiting after the kill reaps the child and makes sure that it no longer writes to the folder
    // when the folder is removed.
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
    std::filesystem::remove_all(folder);
  }

  // Reads the child's processor clock from the parent. It counts the time of all the child's
  // threads since it began, start-up included, so callers must subtract two readings.
  double GetProcessorTime() const {
    clockid_t clock;
    timespec time;
    clock_getcpuclockid(process, &clock);
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
  }

  std::uint16_t port = 0;

 private:
  [[noreturn]] void Serve(int answer) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // the server ends with the benchmark
    cpu_set_t allowed, one;
    sched_getaffinity(0, sizeof allowed, &allowed);
    CPU_ZERO(&one);
    // Each allowed core replaces the one before, so the last remains: if cores 0 to 3 are allowed,
    // the server gets core 3.
    for (int core = 0; core < CPU_SETSIZE; ++core) {
      if (!CPU_ISSET(core, &allowed)) continue;
      CPU_ZERO(&one);
      CPU_SET(core, &one);
    }
    // This must precede the creation of the server, because new threads inherit the affinity of
    // the thread that starts them.
    sched_setaffinity(0, sizeof one, &one);
    const server::LocalServer server({.dataFolder = folder, .welcome = &server::FinishGuides});
    const std::uint16_t opened = server.GetPort();
    // The port goes out only after the server is constructed. The loop then keeps the server, a
    // local variable, alive, and repeats because pause returns after a handled signal.
    if (write(answer, &opened, sizeof opened) == sizeof opened) {
      while (true) pause();
    }
    // Reached only if the port could not be sent. Unlike exit, this does not flush output buffers
    // that the child inherited, so the parent's text cannot appear twice.
    _exit(1);
  }

  // Initialised before the constructor's body forks, so getpid gives the parent's number and both
  // processes use the same path.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("racer-bench-" + std::to_string(getpid()));
  pid_t process = 0;
};

// Simulated clients. All of them send the requests that the game sends automatically, and some of
// them race.
class SimulatedPlayers {
 public:
  // Spawning only queues the coroutines; they advance while RunUntil or MeasureIntervals runs the
  // context. All of this happens on one thread, so the counters and flags need no locks. The
  // players with the lowest numbers race.
  SimulatedPlayers(std::uint16_t port, int count, int racers)
      : address(asio::ip::make_address("127.0.0.1"), port) {
    for (int i = 0; i < count; ++i) {
      asio::co_spawn(context, Play(i, i < racers), [](const std::exception_ptr& error) {
        // Play has no normal end, so it finishes only by an exception. Rethrowing carries that out
        // of run_for and stops the benchmark.
        if (error) std::rethrow_exception(error);
      });
    }
    RunUntil([&] { return playersAtHome == count; }, "reach their homes");
    // Racers wait for this flag, so no race begins before every player is at home and the sign-in
    // load is over.
    mayRace = true;
    RunUntil([&] { return racing == racers; }, "race");
  }

  // Returns the seconds between successive frames of each race, in ascending order.
  std::vector<double> MeasureIntervals() {
    // Drops the intervals recorded while other races were still starting, so that the result
    // covers only the time when all of them run.
    intervals.clear();
    context.run_for(WatchTime);
    std::ranges::sort(intervals);
    return intervals;
  }

 private:
  template <class Condition>
  void RunUntil(Condition condition, const char* what) {
    // Tests the condition between slices of 20 ms, so the coroutines progress while this waits. A
    // condition that already holds returns at once.
    for (const auto end = Clock::now() + Timeout; !condition();) {
      if (Clock::now() > end)
        throw std::runtime_error(fmt::format("the players did not {} in time", what));
      context.run_for(std::chrono::milliseconds(20));
    }
  }

  // Registers a guest whose device name contains the number, so each player gets a separate
  // request body. Both the body and the reply pass through the encoder, and the token is at
  // data.token in the decoded JSON.
  asio::awaitable<std::string> SignIn(int number) {
    beast::tcp_stream stream(context);
    co_await stream.async_connect(address, use_awaitable);
    const net::HttpEncoder encoder;
    http::request<http::string_body> request(http::verb::post, "/passport/guest/register", 11,
                                             *encoder.Encode(fmt::format("device {}", number)));
    request.prepare_payload();
    co_await http::async_write(stream, request, use_awaitable);
    beast::flat_buffer buffer;
    http::response<http::string_body> response;
    co_await http::async_read(stream, buffer, response, use_awaitable);
    const boost::json::value account = boost::json::parse(*encoder.Decode(response.body()));
    co_return std::string(account.at("data").at("token").as_string());
  }

  // The caller must keep the socket alive, as it is taken by reference. The target is taken by
  // value, so the coroutine owns it across its suspensions.
  asio::awaitable<void> Connect(Socket& socket, std::string target) {
    co_await socket.next_layer().async_connect(address, use_awaitable);
    socket.next_layer().expires_never();
    // The messages are serialised protobufs, which need not be valid UTF-8 as WebSocket text
    // messages must be.
    socket.binary(true);
    co_await socket.async_handshake("127.0.0.1", target, use_awaitable);
  }

  // The serialised bytes stay in the coroutine's frame until the write completes, as the buffer
  // only points to them.
  static asio::awaitable<void> Send(Socket& socket, const Req& request) {
    const std::string frame = request.SerializeAsString();
    co_await socket.async_write(asio::buffer(frame), use_awaitable);
  }
  // Packs a message twice: its bytes become the data field of an envelope whose event says how to
  // read them.
  static Req Ask(const std::string& event, const google::protobuf::Message& message) {
    Req request;
    request.mutable_sendmsgreq()->set_event(event);
    request.mutable_sendmsgreq()->set_data(message.SerializeAsString());
    return request;
  }

  // Lives as long as its connection and answers pushes: it confirms the configuration tables by
  // name, starts the polling once the launch is done, and opens a race when a match is found.
  asio::awaitable<void> Play(int number, bool isRacer) {
    // The server accepts a new player every 50 ms on average, but more in a burst.
    asio::steady_timer clock(context, std::chrono::milliseconds(45) * number);
    co_await clock.async_wait(use_awaitable);
    const std::string token = co_await SignIn(number);
    Socket socket(context);
    co_await Connect(socket, "/?token=" + token);
    while (true) {
      beast::flat_buffer buffer;
      co_await socket.async_read(buffer, use_awaitable);
      Resp response;
      response.ParseFromArray(buffer.data().data(), static_cast<int>(buffer.size()));
      const std::string& event = response.pushdata().event();
      if (event == "game.config.controller") {
        ConfigControllerPush tables;
        tables.ParseFromString(response.pushdata().data());
        LaunchConfigConfirmReq confirm;
        for (const auto& table : tables.configmetas()) confirm.add_modelname(table.key());
        co_await Send(socket, Ask("launch.config.confirm", confirm));
      } else if (event == "launch.done") {
        ++playersAtHome;
        // Polling runs beside this loop and borrows its socket, so Play must not leave the loop
        // while the polling goes on.
        asio::co_spawn(context, PollTopics(socket, isRacer), asio::detached);
      } else if (event == "game.pvp.match.result") {
        MatchResultResp room;
        room.ParseFromString(response.pushdata().data());
        // The race gets its own connection and its own copy of the token, while this loop
        // continues to read the main one.
        asio::co_spawn(context, Race(token, room.roomid()), asio::detached);
      }
    }
  }

  // Requests a topic's state every ten seconds, as the game does. Racers start matchmaking first.
  asio::awaitable<void> PollTopics(Socket& socket, bool isRacer) {
    asio::steady_timer clock(context);
    if (isRacer) {
      while (!mayRace) {
        clock.expires_after(std::chrono::milliseconds(100));
        co_await clock.async_wait(use_awaitable);
      }
      co_await Send(socket, Ask("pvp.match", PvpSingleMatchReq()));
    }
    while (true) {
      clock.expires_after(std::chrono::seconds(10));
      co_await clock.async_wait(use_awaitable);
      Req request;
      request.mutable_maxandminseqreq()->add_topiclist(Topic_User);
      co_await Send(socket, request);
    }
  }

  asio::awaitable<void> Race(std::string token, std::string roomId) {
    Socket socket(context);
    co_await Connect(socket, fmt::format("/battle?token={}&roomId={}", token, roomId));
    // Counts the race as soon as its handshake is complete, before the first frame arrives.
    ++racing;
    Clock::time_point last;
    while (true) {
      beast::flat_buffer buffer;
      co_await socket.async_read(buffer, use_awaitable);
      proto::Msg frame;
      frame.ParseFromArray(buffer.data().data(), static_cast<int>(buffer.size()));
      if (frame.event() != "frame.state") continue;
      const Clock::time_point now = Clock::now();
      // The default time point means that no frame has arrived yet, so the first one only starts
      // the clock. Frames at 0, 100 and 205 ms add 0.100 and 0.105.
      if (last != Clock::time_point())
        intervals.push_back(std::chrono::duration<double>(now - last).count());
      last = now;
    }
  }

  const asio::ip::tcp::endpoint address;
  asio::io_context context;
  bool mayRace = false;
  int playersAtHome = 0, racing = 0;
  std::vector<double> intervals;
};

// Returns the 99th percentile of the time between two frames, in seconds.
double MeasureFrames(int players, int racers) {
  // Declared before the crowd, so it is destroyed after it: the clients disconnect before the
  // server is killed.
  const ServerProcess world;
  SimulatedPlayers crowd(world.port, players, racers);
  // Read when all races are running, so the load leaves out start-up and sign-in. Using 5 s of
  // processor time in the 20 s watched gives 0.25, printed as 250 ms per second.
  const double before = world.GetProcessorTime();
  const std::vector<double> intervals = crowd.MeasureIntervals();
  const double load =
      (world.GetProcessorTime() - before) / std::chrono::duration<double>(WatchTime).count();
  // Works because the intervals are sorted: of 1000 values it takes index 990. If no interval was
  // recorded, at() throws.
  const double percentile = intervals.at(intervals.size() * 99 / 100);
  fmt::print(
      "{:5} players, {:3} racing: {} frames, 99% within {:.0f} ms, all within {:.0f} ms, "
      "{:.0f} ms of processor time per second\n",
      players, racers, intervals.size(), percentile * 1000, intervals.back() * 1000, load * 1000);
  return percentile;
}

}  // namespace
}  // namespace racer::bench

int main() {
  using namespace racer::bench;
  // Each player needs a file descriptor.
  rlimit files;
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  // Must come before the servers are forked, because they inherit the limit and hold the other end
  // of each connection. A racer needs two descriptors, one for each socket.
  setrlimit(RLIMIT_NOFILE, &files);
  Report("10 races: frame interval, 99th percentile, s", MeasureFrames(10, 10), MaxInterval);
  Report("100 races, 1000 players: frame interval, s", MeasureFrames(1000, 100), MaxInterval);
  return isWithinLimits ? 0 : 1;
}
