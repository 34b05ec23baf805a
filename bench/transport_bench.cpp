// Compares the transport with plain code that does only the unavoidable work: for a push from its
// bytes to its handler, for an event on the bus, and for rows in the encrypted database. "ratio" is
// the time of the transport divided by that of the plain code. It must not exceed "limit".
#define SQLITE_HAS_CODEC
#include <benchmark/benchmark.h>
#include <sqlcipher/sqlite3.h>

#include <chrono>

#include "core/events/event_bus.h"
#include "engine/host/device.h"
#include "net/db/db.h"
#include "net/db/local_user.h"
#include "net/push/push_msg_controller.h"
#include "net/ws/reliable_msg.h"
#include "net/ws/ws_client.h"
#include "net/ws/ws_request_helper.h"

namespace racer::net {
namespace {

// Runs both actions in turn, so that a busy machine affects both times.
template <class Transport, class Plain>
void Compare(benchmark::State& state, double limit, Transport transport, Plain plain) {
  using Clock = std::chrono::steady_clock;
  // The braces matter: a duration without an initial value would hold garbage, and both sums grow
  // over all iterations.
  std::chrono::duration<double> transportTime{}, plainTime{};
  for (auto _ : state) {
    const auto start = Clock::now();
    transport();
    const auto middle = Clock::now();
    plain();
    transportTime += middle - start;
    plainTime += Clock::now() - middle;
    // Only the transport's time counts as the time of the iteration. Benchmarks that call Compare
    // must therefore be registered with UseManualTime.
    state.SetIterationTime(std::chrono::duration<double>(middle - start).count());
  }
  // Divides sums rather than averaging the ratios of single iterations: 30 ms against 20 ms in
  // total gives 1.5.
  state.counters["ratio"] = transportTime / plainTime;
  state.counters["limit"] = limit;
}

// Counts the balance entries that arrive, not the pushes, so that ReceivePush can tell whether
// each push reached the handler exactly once.
struct Wallet : engine::Tracked {
  void OnBalance(const pb::ItemBalanceResp& resp) { changes += resp.currencybalance_size(); }
  int changes = 0;
};

constexpr int Batch = 1000;

// Returns serialized responses that differ only in their sequence number. The balance is nested as
// bytes in the push data, so a receiver has to parse twice.
std::vector<std::string> MakeFrames(int count) {
  pb::ItemBalanceResp balance;
  for (const int item : {101, 201, 901}) {
    pb::Int64Entry& entry = *balance.add_currencybalance();
    entry.set_key(item);
    entry.set_value(item * 100);
  }
  pb::Resp resp;
  resp.set_identifier(IdentifierConst::PushMsg);
  resp.mutable_pushdata()->set_event("bench.balance");
  resp.mutable_pushdata()->set_topic(pb::Topic_User);
  // The payload is serialized once and stays in the response while the loop below changes the
  // number.
  balance.SerializeToString(resp.mutable_pushdata()->mutable_data());
  std::vector<std::string> frames;
  // The numbers start at 1 and have no gaps or duplicates.
  for (int seq = 1; seq <= count; ++seq) {
    resp.mutable_pushdata()->set_seqid(static_cast<std::uint32_t>(seq));
    frames.push_back(resp.SerializeAsString());
  }
  return frames;
}

// Passes on the pushes that ReliableMsg releases. It takes the place of the client's connection,
// so the measured path ends in the registered handler.
void Release(const pb::GeneralMsgData& push) {
  WsClient::Instance().EventReceiveBytesMsg.Raise(push);
}
// Gives callbackTopicFinish something to call; the benchmark has no use for the end of a topic.
void Finish(pb::TopicType) {}

// Each frame contains the next push of the same topic.
void ReceivePush(benchmark::State& state) {
  PushMsgController::Instance().OnInit();
  Wallet wallet;
  PushMsgController::Instance().AddHandler("bench.balance",
                                           engine::Bind<&Wallet::OnBalance>(&wallet));
  // Built before the timing starts, so that serializing is not measured.
  const std::vector<std::string> frames = MakeFrames(Batch);
  const auto transport = [&] {
    // Each iteration needs a new object, because the same frames come again with numbers from 1.
    // Its creation is part of the measured time.
    ReliableMsg reliable(10);
    reliable.callbackMsg = engine::Bind<&Release>();
    reliable.callbackTopicFinish = engine::Bind<&Finish>();
    for (const std::string& frame : frames) reliable.OnReceivedData(frame);
  };
  // Parses the response and the balance inside it, but checks no order and looks up no handler.
  const auto plain = [&] {
    for (const std::string& frame : frames) {
      pb::Resp resp;
      resp.ParseFromString(frame);
      pb::ItemBalanceResp balance;
      balance.ParseFromString(resp.pushdata().data());
      benchmark::DoNotOptimize(balance);
    }
  };
  Compare(state, 2, transport, plain);
  // Each push has three entries, so 20 iterations must give 3 * 1000 * 20 = 60,000 changes. A push
  // that is delivered twice fails this check too.
  if (wallet.changes != 3 * Batch * static_cast<int>(state.iterations())) {
    state.SkipWithError("some pushes were lost");
  }
  // The rate is based on the manual time, that is, the transport's: 1000 pushes in 5 ms are
  // 200,000 per second.
  state.counters["pushes/s"] =
      benchmark::Counter(Batch, benchmark::Counter::kIsIterationInvariantRate);
  state.counters["at_least"] = 100'000;
  // The handler points to the local wallet, and the library may call this function again with more
  // iterations. The handler must be gone before the wallet is.
  PushMsgController::Instance().RemoveHandle("bench.balance");
}
BENCHMARK(ReceivePush)->UseManualTime()->Unit(benchmark::kMicrosecond);

struct EventScore {
  int score;
};
struct View : engine::Tracked {
  void OnScore(const EventScore& event) { shown += event.score; }
  int shown = 0;
};

// Must not be inlined, because the compiler cannot inline the call of an event handler either.
[[gnu::noinline]] void CallDirectly(View& view, const EventScore& event) { view.OnScore(event); }

// Both sides make 10,000 handler calls per iteration: 1000 events for ten views.
void PublishEvent(benchmark::State& state) {
  // The vector gets its full size here and must not grow later, because the handlers keep pointers
  // to its elements.
  std::vector<View> views(10);
  core::EventBus bus;
  for (View& view : views) bus.Subscribe<EventScore>(engine::Bind<&View::OnScore>(&view));
  const auto transport = [&] {
    for (int i = 0; i < Batch; ++i) bus.Publish(EventScore{i});
  };
  const auto plain = [&] {
    for (int i = 0; i < Batch; ++i) {
      for (View& view : views) CallDirectly(view, EventScore{i});
    }
  };
  Compare(state, 1.5, transport, plain);
}
BENCHMARK(PublishEvent)->UseManualTime()->Unit(benchmark::kMicrosecond);

// The table of LocalUser in an encrypted database, accessed with plain SQLite calls.
class PlainDatabase {
 public:
  // The key has to be set directly after opening, before any statement touches the file. The table
  // must exist before the statements are prepared, since SQLite checks them against the schema.
  explicit PlainDatabase(const std::filesystem::path& file) {
    sqlite3_open(file.c_str(), &database);
    sqlite3_key(database, "secret", 6);
    Run("pragma journal_mode = wal");
    Run("pragma synchronous = normal");
    Run("create table LocalUser (UserID text primary key not null, Nickname text, FaceURL text, "
        "Avf text, UpdateTime integer, LastLogin integer)");
    insert = Prepare("insert into LocalUser values (?, ?, ?, ?, ?, ?)");
    remove = Prepare("delete from LocalUser where UserID = ?");
    select = Prepare("select * from LocalUser where UserID = ?");
  }
  PlainDatabase(const PlainDatabase&) = delete;
  ~PlainDatabase() {
    // SQLite refuses to close a connection that still has unfinalized statements.
    for (sqlite3_stmt* statement : {insert, remove, select}) sqlite3_finalize(statement);
    sqlite3_close(database);
  }

  void Run(const char* sql) { sqlite3_exec(database, sql, nullptr, nullptr, nullptr); }
  // Replaces each user by deleting and inserting, since a second insert of the same UserID would
  // violate the primary key. One transaction for all users avoids a commit per row.
  void Write(const std::vector<LocalUser>& users) {
    Run("begin");
    for (const LocalUser& user : users) {
      Bind(remove, 1, user.UserID);
      Step(remove);
      // SQLite numbers parameters from 1, hence the increment before use: the texts take 1 to 4,
      // the times 5 and 6.
      int place = 0;
      for (const std::string* text : {&user.UserID, &user.Nickname, &user.FaceURL, &user.Avf}) {
        Bind(insert, ++place, *text);
      }
      sqlite3_bind_int64(insert, ++place, user.UpdateTime);
      sqlite3_bind_int64(insert, ++place, user.LastLogin);
      Step(insert);
    }
    Run("commit");
  }
  // The user must be in the table: without a row, the text columns are null, and no string can be
  // made from them.
  LocalUser Read(const std::string& userId) {
    Bind(select, 1, userId);
    sqlite3_step(select);
    // Copies the text, because SQLite's pointer is valid only until the statement is stepped or
    // reset.
    const auto text = [&](int column) {
      return std::string(reinterpret_cast<const char*>(sqlite3_column_text(select, column)));
    };
    LocalUser user{text(0),
                   text(1),
                   text(2),
                   text(3),
                   sqlite3_column_int64(select, 4),
                   sqlite3_column_int64(select, 5)};
    // Without the reset, the next call could not bind another user to this statement.
    sqlite3_reset(select);
    return user;
  }

 private:
  sqlite3_stmt* Prepare(const char* sql) {
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(database, sql, -1, &statement, nullptr);
    return statement;
  }
  // SQLite keeps the pointer instead of copying the text, so the string must stay unchanged until
  // the statement has been stepped and reset.
  static void Bind(sqlite3_stmt* statement, int place, const std::string& text) {
    sqlite3_bind_text(statement, place, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
  }
  static void Step(sqlite3_stmt* statement) {
    sqlite3_step(statement);
    sqlite3_reset(statement);
  }

  sqlite3* database = nullptr;
  sqlite3_stmt *insert, *remove, *select;
};

// The game's database and the plain one, with the same players.
struct Databases {
  Databases() {
    engine::Device::SetDataFolder(folder);
    for (int i = 0; i < Batch; ++i) {
      // The IDs run from 1000000 to 1000999, so all have the same length and none occurs twice.
      users.push_back(
          {std::to_string(1'000'000 + i), "Player", "https://example.org/face.png", "12"});
    }
    DB::New("1");
    DB::ReplaceAll(users);
    plain.emplace(folder / "plain");
    plain->Write(users);
  }
  ~Databases() {
    // Closes the plain database before its folder is deleted. This is why it is optional.
    plain.reset();
    DB::New("");
    std::filesystem::remove_all(folder);
  }

  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / fmt::format("racer_{}", getpid());
  std::vector<LocalUser> users;
  std::optional<PlainDatabase> plain;
};

// Replaces all rows, as a push does.
void WriteRows(benchmark::State& state) {
  Databases both;
  // All rows exist since the constructor, so both sides replace rows from the first iteration on.
  Compare(
      state, 1.5, [&] { DB::InsertOrReplaceAll(both.users); },
      [&] { both.plain->Write(both.users); });
}
BENCHMARK(WriteRows)->UseManualTime()->Unit(benchmark::kMillisecond);

void ReadRow(benchmark::State& state) {
  Databases both;
  // Reads every user once by ID, so the reported time is that of 1000 reads, not of one.
  const auto readAll = [&](auto read) {
    for (const LocalUser& user : both.users) benchmark::DoNotOptimize(read(user.UserID));
  };
  Compare(
      state, 1.2, [&] { readAll([](const std::string& id) { return DB::Get<LocalUser>(id); }); },
      [&] { readAll([&](const std::string& id) { return both.plain->Read(id); }); });
}
BENCHMARK(ReadRow)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace racer::net

BENCHMARK_MAIN();
