#include <sys/wait.h>

#include <boost/json.hpp>

#include "app/monkey.h"
#include "athletes/badges/badge_config.h"
#include "engine/data/asset_files.h"
#include "engine/data/encoding.h"
#include "home/hub/hub_manager.h"
#include "net/config/config_type.h"
#include "net/config/content_version.h"
#include "progression/battle_pass/battle_pass_cfg.h"
#include "progression/career_road/career_road_cfg.h"
#include "support/other_process.h"

namespace racer::app {
namespace {

namespace json = boost::json;
using net::Configurator;

// Corrupts tables at random: omits members, omits or repeats rows, and replaces values with extreme
// numbers and with empty or very long texts. Some seeds leave a table unchanged.
class TableCorrupter {
 public:
  explicit TableCorrupter(std::uint64_t seed) : random(seed) {
    constexpr float Chances[] = {0, 0, 0, 0.003f, 0.03f, 0.2f, 0.5f};
    chance = Chances[random.Range(0, static_cast<int>(std::size(Chances)))];
  }

  std::string Corrupt(std::string_view table) {
    json::value content = json::parse({table.data(), table.size()});
    if (chance > 0) Corrupt(content);
    return json::serialize(content);
  }

 private:
  bool IsChosen() { return random.Range(0.0f, 1.0f) < chance; }
  void Corrupt(json::value& value) {
    if (value.is_object()) return CorruptMembers(value.get_object());
    if (value.is_array()) return CorruptRows(value.get_array());
    if (!IsChosen()) return;
    constexpr std::int64_t Numbers[] = {0, -1, 1, 7, 100, 1'000'000, INT32_MAX, INT32_MIN};
    if (value.is_number()) value = Numbers[random.Range(0, static_cast<int>(std::size(Numbers)))];
    if (value.is_string()) value = random.Range(0, 2) == 0 ? "" : std::string(3000, 'x');
  }
  void CorruptMembers(json::object& members) {
    json::object kept;
    for (auto& [name, member] : members) {
      if (IsChosen()) continue;
      Corrupt(member);
      kept[name] = std::move(member);
    }
    members = std::move(kept);
  }
  void CorruptRows(json::array& rows) {
    constexpr int MaxAdded = 2000;
    constexpr std::size_t LongestRow = 1000;  // in characters; longer rows are not repeated
    json::array corrupted;
    for (json::value& row : rows) {
      if (IsChosen()) continue;
      Corrupt(row);
      corrupted.push_back(row);
      if (!IsChosen() || json::serialize(row).size() > LongestRow) continue;
      for (int i = random.Range(1, 900); i > 0 && added < MaxAdded; --i, ++added) {
        corrupted.push_back(row);
      }
    }
    rows = std::move(corrupted);
  }

  engine::Random random;
  float chance;
  int added = 0;
};

std::uint64_t ReadSeed() { return static_cast<std::uint64_t>(ReadSetting("RACER_MONKEY_SEED", 1)); }

// Each of these tests needs its own process, because a game keeps the tables that it has read.
struct CorruptTablesTest : MonkeyTest {
  CorruptTablesTest() : MonkeyTest(ReadSeed()) {
    checksTexts = checksErrors = false;
    using net::ConfigType;
    Configurator::Expect<progression::BattlePassConfigBundle>(ConfigType::BattlePassCfg);
    Configurator::Expect<progression::CareerRoadCfgBundle>(ConfigType::CareerRoadCfg);
    Configurator::Expect<athletes::BadgeCfgBundle>(ConfigType::BadgeCfg);
    Configurator::Expect<home::HubCfg>(ConfigType::HomeHubCfg);
    for (const auto& file : std::filesystem::directory_iterator("assets/tables")) {
      if (file.path().extension() == ".json") Give(file.path().stem());
    }
  }
  // Checks nothing, because with corrupt tables, the game's numbers need not match the server's.
  void CheckAtHome() override {}
  // Corrupts the table, stores it on the device, and announces it as the current version.
  void Give(const std::string& table) {
    TableCorrupter corrupter(ReadSeed() * 1000 + std::hash<std::string>()(table) % 1000);
    const std::string content =
        corrupter.Corrupt(*engine::ReadAssetFile(fmt::format("tables/{}.json", table)));
    if (!Configurator::IsTable(table, content)) return;
    server->AnnounceTable(table, content);
    net::LocalConfigMeta record;
    record.ModelName = table;
    record.LatestVersion = net::GetContentVersion(content);
    record.Content = engine::EncodeBase64(content);
    Configurator::WriteNewestConfig(record);
  }
};

TEST_F(CorruptTablesTest, DISABLED_AlwaysAllowReturningHome) {
  Play(ReadSetting("RACER_MONKEY_MINUTES", 1) * 60);
}

TEST(BrokenTablesTest, GameSurvivesCorruptTables) {
  const std::uint64_t first = ReadSeed();
  for (const std::uint64_t seed : {first, first + 1}) {
    setenv("RACER_MONKEY_SEED", std::to_string(seed).c_str(), 1);
    int status = -1;
    waitpid(test::StartOtherTest("CorruptTablesTest.DISABLED_AlwaysAllowReturningHome"), &status,
            0);
    EXPECT_EQ(status, 0) << "seed " << seed;
  }
  unsetenv("RACER_MONKEY_SEED");
}

}  // namespace
}  // namespace racer::app
