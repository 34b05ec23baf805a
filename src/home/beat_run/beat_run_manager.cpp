/*
 * Keeps the songs and the player's results of the beat run, and exchanges them with the server. A
 * sync message replaces the results and is then announced on the bus. OnRaceLevelResp selects a
 * song and loads its beats, and BeatRunFinishReq later reports a score for that selected song. The
 * remaining methods derive totals, unlocking and grades from the song table, the synced scores and
 * the grade rules in the boot configuration.
 */
#include "home/beat_run/beat_run_manager.h"

#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/text_form.h"
#include "home/games/game_model.h"
#include "net/push/map_entries.h"
#include "net/push/ws_client_events.h"
#include "net/tables/csv_helper.h"
#include "net/ws/ws_client.h"

namespace racer::home {

using core::Context;
using engine::Bind;
using net::BootConfigManager;
using net::WsClientEvents;
using progression::ActivityDataUtil;

RACER_PLAYER_SERVICE(BeatRunManager);

namespace {

// Returns no rows if the table is missing or damaged. `name` can come from another table, so it may
// be wrong.
template <class T>
std::vector<T> ReadTable(const std::string& name) {
  const auto text = engine::ReadAssetFile("tables/" + name + ".csv");
  std::vector<T> rows;
  if (!text) engine::LogError("There is no table " + name);
  // Rows are assigned only after the whole table has been read, so a damaged one gives an empty
  // list, not half a song.
  if (text) engine::Guard("table " + name, [&] { rows = net::CsvHelper::ReadContent<T>(*text); });
  return rows;
}

template <class Entries>
engine::OrderedMap<std::int32_t, std::int32_t> ToMap(const Entries& entries) {
  engine::OrderedMap<std::int32_t, std::int32_t> map;
  for (const auto& [key, entry] : net::UniqueEntries(entries)) map[key] = entry->value();
  return map;
}

}  // namespace

void BeatRunMsgHandler::AddListener() {
  routes.On(WsClientEvents::BeatRunSync, Bind<&BeatRunManager::OnBeatRunSync>(&Mgr));
  routes.On(WsClientEvents::PvpRankResp, Bind<&BeatRunManager::OnBeatRunRankReq>(&Mgr));
}

void BeatRunManager::Init() {
  ManagerOf::Init();
  if (auto* const activities = Context::FindService<progression::ActivityManager>()) {
    activities->RegisterSubManager(*this);
  }
  results.Persist(WsClientEvents::ActivityFinishReq, Bind<&BeatRunManager::Expect>(this));
}

void BeatRunManager::OnBeatRunSync(const pb::BeatRunSync& sync) {
  // Builds a new object instead of changing the old one, so whoever still holds the old pointer
  // keeps consistent data. The same object also goes into DataDict below.
  auto user = std::make_shared<home::BeatRunUserData>();
  user->ActivityId = sync.activityid();
  user->LevelScore = ToMap(sync.levelscore());
  user->LevelClose = ToMap(sync.levelclose());
  user->Pid = sync.pid();
  BeatRunUserData = user;

  progression::ActivityTotalData total;
  total.ActivityBasicData = ActivityDataUtil::ToActivityBasicData(sync.basicinfo());
  for (const pb::ShowData& entry : sync.showlist()) {
    total.ActivityEntryData.push_back(ActivityDataUtil::ToActivityEntryData(entry));
  }
  total.ActivityExData = user;
  DataDict.clear();
  DataDict[sync.activityid()] = std::move(total);
  // Published last, so that listeners who query this manager find the new results.
  core::Bus().Publish(EventGameOver{});
  core::Bus().Publish(progression::EventActivityUpdate{sync.activityid()});
}

void BeatRunManager::OnBeatRunRankReq(const pb::PvpRankResp& page) {
  core::Bus().Publish(EventBeatRunRank{page});
}

void BeatRunManager::BeatRunFinishReq(std::int32_t score) {
  // Without a sync there is no activity ID or Pid to report under.
  if (!BeatRunUserData) return;
  pb::ActivityGameFinishReq report;
  report.set_activityid(BeatRunUserData->ActivityId);
  report.set_level(LevelConfig.LevelId);
  report.set_score(score);
  report.set_gameid(static_cast<int>(GameModel::GameBeatRun));
  report.set_pid(BeatRunUserData->Pid);
  // Only a record can be confirmed by the synced scores. With a best score of 800, the check for a
  // report of 500 would hold before the report was even sent.
  const bool isRecord = score > GetBestScore(report.level());
  results.Send(WsClientEvents::ActivityFinishReq, report,
               isRecord ? Expect(report) : net::ReliableRequests::Outcome());
}

// The report of a new best score has arrived when the server's score is at least as high. Reports
// from an earlier period are dropped, because each period resets the scores.
net::ReliableRequests::Outcome BeatRunManager::Expect(const pb::ActivityGameFinishReq& report) {
  // The report is captured by value, because the check runs after the caller's message is gone. A
  // report of 900 is settled once a sync shows 900 or more for that level.
  return {[this, report] {
    return !BeatRunUserData || report.pid() != BeatRunUserData->Pid ||
           GetBestScore(report.level()) >= report.score();
  }};
}

void BeatRunManager::LoadLevelConfigData() {
  LevelConfigs = ReadTable<BeatRunLevelConfig>(BeatRunConstant::BeatRunLevelConfigName);
}

bool BeatRunManager::OnRaceLevelResp(std::int32_t levelId) {
  const auto level = std::ranges::find_if(
      LevelConfigs, [&](const BeatRunLevelConfig& row) { return row.LevelId == levelId; });
  // An unknown ID leaves the previously selected song in place. After this line the selection is
  // overwritten, even if the song then proves unplayable.
  if (level == LevelConfigs.end()) return false;
  LevelConfig = *level;
  LevelBeatConfig = ReadTable<BeatRunBeatConfig>(LevelConfig.LevelConfigName);
  if (CanBePlayed()) return true;
  engine::LogError("The song " + LevelConfig.LevelConfigName + " can't be played");
  return false;
}

// A run divides by the tempo and by the number of groups minus one, so neither may be 0.
bool BeatRunManager::CanBePlayed() const {
  std::vector<engine::Vector3> places(LevelBeatConfig.size());
  for (std::size_t i = 0; i < places.size(); ++i) {
    if (!engine::ParseText(LevelBeatConfig[i].Location, places[i])) return false;
  }
  // The third number of a location is its time in beats. Requiring the last to be later than the
  // first ensures at least two groups; a song with a single beat is refused.
  return LevelConfig.Bpm > 0 && !places.empty() && places.front().z < places.back().z;
}

bool BeatRunManager::CheckIsCloseLevel(std::int32_t levelId) const {
  // The key alone decides. The value stored with it is ignored.
  return BeatRunUserData && BeatRunUserData->LevelClose.contains(levelId);
}

std::int32_t BeatRunManager::GetBestScore(std::int32_t levelId) const {
  return BeatRunUserData ? BeatRunUserData->GetBestScore(levelId) : 0;
}

std::int32_t BeatRunManager::GetTotalScore() const {
  std::int32_t total = 0;
  if (!BeatRunUserData) return total;
  for (const auto& [level, score] : BeatRunUserData->LevelScore) {
    // Goes through the synced scores, so a level counts here even if the song table lacks it.
    if (!CheckIsCloseLevel(level)) total += score;
  }
  return total;
}

std::pair<std::int32_t, std::int32_t> BeatRunManager::GetTotalScoreWithDifficultyLevel(
    std::int32_t difficultyId) const {
  std::pair<std::int32_t, std::int32_t> result{0, 0};
  if (!BeatRunUserData) return result;
  for (const BeatRunLevelConfig& level : LevelConfigs) {
    // Counts the open songs up to and including the given difficulty, and adds up their best
    // scores. Songs not yet played count with a score of 0.
    if (level.Difficulty > difficultyId || CheckIsCloseLevel(level.LevelId)) continue;
    ++result.first;
    result.second += GetBestScore(level.LevelId);
  }
  return result;
}

std::int32_t BeatRunManager::GetUnlockScore(std::int32_t difficultyId) const {
  const auto& rules = BootConfigManager::BeatRun->bestScoreLevelRule;
  // Index of the grade that the player needs on average in the easier songs.
  const std::size_t rule = difficultyId == 1 ? 1 : 3;
  if (difficultyId < 1 || difficultyId > 2 || rule >= rules.size()) return 0;
  // If the rule starts at 500 and there are 4 easier songs that are not closed, 2000 points are
  // needed. Their sum is what counts, so a high score in one song makes up for a low one in
  // another.
  return rules[rule].start * GetTotalScoreWithDifficultyLevel(difficultyId - 1).first;
}

bool BeatRunManager::IsOpen(const BeatRunLevelConfig& level) const {
  // For difficulty 0 both the sum and the threshold are 0, so easy songs are open unless they are
  // closed by the server.
  return !CheckIsCloseLevel(level.LevelId) &&
         GetTotalScoreWithDifficultyLevel(level.Difficulty - 1).second >=
             GetUnlockScore(level.Difficulty);
}

std::pair<std::string, std::int32_t> BeatRunManager::GetGrade(std::int32_t score) {
  const auto& rules = BootConfigManager::BeatRun->bestScoreLevelRule;
  auto grade = static_cast<std::int32_t>(rules.size());
  for (const net::BestScoreLevelRuleItem& rule : rules) {
    // The last matching rule wins, so the order of the rules matters. With starts of 0, 100 and
    // 200, a score of 150 gets the level of the second rule, and so does exactly 200, because a
    // score must exceed the start. If no rule matches, the grade is the number of rules.
    if (rule.start < score) grade = rule.level;
  }
  const char* const name = boost::describe::enum_to_string(static_cast<MarkType>(grade), nullptr);
  // A grade that MarkType does not name is shown as its number.
  return {name ? name : std::to_string(grade), grade};
}

}  // namespace racer::home
