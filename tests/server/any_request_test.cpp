/*
 * Sends thousands of requests with random contents to a test server and expects that none makes a
 * feature fail or takes a quarter of a second. The test joins three players, collects the main
 * events that have a request, and lets Mischief fill a message for each through protobuf
 * reflection, so fields added to a message later are covered too. The random choices come from one
 * seeded generator, so the same seed and the same order of calls repeat them. While the fixture
 * lives, its failure handler turns what the engine reports into test failures, and the loop stops
 * at the first.
 */
#include <boost/json.hpp>

#include "engine/base/failure.h"
#include "engine/data/text_form.h"
#include "engine/math/random.h"
#include "proto/event_catalogue.h"
#include "proto/message_json.h"
#include "server/scripted_players.h"
#include "server/social/friends.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

namespace pb = google::protobuf;

// Fills a message with what might hurt: numbers at their ends, ids of others, long lists and texts.
class Mischief {
 public:
  Mischief(std::uint64_t seed, std::vector<std::string> texts)
      : random(seed), texts(std::move(texts)) {}

  // Set calls this again for a field that is itself a message, with a depth one higher.
  void Fill(pb::Message& message, int depth = 0) {
    const pb::Descriptor& type = *message.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) {
      const pb::FieldDescriptor& field = *type.field(i);
      // Leaves out one field in six, since Range excludes its upper end. From depth 5 on nothing
      // is filled, which ends message types that contain themselves.
      if (random.Range(0, 5) == 0 || depth > 4) continue;
      // One draw in twenty allows a long list, but less of it at each level: 500, 125, 31, 7 and 1
      // for depths 0 to 4. Without the shift, long lists within long lists would multiply.
      const int most = random.Range(0, 20) == 0 ? 500 >> (2 * depth) : 3;
      const int count = field.is_repeated() ? random.Range(0, most + 1) : 1;
      for (int n = 0; n < count; ++n) Set(message, field, depth);
    }
  }
  // The list must not be empty, and it must outlive the result, which refers to an element of it.
  template <class List>
  const auto& Choose(const List& list) {
    return list[random.Range(0, static_cast<int>(std::size(list)))];
  }

 private:
  std::int64_t GetNumber() {
    constexpr std::int64_t Numbers[] = {0,   1,   2,    3,    -1,    7,      100,
                                        101, 201, 901,  1301, 10122, 103,    202,
                                        334, 734, 1634, 3320, 1201,  200005, 1'000'000'000};
    constexpr std::int64_t Ends[] = {
        std::numeric_limits<std::int32_t>::max(), std::numeric_limits<std::int32_t>::min(),
        std::numeric_limits<std::int64_t>::max(), std::numeric_limits<std::int64_t>::min()};
    return random.Range(0, 6) == 0 ? Choose(Ends) : Choose(Numbers);
  }
  void Set(pb::Message& message, const pb::FieldDescriptor& field, int depth) {
    const pb::Reflection& access = *message.GetReflection();
    const bool isList = field.is_repeated();
    // Reflection has separate methods for single and repeated fields and stops the program when
    // the wrong one is called. Both have the same signature, so one condition can choose between
    // them.
    const auto put = [&](auto set, auto add, auto value) {
      (access.*(isList ? add : set))(&message, &field, value);
    };
    using Access = pb::Reflection;
    switch (field.cpp_type()) {
      case pb::FieldDescriptor::CPPTYPE_MESSAGE:
        return Fill(isList ? *access.AddMessage(&message, &field)
                           : *access.MutableMessage(&message, &field),
                    depth + 1);
      case pb::FieldDescriptor::CPPTYPE_STRING:
        return put(&Access::SetString, &Access::AddString, Choose(texts));
      case pb::FieldDescriptor::CPPTYPE_INT32:
        // Narrowing keeps the low 32 bits: the greatest 64-bit number becomes -1 here, and the
        // least becomes 0.
        return put(&Access::SetInt32, &Access::AddInt32, static_cast<std::int32_t>(GetNumber()));
      case pb::FieldDescriptor::CPPTYPE_UINT32:
        return put(&Access::SetUInt32, &Access::AddUInt32, static_cast<std::uint32_t>(GetNumber()));
      case pb::FieldDescriptor::CPPTYPE_INT64:
        return put(&Access::SetInt64, &Access::AddInt64, GetNumber());
      case pb::FieldDescriptor::CPPTYPE_UINT64:
        return put(&Access::SetUInt64, &Access::AddUInt64, static_cast<std::uint64_t>(GetNumber()));
      case pb::FieldDescriptor::CPPTYPE_BOOL:
        // In C++ -1 % 2 is -1, so the comparison is with 0 and not with 1.
        return put(&Access::SetBool, &Access::AddBool, GetNumber() % 2 != 0);
      case pb::FieldDescriptor::CPPTYPE_ENUM:
        // Takes a plain number, so values that the enum does not name are tried too.
        return put(&Access::SetEnumValue, &Access::AddEnumValue, static_cast<int>(GetNumber()));
      case pb::FieldDescriptor::CPPTYPE_FLOAT:
        return put(&Access::SetFloat, &Access::AddFloat, static_cast<float>(GetNumber()));
      case pb::FieldDescriptor::CPPTYPE_DOUBLE:
        return put(&Access::SetDouble, &Access::AddDouble, static_cast<double>(GetNumber()));
    }
  }

  engine::Random random;
  const std::vector<std::string> texts;
};

class AnyRequestTest : public test::ServerTest {
 protected:
  AnyRequestTest() {
    before = engine::SetFailureHandler([](std::string_view place, std::string_view what) {
      ADD_FAILURE() << place << ": " << what;
    });
  }
  ~AnyRequestTest() override { engine::SetFailureHandler(before); }

  // A text that is no number gives 0, not the other value.
  static int GetSetting(const char* name, int other) {
    const char* const text = std::getenv(name);
    return text ? std::atoi(text) : other;
  }

  engine::FailureHandler before;
};

// Players who ask for everything that there is, with anything in it, make no feature fail; nothing
// takes long, and a new start finds them all.
TEST_F(AnyRequestTest, IsBorne) {
  world->baseUrl = "http://127.0.0.1:1";
  std::vector<test::ServerClient*> players;
  std::vector<std::string> texts{"",
                                 "x",
                                 "1",
                                 "clan",
                                 "\U0001F98A",
                                 std::string(5000, 'x'),
                                 GetScriptedPlayers().front().userId,
                                 "local://avatar_animal_102"};
  for (const char* device : {"ann", "ben", "cem"}) {
    players.push_back(&Join(device));
    players.back()->session.Begin();
    // With the ids of the joined players among the texts, a text field can name a player who
    // exists.
    texts.push_back(players.back()->player.GetUserId());
  }
  AskToBeFriends(players[0]->player, players[1]->player);
  AskToBeFriends(players[1]->player, players[0]->player);
  for (const char* id : {"1", "2", "3", "800101"}) texts.push_back(id);

  std::vector<const EventInfo*> requests;
  for (const EventInfo& event : MainEvents()) {
    if (event.request) requests.push_back(&event);
  }
  // Mischief keeps its own copy of the texts, so the list must be complete here.
  Mischief mischief(GetSetting("RACER_SEED", 1), texts);
  std::map<std::string, double> longest;
  const int count = GetSetting("RACER_REQUESTS", 6000);
  for (int i = 0; i < count && !HasFailure(); ++i) {
    const EventInfo& event = *mischief.Choose(requests);
    test::ServerClient& client = *mischief.Choose(players);
    const auto start = std::chrono::steady_clock::now();
    // An event with an empty request name is sent without a message.
    if (event.request->empty()) {
      client.Send(std::string(event.name));
    } else {
      const auto message = NewMessage(std::string(*event.request));
      mischief.Fill(*message);
      client.Send(std::string(event.name), *message);
      // The loop runs only while there is no failure, so one seen here came with this message. The
      // cut keeps the output short, since one text alone can have 5000 characters.
      if (HasFailure()) ADD_FAILURE() << event.name << " " << ToJson(*message).substr(0, 2000);
    }
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    // A new entry starts at 0. The time includes building and filling the message.
    double& most = longest[std::string(event.name)];
    most = std::max(most, time.count());
    for (test::ServerClient* player : players) player->TakePushes();
    if (i % 50 == 0) Pass(1);
  }
  for (const auto& [event, time] : longest) {
    // Times are in seconds: requests above 2 ms are listed when the variable is set, while the
    // limit below holds in any run.
    if (std::getenv("RACER_REQUESTS") && time > 0.002)
      fmt::print("{:6.1f} ms {}\n", time * 1000, event);
    EXPECT_LT(time, 0.25) << event;
  }
  Restart();
  world->baseUrl = "http://127.0.0.1:1";
  for (const char* device : {"ann", "ben", "cem"}) Join(device).session.Begin();
}

}  // namespace
}  // namespace racer::server
