/*
 * Opens the activity race dialogs on fixed data, so that they can be seen without a server or a
 * played race. For the main and selection dialogs, JSON is parsed into a sync message, adjusted
 * for the time and the user, and delivered like a push from the server. The completion dialogs get
 * a finished result in their context instead, and the relay result dialog gets a room and a series
 * of finish events. State is in place before a dialog opens, while ranking rows and finish events
 * follow after it.
 */
#include "core/dialog/samples.h"
#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "modes/activity_race/activity_pipeline.h"
#include "modes/relay_race/relay_race_manager.h"
#include "modes/relay_race/relay_race_screens.h"
#include "modes/timing_race/timing_race_manager.h"
#include "modes/timing_race/timing_race_screens.h"
#include "net/account/login_helper.h"
#include "net/push/receive_push.h"
#include "proto/message_json.h"
#include "race/room/battle_room_manager.h"
#include "race/units/game_core_manager.h"
#include "roster/athletes/sample_roster.h"

namespace racer::modes {
namespace {

// These ids are repeated as literals in the JSON below, as map key and as activityId, so a change
// here must be made there too.
constexpr std::int32_t Trial = 901, Relay = 1001;

// Makes the activity run now.
void Open(pb::ActivityBasic& basic) {
  // Counts from the current server time, so the sample does not expire. 101,000 seconds are 28
  // hours, 3 minutes and 20 seconds.
  const std::int64_t end = core::TimeKit::GetServerTime() + 101'000;
  basic.set_lockstate(1);
  // ActivitySelectDialog::StarGame tests both the activity period and the registration period, so
  // both need an end in the future.
  basic.mutable_activityperiodinfo()->set_end(end);
  basic.mutable_activityperiodinfo()->set_registerend(end);
}

// A lower time is better here. The score 54620 is within 60000, 57000 and 55000 but not 53000,
// which gives the three medals that claimCnt states.
void SyncTrial() {
  pb::TimingRaceNewSync sync;
  FromJson(R"({"timingRaceMap": {"901": {"score": 54620, "claimCnt": 3, "rewardRule": [
      {"changes": [{"itemId": 801, "itemCnt": 60}], "reqValue": 60000, "level": 1},
      {"changes": [{"itemId": 801, "itemCnt": 90}], "reqValue": 57000, "level": 2},
      {"changes": [{"itemId": 801, "itemCnt": 120}], "reqValue": 55000, "level": 3},
      {"changes": [{"itemId": 801, "itemCnt": 180}], "reqValue": 53000, "level": 4},
      {"changes": [{"itemId": 801, "itemCnt": 250}], "reqValue": 49000, "level": 5}],
      "matchInfo": {"mapId": 201, "recommendPower": 2600}, "basicInfo": {"activityId": 901}}}})",
           sync);
  // The map is a list of entries, and index 0 is the single entry from the JSON. The times must be
  // set before ToJson, because the push carries the serialised text.
  Open(*sync.mutable_timingracemap(0)->mutable_value()->mutable_basicinfo());
  net::ReceivePush("game.timing.race.new.sync", ToJson(sync));
  core::Context::Services<TimingRaceManager>().LastClaimEd[Trial] = 3;  // three medals, all seen
}

// A higher score is better here. The score 243 reaches 120 and 190 but not 250, which gives the
// two medals that claimCnt states.
void SyncRelay(bool isUnderWay) {
  pb::RelayRaceNewSync sync;
  FromJson(R"({"relayRaceMap": {"1001": {"score": 243, "claimCnt": 2, "relayRaceLevelCnt": 3,
      "rewardRule": [
      {"changes": [{"itemId": 801, "itemCnt": 60}], "reqValue": 120, "level": 1},
      {"changes": [{"itemId": 801, "itemCnt": 90}], "reqValue": 190, "level": 2},
      {"changes": [{"itemId": 801, "itemCnt": 120}], "reqValue": 250, "level": 3},
      {"changes": [{"itemId": 801, "itemCnt": 180}], "reqValue": 310, "level": 4},
      {"changes": [{"itemId": 801, "itemCnt": 250}], "reqValue": 360, "level": 5}],
      "relayRaceRank": [
      {"userId": "1", "name": "Amara", "score": 120, "rank": 1, "faceURL": "local://avatar_animal_102"},
      {"userId": "2", "name": "김민준", "score": 100, "rank": 2, "faceURL": "local://avatar_animal_2202"},
      {"userId": "3", "name": "Zoë", "score": 85, "rank": 3, "faceURL": "local://avatar_animal_402"},
      {"userId": "4", "name": "Иван", "score": 70, "rank": 4, "faceURL": "local://avatar_animal_1402"},
      {"userId": "5", "name": "Noor", "score": 58, "rank": 5, "faceURL": "local://avatar_animal_1602"}],
      "matchInfo": {"mapId": 102, "recommendPower": 2600}, "basicInfo": {"activityId": 1001}}}})",
           sync);
  pb::RelayRaceNewData& relay = *sync.mutable_relayracemap(0)->mutable_value();
  Open(*relay.mutable_basicinfo());
  // The round count and the list of used athletes change together: one round, one athlete. Without
  // this branch both stay empty.
  if (isUnderWay) {
    relay.set_relayracecnt(1);
    relay.add_usedathlete(roster::SampleAthlete);
  }
  // Index 3 is the row with rank 4 and score 70. It becomes the player's own row, and its id is
  // known only at run time, so the literal cannot hold it.
  relay.mutable_relayracerank(3)->set_userid(net::LoginHelper::GetUserId());
  net::ReceivePush("game.relay.race.new.sync", ToJson(sync));
  // Equals claimCnt, so both medals count as already seen.
  core::Context::Services<RelayRaceManager>().LastClaimEd[Relay] = 2;
}

// Shows these rows, because the server's ranking would arrive after the screenshot.
void ShowRanking(const char* event, std::int32_t activityId, const char* rows) {
  // Doubled braces are literal braces for fmt, and the three single pairs take the event's id and
  // the rows. The braces inside the rows need no doubling, because fmt does not scan inserted text
  // again. The rows come without outer braces, as they become members of this object.
  net::ReceivePush(event, fmt::format(R"({{"activityId": {}, "page": 1, "pageCount": 1, {}}})",
                                      activityId, rows));
}

// Returns a result with three of five medals, the third of which is new.
ActivityCompleteCtx MakeResult(race::SettlementCndType type, const std::vector<int>& values) {
  // Unit 4 is the key in allRankResult below, so the tracked unit finished second.
  race::GameCoreManager::Instance().AthleteData.TrackedUnit = 4;
  pb::CommonPveFinishResp message;
  // One message serves both kinds of race. The time 54620 meets the limits 60000, 57000 and 55000,
  // and the score 290 reaches 120, 190 and 250, so either way three medals fit the set below.
  FromJson(R"({"battleTime": 54620, "score": 290, "allRankResult": {"4": {"rank": 2}},
               "bestRecord": {"id": 201, "modelId": 2102, "minTime": 54620},
               "changes": [{"itemId": 801, "itemCnt": 120}, {"itemId": 201, "itemCnt": 150},
                           {"itemId": 501, "itemCnt": 10}]})",
           message);
  auto result = std::make_shared<ActivityFinishResult>();
  race::FinishResultUtil::Parse(*result, message);
  // Set after Parse, so that nothing Parse writes can replace these values. Medal 3 is in the
  // second set but not in the first, which makes it the new one.
  result->ActivityChange.LastStarHashSet = {1, 2};
  result->ActivityChange.CurStarHashSet = {1, 2, 3};
  result->ActivityChange.NewRecord = true;
  // The conditions start empty and are filled below. The result is moved into the context, so it
  // must not be used after this line.
  ActivityCompleteCtx context{{}, {}, std::make_shared<race::RoomDetail>(), std::move(result)};
  // Keeps the order of the values, which the callers list from the easiest medal to the hardest.
  for (const int value : values)
    context.SettlementCond.push_back({type, net::CndOperatorType::LessEqual, value});
  return context;
}

}  // namespace

RACER_SAMPLE(TimingRaceMainDialog) {
  SyncTrial();
  core::Open<TimingRaceMainDialog>(TimingRaceMainCtx{{}, Trial});
  // Ext is a string that itself holds JSON, hence the escaped quotes. The player's own score
  // matches the one in SyncTrial.
  ShowRanking("game.timing.race.rank.sync", Trial, R"("list": [
      {"rank": 1, "score": 48120, "userInfo": {"userID": "1", "nickname": "Rosalind",
       "faceURL": "local://avatar_animal_602", "Ext": "{\"TimeRaceModelId\": 902}"}},
      {"rank": 2, "score": 48950, "userInfo": {"userID": "2", "nickname": "はるか",
       "faceURL": "local://avatar_animal_202", "Ext": "{\"TimeRaceModelId\": 202}"}},
      {"rank": 3, "score": 49300, "userInfo": {"userID": "3", "nickname": "Søren",
       "faceURL": "local://avatar_animal_1102", "Ext": "{\"TimeRaceModelId\": 2502}"}},
      {"rank": 4, "score": 50410, "userInfo": {"userID": "4", "nickname": "Noor",
       "faceURL": "local://avatar_animal_1602", "Ext": "{\"TimeRaceModelId\": 102}"}}],
      "selfInfo": {"rank": 86, "score": 54620, "userInfo": {"userID": "5", "nickname": "Robin",
       "faceURL": "local://avatar_animal_2102", "Ext": "{\"TimeRaceModelId\": 2102}"}})");
}

RACER_SAMPLE(TimingRaceSelectDialog) {
  roster::FillSampleRoster();
  SyncTrial();
  core::Open<TimingRaceSelectDialog>(TimingRaceSelectCtx{{}, Trial});
}

// Needs no sync, because the context carries the result. The limits repeat the reqValue numbers of
// SyncTrial.
RACER_SAMPLE(TimingRaceCompleteDialog) {
  core::Open<TimingRaceCompleteDialog>(
      MakeResult(race::SettlementCndType::SingleTime, {60000, 57000, 55000, 53000, 49000}));
}

RACER_SAMPLE(RelayRaceMainDialog) {
  SyncRelay(false);
  core::Open<RelayRaceMainDialog>(RelayRaceMainCtx{{}, Relay});
  // The player's own score of 243 matches the one in SyncRelay.
  ShowRanking("game.relay.race.rank.sync", Relay, R"("list": [
      {"rank": 1, "score": 340, "userInfo": {"userID": "1", "nickname": "Amara",
       "faceURL": "local://avatar_animal_102"}},
      {"rank": 2, "score": 325, "userInfo": {"userID": "2", "nickname": "김민준",
       "faceURL": "local://avatar_animal_2202"}},
      {"rank": 3, "score": 320, "userInfo": {"userID": "3", "nickname": "Zoë",
       "faceURL": "local://avatar_animal_402"}},
      {"rank": 4, "score": 310, "userInfo": {"userID": "4", "nickname": "Иван",
       "faceURL": "local://avatar_animal_1402"}}],
      "selfInfo": {"rank": 54, "score": 243})");
}
RACER_SAMPLE(RelayRaceMainDialog, UnderWay) {
  SyncRelay(true);
  core::Open<RelayRaceMainDialog>(RelayRaceMainCtx{{}, Relay});
}

// Uses the state with one round run, so that the list of used athletes is not empty.
RACER_SAMPLE(RelayRaceSelectDialog) {
  roster::FillSampleRoster();
  SyncRelay(true);
  core::Open<RelayRaceSelectDialog>(RelayRaceSelectCtx{{}, Relay});
}

// The limits repeat the reqValue numbers of SyncRelay.
RACER_SAMPLE(RelayRaceCompleteDialog) {
  core::Open<RelayRaceCompleteDialog>(
      MakeResult(race::SettlementCndType::SingleScore, {120, 190, 250, 310, 360}));
}

RACER_SAMPLE(RelayRaceResultDialog) {
  race::GameCoreManager::Instance().AthleteData.TrackedUnit = 4;
  response::InitRoomInfo room;
  FromJson(R"({"mapId": 101, "athleteInfo": [
               {"entityNumber": 1, "name": "Rosalind", "athleteModelId": 602, "powerLv": 2},
               {"entityNumber": 4, "name": "Robin", "athleteModelId": 2102, "powerLv": 3},
               {"entityNumber": 5, "name": "김민준", "athleteModelId": 202, "powerLv": 2}]})",
           room);
  race::BattleRoomManager::Instance().RoomInit(room, std::make_shared<race::RoomRule>());
  // Must open before the loop below, since a dialog that does not exist yet cannot receive the
  // events.
  core::Open<RelayRaceResultDialog>(RelayRaceResultCtx());
  constexpr int Points[] = {120, 100, 85};
  // Ranks start at 1 and indices at 0. The entity numbers 1, 4 and 5 have gaps, so they are read
  // from the room. Points needs an entry for each athlete in the room.
  for (int rank = 1; rank <= room.athleteinfo_size(); ++rank) {
    core::EventAthleteReachFinish event;
    event.FinishState.set_rank(rank);
    event.FinishState.set_entitynumber(room.athleteinfo(rank - 1).entitynumber());
    event.FinishState.set_relayscore(Points[rank - 1]);
    // Gives 60030, 58860 and 57690 for ranks 1 to 3.
    event.FinishState.set_combatpower(61200 - rank * 1170);
    core::Bus().Publish(event);
  }
}

}  // namespace racer::modes
