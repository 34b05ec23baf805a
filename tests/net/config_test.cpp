/*
 * Tests how the game's tables are read, checked, stored and replaced by downloads. ConfigTest
 * works directly on stored records and the tables that come with the game. ConfigPushTest runs a
 * local server: it announces tables, the manager downloads and stores them, and the resulting bus
 * events are collected in received. Stored records can outlast a test, so both fixtures hold a
 * TableKeeper that puts them back. Waiting in the push tests means running frames and socket
 * updates until a condition holds.
 */
#include <boost/asio.hpp>
#include <boost/json.hpp>
#include <thread>

#include "athletes/badges/badge_config.h"
#include "core/events/event_bus.h"
#include "engine/data/asset_files.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/data/zip.h"
#include "engine/host/device.h"
#include "net/config/boot_config_manager.h"
#include "net/config/config_manager.h"
#include "net/config/config_type.h"
#include "net/config/data_asset.h"
#include "net/config/language_helper.h"
#include "net/db/db.h"
#include "net/http/http_client.h"
#include "net/push/push_msg_controller.h"
#include "net/words/sensitive_words.h"
#include "net/ws/ws_client.h"
#include "support/engine_test.h"
#include "support/tested_server.h"

namespace racer::net {
namespace {

namespace json = boost::json;
using engine::Bind;
using Journal = std::vector<std::string>;

// Returns the path of the first difference between table and record; empty if there is none.
std::string FindDifference(const json::value& table, const json::value& record,
                           const std::string& place = {}) {
  // Objects are compared in both directions: first for members of the table that the record lost
  // or changed, then for members that the record added.
  if (table.is_object() && record.is_object()) {
    std::size_t index = 0;
    for (const auto& [name, value] : table.get_object()) {
      const json::object& members = record.get_object();
      // Enum keys are written as names, in the same order.
      const json::value* found = members.if_contains(name);
      // With equal sizes, a missing name is taken for a renamed key and matched by position. For
      // example, {"1": 5} and {"Fire": 5} count as equal, because both hold 5 at index 0.
      if (!found && members.size() == table.get_object().size()) {
        found = &(members.begin() + index)->value();
      }
      const std::string where = place + '.' + std::string(name);
      const std::string loss = found ? FindDifference(value, *found, where) : where;
      if (!loss.empty()) return loss;
      ++index;
    }
    for (const auto& [name, value] : record.get_object()) {
      // With equal sizes, the loop above has already matched each member by name or position, and
      // a renamed key would be reported here by mistake.
      if (record.get_object().size() == table.get_object().size()) break;
      if (!table.get_object().contains(name)) return place + '.' + std::string(name);
    }
    return {};
  }
  if (table.is_array() && record.is_array()) {
    if (table.get_array().size() != record.get_array().size()) return place;
    for (std::size_t i = 0; i < table.get_array().size(); ++i) {
      const std::string where = fmt::format("{}[{}]", place, i);
      const std::string loss = FindDifference(table.get_array()[i], record.get_array()[i], where);
      if (!loss.empty()) return loss;
    }
    return {};
  }
  // The JSON library keeps integers and floating-point numbers as different kinds, so 1 and 1.0
  // would differ without the conversion.
  const bool isSame = table.is_number() && record.is_number()
                          ? table.to_number<double>() == record.to_number<double>()
                          : table == record;
  return isSame ? std::string() : place;
}

// Compares the file that comes with the game with what is written back from the parsed object. A
// member that the C++ type lacks is therefore reported with its path, such as ".StageCfg[2].Name".
template <class T>
void ExpectLossless(const Deferred<T>& holder, std::string_view modelName) {
  const auto text = engine::ReadAssetFile(fmt::format("tables/{}.json", modelName));
  EXPECT_EQ(FindDifference(json::parse(*text), json::parse(engine::WriteJson(*holder))), "")
      << modelName;
}

// Restores the tables that come with the game, for later tests.
struct TableKeeper {
  // Replaces the stored social table by the local one before the download folder is removed. The
  // dereference requires that this table comes with the game.
  ~TableKeeper() {
    Configurator::WriteNewestConfig(*Configurator::LocalFileLoader(ConfigType::SocialCfg));
    std::filesystem::remove_all(Configurator::GetDownloadPath());
  }
};

class ConfigTest : public test::EngineTest {
  // Members are destroyed before the base class, so the tables are restored while the engine
  // fixture still exists.
  TableKeeper keeper;
};

TEST_F(ConfigTest, TablesRoundTripWithoutLoss) {
  using Boot = BootConfigManager;
  ExpectLossless(Boot::Animal, ConfigType::AnimalCfg);
  ExpectLossless(Boot::AnimalTrait, ConfigType::AnimalTraitCfg);
  ExpectLossless(Boot::Cosmetics, ConfigType::CosmeticsCfg);
  ExpectLossless(Boot::Map, ConfigType::MapCfg);
  ExpectLossless(Boot::Battle, ConfigType::BattleCfg);
  ExpectLossless(Boot::Pvp, ConfigType::PvpCfg);
  ExpectLossless(Boot::Arena, ConfigType::ArenaCfg);
  ExpectLossless(Boot::DrawCard, ConfigType::DrawCardCfg);
  ExpectLossless(Boot::Social, ConfigType::SocialCfg);
  ExpectLossless(Boot::PlayerLevel, ConfigType::PlayerLevelCfg);
  ExpectLossless(Boot::Module, ConfigType::ModuleCfg);
  ExpectLossless(Boot::Resource, ConfigType::ResourceCfg);
  ExpectLossless(Boot::BasicResource, ConfigType::GameCsvCfg);
  ExpectLossless(Boot::BeatRun, ConfigType::BeatRunCfg);
  ExpectLossless(ConfigDeferred<athletes::BadgeCfgBundle>(ConfigType::BadgeCfg),
                 ConfigType::BadgeCfg);
  // The lookup by stage is derived from the list: stage 3 must be its third entry, at index 2.
  EXPECT_EQ(Boot::StageCfg->at(3).NameAsset, Boot::Pvp->StageCfg[2].NameAsset);
  // These tables have no typed round trip here; it is only checked that a record can be loaded for
  // each.
  for (const std::string_view name : {ConfigType::BattlePassCfg, ConfigType::CareerRoadCfg,
                                      ConfigType::HomeHubCfg, ConfigType::LanguageCfg}) {
    EXPECT_TRUE(Configurator::LoadConfigMeta(name)) << name;
  }
}

// Version 2 lets the tests tell this record from the social table that comes with the game, which
// has version 1. The content is stored as Base64.
LocalConfigMeta MakeRecord(std::string name, std::string_view content) {
  return {std::move(name), 2, 1, "https://example.com/t", 0, engine::EncodeBase64(content)};
}

using Numbers = std::map<int, int>;

TEST_F(ConfigTest, ReadsNewestValidCopy) {
  const auto path = engine::Device::GetDataFolder() / "Configs" / "numbers";
  EXPECT_EQ(Configurator::LoadConfig<Numbers>("numbers"), nullptr);
  Configurator::WriteNewestConfig(MakeRecord("numbers", R"({"1": 10})"));
  // Pins the exact text of the stored file, including the order of its members, so that records
  // saved earlier remain readable.
  EXPECT_EQ(engine::ReadFile(path),
            R"({"ModelName":"numbers","LatestVersion":2,"MinVersion":1,)"
            R"("DownloadUrl":"https://example.com/t","UrlType":0,"Content":"eyIxIjogMTB9"})");
  ConfigDeferred<Numbers> holder("numbers");
  EXPECT_EQ(holder->at(1), 10);
  // Compares the pointers: a holder and a direct load must share one parsed object.
  EXPECT_EQ(holder.GetValue(), Configurator::LoadConfig<Numbers>("numbers"));
  // The same name with another type must give null, not the object already parsed as Numbers.
  EXPECT_EQ(Configurator::LoadConfig<std::vector<int>>("numbers"), nullptr);

  Configurator::WriteNewestConfig(MakeRecord("numbers", R"({"1": 11})"));
  // A holder keeps the value it has once read, so a table does not change under code that is using
  // it. A new holder reads the new record.
  EXPECT_EQ(holder->at(1), 10);
  ConfigDeferred<Numbers> later("numbers");
  engine::StartTask(later.Preload());
  while (!later.GetValue()) RunFrames(1);
  EXPECT_EQ(later->at(1), 11);

  // The function captures later by reference, so later must outlive this holder. Its value is
  // built from the other table rather than from a record of its own.
  ConfigDeferred<std::string> derived(later, [&later] {
    return std::make_shared<const std::string>(fmt::format("{} laps", later->at(1)));
  });
  const auto ready = engine::RunConcurrently(derived.Preload());
  while (!ready.IsDone()) RunFrames(1);
  EXPECT_EQ(*derived, "11 laps");
  EXPECT_EQ(Configurator::Deserialize<Numbers>(engine::EncodeBase64(R"({"2": 3})"))->at(2), 3);
  EXPECT_THROW(Configurator::Deserialize<Numbers>("?"), std::runtime_error);
  const auto content = engine::RunConcurrently(Configurator::LoadConfigContentAsync("numbers"));
  while (!content.IsDone()) RunFrames(1);
  EXPECT_EQ(content.Get(), R"({"1": 11})");

  // If a copy is invalid, the one that comes with the game is used until the next download.
  const std::string_view social = ConfigType::SocialCfg;
  // Three ways to be invalid: an object without a known member, an array instead of an object, and
  // a member of the wrong type. Version 1 below shows that the game's own copy is in use.
  for (const char* content : {R"({"code":500})", "[1]", R"({"FriendCfg": {"FriendLimit": "x"}})"}) {
    Configurator::WriteNewestConfig(MakeRecord(std::string(social), content));
    EXPECT_GT(Configurator::LoadConfig<SocialCfgBundle>(social)->FriendCfg.FriendLimit, 0);
    EXPECT_EQ(Configurator::LoadConfigMeta(social)->LatestVersion, 1) << content;
  }

  // The key differs from FriendCfg in case, but it still counts as a known member, unlike "code"
  // above. The missing limit is then read as 0.
  Configurator::WriteNewestConfig(MakeRecord(std::string(social), R"({"friendCfg": {}})"));
  EXPECT_EQ(Configurator::LoadConfigMeta(social)->LatestVersion, 2)
      << "must accept an emptied table";
  EXPECT_EQ(Configurator::LoadConfig<SocialCfgBundle>(social)->FriendCfg.FriendLimit, 0);

  // No copy of "numbers" comes with the game, so there is nothing to fall back to and the holder
  // must throw.
  Configurator::WriteNewestConfig(MakeRecord("numbers", R"({"1": "x"})"));
  ConfigDeferred<Numbers> damaged("numbers");
  EXPECT_THROW(damaged.GetValue(), std::runtime_error);
  // The first text is a record cut off in the middle; the second is a whole record whose content
  // is not JSON.
  for (const std::string& text :
       {std::string(R"({"ModelName":"numb)"), engine::WriteJson(MakeRecord("numbers", "<html>"))}) {
    engine::WriteFile(path, text);
    EXPECT_FALSE(Configurator::LoadConfigMeta("numbers"));
  }
  EXPECT_THROW(*ConfigDeferred<Numbers>("numbers"), std::runtime_error);
  // The name becomes part of a file path, so a name that contains a path is refused: writing
  // throws and reading finds nothing.
  EXPECT_THROW(Configurator::WriteNewestConfig(MakeRecord("../numbers", "{}")),
               std::invalid_argument);
  EXPECT_FALSE(Configurator::LoadConfigMeta("../Configs/numbers"));
}

// The description below lists names alone, so count is not read from the file; Init derives it
// after names has been filled.
struct PictureList : ScripTableSingleton<PictureList> {
  std::vector<std::string> names;
  std::size_t count = 0;
  void Init() override { count = names.size(); }
};
BOOST_DESCRIBE_STRUCT(PictureList, (), (names))

TEST_F(ConfigTest, RejectsUnplayableTables) {
  struct Case {
    std::string_view table;
    const char* member;
    std::string content;
  };
  // An array of 1001 empty rows, to exceed what a table may hold.
  const std::string endless = json::serialize(json::array(1001, json::object()));
  // Each case replaces one member of a table that comes with the game. Besides empty lists, they
  // cover a repeated stage, a negative limit, a track without width, and an animal whose key 102
  // contradicts its ModelId 7.
  for (const Case& c : {Case{ConfigType::PvpCfg, "StageCfg", "[]"},
                        Case{ConfigType::PvpCfg, "StageCfg", R"([{"Stage": 1}, {"Stage": 1}])"},
                        Case{ConfigType::PvpCfg, "IdleRewardCfg", R"([{"BoxLimit": -1}])"},
                        Case{ConfigType::ArenaCfg, "Stage", "[]"},
                        Case{ConfigType::ArenaCfg, "BattleCost", endless},
                        Case{ConfigType::BattleCfg, "MapCameraCfg", "{}"},
                        Case{ConfigType::MapCfg, "TrackWidth", "0"},
                        Case{ConfigType::AnimalCfg, "AnimalBasic", R"({"102": {"ModelId": 7}})"}}) {
    const std::string own = *engine::ReadAssetFile(fmt::format("tables/{}.json", c.table));
    // The unchanged table must pass first, so that the refusal below can only come from the
    // replaced member.
    EXPECT_TRUE(Configurator::IsTable(c.table, own)) << c.table;
    json::value table = json::parse(own);
    table.as_object()[c.member] = json::parse(c.content);
    EXPECT_FALSE(Configurator::IsTable(c.table, json::serialize(table))) << c.member;
  }
}

TEST_F(ConfigTest, DataAssetsLoadOnceTheirFileExists) {
  // A missing file must not be remembered as a failure: the same type loads below once the file
  // exists.
  EXPECT_EQ(PictureList::Instance(), nullptr);
  EXPECT_THROW(core::Service<PictureList>::Get(), std::logic_error);
  const auto path = engine::Device::GetDataFolder() / "list.json";
  engine::WriteFile(path, R"({"names": ["a", "b"]})");
  engine::SetAssetFile("data/PictureList.json", path);
  // A count of 2 also shows that Init ran after the names were read.
  EXPECT_EQ(core::Service<PictureList>::Get()->count, 2u);
  // Removes the mapping again. The instance is already loaded and must keep its names without the
  // file.
  engine::SetAssetFile("data/PictureList.json", {});
  EXPECT_EQ(PictureList::Instance()->names[1], "b");
}

TEST_F(ConfigTest, TextsComeFromTheLanguageTables) {
  engine::Localisation& texts = engine::Localisation::Instance();
  texts.SetSource(std::make_unique<LocalSourceDataInterface>());
  texts.SetLanguage("zh-TW");
  // The archive holds one file per language, and zh-TW must choose tw.csv over zh.csv. The quoted
  // comma belongs to the text, and a row without a second column gives an empty text.
  Configurator::WriteNewestConfig(MakeRecord(
      "lang", engine::WriteZip({{"zh.csv", "hello,no"}, {"tw.csv", "hello,\"a,b\"\nbare\n"}})));
  LanguageHelper::LangUpdate();
  EXPECT_EQ(engine::Localise("hello"), "a,b");
  EXPECT_EQ(*texts.Find("bare"), "");
  // The downloaded table lacks this key, so its text must come from another source.
  EXPECT_FALSE(engine::Localise("announcer_1").empty());

  // This table is plain CSV, not an archive. The row with three columns is dropped, and of the two
  // rows for "a" the last one wins, which leaves a=4 and hello=salut.
  Configurator::WriteNewestConfig(MakeRecord("lang_fr", "a,1\nb,2,3\nhello,salut\na,4"));
  EXPECT_EQ(LanguageHelper::TranslateString(*Configurator::LoadConfigMeta("lang_fr")),
            engine::JoinTerms({{"a", "4"}, {"hello", "salut"}}));
  texts.SetLanguage("fr");
  EXPECT_EQ(engine::Localise("hello"), "salut");
  EXPECT_THROW(LanguageHelper::HandleConfig(MakeRecord("lang", "")), std::runtime_error);
  // A record without a name is ignored, whereas the named one without content above throws.
  LanguageHelper::HandleConfig({});
}

TEST_F(ConfigTest, BadWordsAreFoundInAllLanguages) {
  SensitiveWords::Init();
  // Capitals and the exclamation mark must not hide a word.
  EXPECT_TRUE(SensitiveWords::HasSensitiveWords("you ARSEHOLE!"));
  EXPECT_FALSE(SensitiveWords::HasSensitiveWords("Pip the fox"));
}

struct Account {
  std::int64_t userId = 0;
  std::string token;
};
// The reply is parsed by these member names, so they must match the server's JSON.
BOOST_DESCRIBE_STRUCT(Account, (), (userId, token))

// Takes the game's role: signs in to the local server and receives its announcements of tables.
class ConfigPushTest : public test::EngineTest, public engine::Tracked {
 protected:
  // The bus must exist before the subscriptions, and these are made before the manager so that its
  // first events are not missed.
  ConfigPushTest() : server({.dataFolder = engine::Device::GetDataFolder(), .keepsJournal = true}) {
    engine::SceneObject& object = engine::SceneObject::Create("bus");
    object.AddComponent<core::EventBusObj>().MyEventBus =
        &object.AddComponent<core::EngineEventBus>();
    core::Bus().Subscribe<EventConfigUpdated>(Bind<&ConfigPushTest::OnUpdated>(this));
    core::Bus().Subscribe<EventConfigError>(Bind<&ConfigPushTest::OnError>(this));
    PushMsgController::Instance().OnInit();
    WsClient::Instance().EventReceiveBytesMsg += Bind<&ConfigPushTest::OnPush>(this);
    Configurator::SetIsLaunching(false);  // an earlier test may have ended during a launch
    manager = core::MakeManager<ConfigManager>();
  }
  ~ConfigPushTest() override {
    // The socket is closed before the manager is disposed of, so no push can reach it afterwards.
    WsClient::Instance().Close();
    manager->Dispose();
  }

  // Updates and errors share one journal, so the tests can count handled tables and check their
  // order whatever the result.
  void OnUpdated(const EventConfigUpdated& event) { received.push_back(event.ModelName); }
  void OnError(const EventConfigError& event) { received.push_back(event.Text); }
  void OnPush(const pb::GeneralMsgData& push) { isLaunched |= push.event() == "launch.done"; }

  // Gives up after 1000 rounds and returns the condition's last result. On success the condition
  // runs twice, once in the loop and once in the return, so one with side effects must tolerate
  // another call.
  template <class Condition>
  bool WaitFor(Condition condition) {
    for (int i = 0; i < 1000 && !condition(); ++i) {
      test::WaitForOtherThreads(std::chrono::milliseconds(2));
      WsClient::Instance().OnUpdate();
      RunFrames(1);
    }
    return condition();
  }
  // The client and the body are taken by value, because they must live in the coroutine across the
  // wait for the reply. The account is only pointed to and must outlive the task.
  static engine::Task<> Register(HttpClient client, std::string body, Account* account) {
    HttpClient::Reply<Account> posting =
        client.Post<Account>(client.Req("passport/guest/register"), body);
    const std::optional<Resp<Account>> reply = co_await posting;
    if (reply && reply->IsSuccessful()) *account = reply->data;
  }
  void Login() {
    Account account;
    const HttpClient client({server.GetHttpUrl(), {}, std::make_shared<HttpEncoder>()});
    engine::StartTask(Register(client, "device-1", &account));
    // The token arrives with a successful reply, so it marks the end of the registration.
    ASSERT_TRUE(WaitFor([&] { return !account.token.empty(); }));
    DB::New(std::to_string(account.userId));
    WsClient::Instance().Launch(account.token, server.GetSocketUrl(), "1", "info");
  }
  // Waits for so many confirmations. Returns all requests about tables until then, sorted.
  Journal TakeRequests(int confirmations) {
    Journal requests;
    WaitFor([&] {
      // Taking the log empties it, so requests of other kinds are dropped here. With confirmations
      // at 0, the call just discards what has been logged so far.
      for (std::string& line : server.TakeRequestLog()) {
        if (line == "launch.config.confirm") --confirmations;
        if (line.starts_with("/tables/") || line == "launch.config.confirm") {
          requests.push_back(std::move(line));
        }
      }
      return confirmations <= 0;
    });
    // Sorting makes the result independent of timing. Paths come before "launch.config.confirm",
    // because '/' sorts before letters.
    std::ranges::sort(requests);
    return requests;
  }
  Journal TakeEvents(std::size_t count) {
    // More events than count may be returned, or fewer if the wait gives up; the journal is empty
    // afterwards.
    WaitFor([&] { return received.size() >= count; });
    return std::exchange(received, {});
  }

  // Declared first and thus destroyed last, after the manager and the server that could still use
  // the tables.
  TableKeeper keeper;
  test::TestedServer server;
  std::shared_ptr<ConfigManager> manager;
  Journal received;
  // Set by the "launch.done" push and not reset, so it tells about the first launch in a test.
  bool isLaunched = false;
};

TEST_F(ConfigPushTest, DownloadsOnlyNewerTables) {
  const Journal confirmed = {"launch.config.confirm"};
  Login();
  // One confirmation and no path: the server's tables are not newer than the local ones, so
  // nothing is downloaded.
  EXPECT_EQ(TakeRequests(1), confirmed);
  const Journal all = TakeEvents(18);
  EXPECT_EQ(all.size(), 18u);
  EXPECT_EQ(all.front(), ConfigType::GameCsvCfg);  // has high priority

  ConfigDeferred<SocialCfgBundle> social(ConfigType::SocialCfg);
  const int limit = social->FriendCfg.FriendLimit;
  const std::string name(ConfigType::SocialCfg);
  server.AnnounceTable(name, R"({"FriendCfg": {"FriendLimit": 7}})");
  EXPECT_EQ(TakeRequests(2), (Journal{"/tables/" + name, confirmed[0], confirmed[0]}));
  EXPECT_EQ(Configurator::LoadConfig<SocialCfgBundle>(name)->FriendCfg.FriendLimit, 7);
  // The holder read its value before the download and keeps it, while a direct load already
  // returns 7.
  EXPECT_EQ(social->FriendCfg.FriendLimit, limit);
  // An announcement reports the unchanged tables as well. The downloaded one comes last, because
  // its event has to wait for the download.
  EXPECT_EQ(TakeEvents(18).back(), name);
  // Back to the table that comes with the game.
  const std::string original = engine::ReadAssetFile("tables/" + name + ".json").value();
  server.AnnounceTable(name, original);
  TakeEvents(18);
  EXPECT_EQ(Configurator::LoadConfig<SocialCfgBundle>(name)->FriendCfg.FriendLimit, limit);
  server.AnnounceTable(name, R"({"FriendCfg": {"FriendLimit": 7}})");
  TakeEvents(18);
  // Clears the log of the two announcements above, which bring two confirmations each.
  TakeRequests(4);

  // The same tables again, as at the next start.
  WsClient::Instance().Close();
  Login();
  // The stored version is known after the new login, so the table is not downloaded a second time.
  EXPECT_EQ(TakeRequests(1), confirmed);
  TakeEvents(18);

  for (const char* content : {"<html>log in first</html>", R"({"code":500})"}) {
    server.AnnounceTable(name, content);
    // A refused table gives an error event in place of its update, so the count is still 18.
    const std::string refused = TakeEvents(18).back();
    EXPECT_TRUE(refused.ends_with("@-1@invalid table")) << refused;
  }
  // Neither refused download may replace the last valid copy.
  EXPECT_EQ(Configurator::LoadConfig<SocialCfgBundle>(name)->FriendCfg.FriendLimit, 7);
}

TEST_F(ConfigPushTest, RetriesFailedDownloads) {
  server.FailDownloads();
  const std::string name(ConfigType::SocialCfg);
  server.AnnounceTable("../../escape", "{}");
  server.AnnounceTable(name, R"({"FriendCfg": {"FriendLimit": 7}})");
  Login();
  const Journal first = TakeEvents(18);
  const auto reportsFailure = [&](const std::string& line) {
    return line.starts_with(name + "_") && line.find("@-1@") != line.npos;
  };
  // The first 18 events must already contain the failure; the next event is a failed retry, made
  // without a new announcement.
  EXPECT_TRUE(std::ranges::any_of(first, reportsFailure));
  EXPECT_TRUE(reportsFailure(TakeEvents(1).front()));
  EXPECT_TRUE(WaitFor([&] { return isLaunched; })) << "must launch with the earlier copy";
  // Takes another failure before downloads work again, so that the next event can be the update
  // itself.
  TakeEvents(1);
  server.FailDownloads(0);
  EXPECT_EQ(TakeEvents(1), Journal{name});
  EXPECT_EQ(Configurator::LoadConfig<SocialCfgBundle>(name)->FriendCfg.FriendLimit, 7);
}

// The server starts the game only when all of its tables are confirmed.
TEST_F(ConfigPushTest, InvalidTablesDoNotBlockLaunch) {
  // The three tables are unusable for different reasons: a name that is a path, content that is
  // not JSON, and size. The last is valid JSON, but its 5 MiB of spaces make it 5,242,882 bytes
  // long.
  server.AnnounceTable("../../escape", "{}");
  server.AnnounceTable("rows", "id,key");
  server.AnnounceTable("large", std::string(5 << 20, ' ') + "{}");
  Login();
  EXPECT_TRUE(WaitFor([&] { return isLaunched; }));
}

TEST_F(ConfigPushTest, InvalidTableIsNotDownloadedForever) {
  Login();
  ASSERT_TRUE(WaitFor([&] { return isLaunched; }));
  const std::string name(ConfigType::SocialCfg);
  // Discards the requests from the login, so that only those for the invalid table are counted.
  TakeRequests(0);
  server.AnnounceTable(name, R"({"code":500})");
  int downloads = 0;
  // Each round collects the requests and then moves the clock by 60 seconds, so retries become due
  // without a real wait. In ten such minutes the table may be requested twice: one download and
  // one retry.
  for (int minutes = 0; minutes < 10; ++minutes) {
    const Journal requests = TakeRequests(1);
    downloads += static_cast<int>(std::ranges::count(requests, "/tables/" + name));
    engine::Time::AdvanceManualClock(60);
  }
  EXPECT_EQ(downloads, 2);
}

// Of two downloads, the one that was requested first ends last.
TEST_F(ConfigPushTest, KeepsVersionAnnouncedLast) {
  namespace asio = boost::asio;
  asio::io_context context;
  // Port 0 lets the system choose a free port, which the download address below reads back.
  asio::ip::tcp::acceptor acceptor(context, {asio::ip::address_v4::loopback(), 0});
  std::thread mirror([&] {
    std::map<std::string, asio::ip::tcp::socket> asked;
    // Both requests are accepted before either is answered, so the two downloads are sure to
    // overlap.
    for (int i = 0; i < 2; ++i) {
      asio::ip::tcp::socket socket = acceptor.accept();
      std::string request;
      asio::read_until(socket, asio::dynamic_buffer(request), "\r\n\r\n");
      // Index 5 of "GET /2 HTTP/1.1" is the version, so each socket is stored under the digit it
      // asked for. This works for versions of one digit.
      asked.emplace(request.substr(5, 1), std::move(socket));
    }
    // Answers version 3 first and version 2 after a pause, the reverse of the order in which they
    // were announced.
    for (const char* version : {"3", "2"}) {
      const std::string table = fmt::format(R"({{"FriendCfg": {{"FriendLimit": {}}}}})", version);
      asio::write(asked.at(version),
                  asio::buffer(fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n{}",
                                           table.size(), table)));
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
  });
  const std::string name(ConfigType::SocialCfg);
  for (const int version : {2, 3}) {
    pb::ConfigControllerPush push;
    auto& entry = *push.add_configmetas();
    entry.set_key(name);
    entry.mutable_value()->set_modelname(name);
    entry.mutable_value()->set_latestversion(version);
    entry.mutable_value()->set_downloadurl(
        fmt::format("http://127.0.0.1:{}/{}", acceptor.local_endpoint().port(), version));
    // Hands the announcement straight to the manager, so this test needs no login and no server
    // push.
    manager->HandleConfigController(push);
  }
  // Both downloads report an update, although the late version 2 must not replace the stored
  // version 3.
  EXPECT_EQ(TakeEvents(2), (Journal{name, name}));
  // The thread uses the acceptor and the context by reference, so it must end before they are
  // destroyed.
  mirror.join();
  EXPECT_EQ(Configurator::LoadConfigMeta(name)->LatestVersion, 3);
  EXPECT_EQ(Configurator::LoadConfig<SocialCfgBundle>(name)->FriendCfg.FriendLimit, 3);
}

TEST_F(ConfigPushTest, LanguageTableDoesNotBlockOtherTables) {
  server.AnnounceTable("lang", engine::WriteZip({{"en.csv", "hello,hi"}}));
  Login();
  // Two confirmations and one download of the language table make three requests.
  EXPECT_EQ(TakeRequests(2).size(), 3u);
  // The text must be usable without another call to load the language.
  EXPECT_EQ(engine::Localise("hello"), "hi");
  // The same number of events as at a login without a language table.
  EXPECT_EQ(TakeEvents(18).size(), 18u);
}

}  // namespace
}  // namespace racer::net
