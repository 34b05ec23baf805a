/*
 * Keeps the player's arena state in step with the server and announces changes to the screens.
 * Server messages arrive through the routes of ArenaMsgHandler, update ArenaData, ArenaMatchData
 * or ArenaBattleReportData, copy score and tickets to the player's balances, and end with an
 * event. Lineup edits go the other way: they apply locally at once, are noted in `layouts`, and
 * are later confirmed, sent again or rolled back. GameStartReq stores the score in the preferences
 * before a race, so that ShowChanges can compare it with the score known afterwards.
 */
#include "modes/arena/arena_manager.h"

#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/services/player_services.h"
#include "core/settings/player_prefs.h"
#include "economy/resources/currency_manager.h"
#include "modes/arena/arena_pipeline.h"
#include "modes/arena/arena_screens.h"
#include "modes/arena/arena_util.h"
#include "net/config/player_records.h"
#include "net/copy/transfer.h"
#include "net/push/map_entries.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "roster/athletes/athlete.h"
#include "ui/items/reward_data_ext.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::modes {

using core::ResType;
using engine::Bind;
using net::WsClient;
using net::WsClientEvents;
using ui::RewardDataExt;

namespace {

// AttackLog and DefenceLog are compared with a log's type, Won with its result, and CanClaim with
// the state in ArenaSync. Equal numbers here belong to different message fields.
constexpr std::int32_t CanClaim = 2, AttackLog = 1, DefenceLog = 2, Won = 1;

// Used by both the full sync and the ticket message, so either one overwrites the tickets and the
// CalRecoverTime that ArenaTicketUpdate has advanced locally.
ArenaTicketData ToTicketData(const pb::TicketInfo& message) {
  return {.LeftCount = message.ticketleftcnt(),
          .TotalCount = message.tickettotalcnt(),
          .RecoverTime = message.ticketresetts(),
          .PurchaseGoodsId = message.goodid(),
          .CalRecoverTime = message.ticketcalts(),
          .PerRecoverTime = message.perticketts()};
}

// A log holds both teams, and Power has to be the other player's. If the player attacked (type 1),
// that is the defending team. Any other type counts as a defence, and the attacking team is read.
ArenaReportPlayerData ToReport(const pb::BattleLogInfo& message) {
  const bool isAttack = message.logtype() == AttackLog;
  const pb::ArenaTeamInfo& other = isAttack ? message.defteaminfo() : message.atkteaminfo();
  return {.UserInfo = net::Transfer::Adapt<net::LocalUser>(message.otherinfo()),
          .Score = message.curotherscore(),
          .IsAttack = isAttack,
          .Power = other.teampower(),
          .Time = message.ts(),
          .IsVictory = message.result() == Won,
          .ScoreChange = message.scorechange()};
}

}  // namespace

RACER_PLAYER_SERVICE(ArenaManager);

// Messages that change the arena's state go straight to the manager's private methods, which the
// friend declaration makes accessible. The two rankings stay in this class, because they are only
// passed on.
void ArenaMsgHandler::AddListener() {
  routes.On(WsClientEvents::ArenaSync, Bind<&ArenaManager::ArenaSync>(&Mgr));
  routes.On(WsClientEvents::ArenaPeriodFinish, Bind<&ArenaManager::ArenaSeasonSettlement>(&Mgr));
  routes.On(WsClientEvents::ArenaDefenseSync, Bind<&ArenaManager::ArenaDefenseResult>(&Mgr));
  routes.On(WsClientEvents::ArenaTicketSync, Bind<&ArenaManager::ArenaTicketChange>(&Mgr));
  routes.On(WsClientEvents::ArenaMatchListSync, Bind<&ArenaManager::ArenaMatchListSync>(&Mgr));
  routes.On(WsClientEvents::ArenaRestore, Bind<&ArenaManager::GameRestore>(&Mgr));
  routes.On(WsClientEvents::ArenaBattleLogSync, Bind<&ArenaManager::ArenaBattleReportSync>(&Mgr));
  routes.On(WsClientEvents::ArenaBattleLogChangeSync,
            Bind<&ArenaManager::ArenaBattleReportOneSync>(&Mgr));
  routes.On(WsClientEvents::ArenaRankSync, Bind<&ArenaMsgHandler::OnArenaRankResp>(this));
  routes.On(WsClientEvents::ArenaStageRankSync, Bind<&ArenaMsgHandler::OnArenaStageRankResp>(this));
}

// The manager keeps no copy of the page. A ranking screen has to be subscribed when the page
// arrives.
void ArenaMsgHandler::OnArenaRankResp(const pb::PvpRankResp& page) {
  core::Bus().Publish(EventArenaRank{page});
}

void ArenaMsgHandler::OnArenaStageRankResp(const pb::PvpRankResp& page) {
  core::Bus().Publish(EventArenaStageRank{page});
}

// Until the saved time is loaded, redDotTime is 0, and a defence log with any later time would
// count as new. The subscription lets lineup changes be sent again when the state has been
// received.
void ArenaManager::Init() {
  ManagerOf::Init();
  layouts.Persist("arena_layouts", [this](const auto& refused) { RollBack(refused); });
  core::Bus().Subscribe(Bind<&ArenaManager::OnStateReceived>(this));
  LoadRedDotStatus();
}

// The order matters: unconfirmed lineups are put back before SetOnDuty reads the defence, and the
// event comes last, so that subscribers find the complete new state.
void ArenaManager::ArenaSync(const pb::ArenaSync& message) {
  ArenaData.Id = message.periodid();
  ArenaData.Score = message.score();
  // Any state other than CanClaim becomes Locked, so that ArenaRankDialog requests the reward only
  // in that one state.
  ArenaData.RewardStatus =
      message.state() == CanClaim ? economy::RewardStatus::CanClaim : economy::RewardStatus::Locked;
  ArenaData.ActivityTime = progression::ActivityDataUtil::ToActivityTime(message.arenatimeinfo());
  ArenaData.StreakWinCnt = message.streakwincnt();
  ArenaData.TicketData = ToTicketData(message.ticketinfo());
  // Replaces all lineups. If the message omits a lineup, keeps the power of that lineup.
  ArenaLayoutData& known = ArenaData.LayoutData;
  known.DefenseMapID = message.matchmapid();
  known.LayoutData = {};
  for (const auto& [type, entry] : net::UniqueEntries(message.arenalayoutmap())) {
    const pb::ArenaLayoutInfo& layout = entry->value();
    const auto layoutType = static_cast<ArenaLayoutType>(type);
    known.LayoutData[layoutType] = {layout.athletelayout().begin(), layout.athletelayout().end()};
    known.LayoutPower[layoutType] = layout.layoutpower();
  }
  // Keeps lineup changes that the server has not confirmed yet. `line` now holds what the server
  // sent, `wanted` what the player chose last. If the server sent {1, 2, 3} and the player has
  // since chosen {3, 2, 1}, the player's choice replaces the server's whenever Reconcile returns
  // true. Otherwise the server's lineup stands.
  for (const std::int32_t type : layouts.GetThings()) {
    // Creates an empty lineup if the message omitted this type, so the comparison in isSent also
    // works then.
    Line& line = known.LayoutData[static_cast<ArenaLayoutType>(type)];
    // A copy, so that it stays valid whatever Reconcile does to the noted changes.
    const Line wanted = layouts.FindLast(type)->after;
    const auto isSent = [&](const Line& one) { return one == line; };
    const auto send = [type](const Line& one) { SendLayout(one, type); };
    if (layouts.Reconcile(isSent, send, type)) line = wanted;
  }
  // Has to follow the loop above, which may have replaced the server's defence with a newer one.
  SetOnDuty();
  ItemCountSync(ResType::ArenaScore, ArenaData.Score, true);
  ItemCountSync(ResType::ArenaTicket, ArenaData.TicketData.LeftCount, true);
  core::Bus().Publish(EventArenaUpdate{});
}

// Opens no dialog itself. The result waits in `settlement` until ShowChanges is called, and a
// further result before then replaces it. The event lets an open screen react at once.
void ArenaManager::ArenaSeasonSettlement(const pb::ArenaPeriodFinish& message) {
  settlement = {message.oldscore(), message.newscore(),
                RewardDataExt::ToRewardData(message.rwds())};
  core::Bus().Publish(EventArenaSettlement{*settlement});
}

void ArenaManager::ShowChanges() {
  // Empties `settlement` before the dialog opens, so a repeated call does not show the same season
  // twice.
  if (const auto ended = std::exchange(settlement, std::nullopt)) {
    core::Open<ArenaSeasonEndDialog>(ArenaSeasonEndDialogCtx{{}, *ended});
  }
  // The current score is the default. Without a stored score, both arguments are equal and
  // ShowScore opens nothing.
  ShowScore(core::CPlayerPrefs::GetInt(ScoreBefore, ArenaData.Score), ArenaData.Score);
}

// Deletes the stored score first, so that a later ShowChanges does not celebrate the same race
// again. Stages are compared by their starting score: with stages from 800 and 1000, going from
// 980 to 1010 opens the dialog, while going from 1010 to 1020, or back to 980, does not. A score
// without a stage also shows nothing.
void ArenaManager::ShowScore(std::int32_t before, std::int32_t after) {
  core::CPlayerPrefs::DeleteKey(ScoreBefore);
  const net::ArenaStageCfg *const old = ArenaUtil::GetStageByScore(before),
                                  *const reached = ArenaUtil::GetStageByScore(after);
  if (!old || !reached || old->Start >= reached->Start) return;
  core::Open<ArenaStagePromotionDialog>(
      ArenaStagePromotionDialogCtx{{},
                                   {.BeforePromTrophy = before,
                                    .AfterPromTrophy = after,
                                    .BeforePromCfg = *old,
                                    .AfterPromCfg = *reached,
                                    .UnlockResList = ArenaUtil::GetSeasonReward(after)}});
}

// The message carries no lineups, so only score and map change. It publishes the same event as the
// full sync, which makes an open ArenaRankDialog compare the score and reload its ranking.
void ArenaManager::ArenaDefenseResult(const pb::ArenaDefFinishChange& message) {
  ArenaData.Score = message.score();
  ArenaData.LayoutData.DefenseMapID = message.matchmapid();
  ItemCountSync(ResType::ArenaScore, ArenaData.Score, false);
  core::Bus().Publish(EventArenaUpdate{});
}

// Publishes the ticket event instead of EventArenaUpdate, which would make ArenaRankDialog set up
// its whole view again.
void ArenaManager::ArenaTicketChange(const pb::ArenaTicketChange& message) {
  ArenaData.TicketData = ToTicketData(message.ticketinfo());
  ItemCountSync(ResType::ArenaTicket, ArenaData.TicketData.LeftCount, false);
  core::Bus().Publish(EventArenaTicket{});
}

void ArenaManager::ArenaMatchListSync(const pb::ArenaMatchListSync& message) {
  // The list answers a pending refresh, so the wait ends before the new data is stored.
  Refreshing.End();
  // Assigning a new object also empties OpponentList, to which the loop below appends. The
  // server's count of refreshes replaces the one that OnRefresh lowered in advance.
  ArenaMatchData = {.RefreshLeftCount = message.refreshleftcnt(),
                    .RefreshTotalCount = message.refreshtotalcnt(),
                    .RefreshCost = RewardDataExt::ToRewardData(message.refreshcost())};
  for (const pb::ArenaMatchTeam& team : message.matchteamlist()) {
    // The reference is valid only until the next emplace_back, which may move the list.
    ArenaMatchOpponent& opponent = ArenaMatchData.OpponentList.emplace_back();
    opponent.UserInfo = net::Transfer::Adapt<net::LocalUser>(team.userinfo());
    opponent.DefenseMapID = team.matchmapid();
    opponent.Score = team.score();
    for (const pb::AthleteInfo& athlete : team.athletelist()) {
      opponent.AthleteLayout.push_back(roster::AthleteInfoExt::ToAthlete(athlete));
    }
  }
  core::Bus().Publish(EventArenaMatchList{});
}

// Leaves the manager's own state alone. The restore pipeline takes over the race from the
// converted room details.
void ArenaManager::GameRestore(const pb::MatchResultResp& message) {
  ArenaRestorePipeline::Offer(race::RoomDetailUtil::ToDetail(message));
}

void ArenaManager::ArenaBattleReportSync(const pb::BattleLogSync& message) {
  ArenaBattleReportData = {.Limit = message.limit()};
  for (const pb::BattleLogInfo& log : message.battleloglist()) {
    ArenaBattleReportData.PlayerDataList.push_back(ToReport(log));
  }
  const auto& logs = message.battleloglist();
  // Looks for the first log in which the player was attacked. With the types 1, 1, 2, 2, this is
  // the third. It is the newest if the server sends new logs first, the order that
  // ArenaBattleReportOneSync also keeps. Without such a log, the red dot stays as it is.
  const auto attack = std::ranges::find(logs, DefenceLog, &pb::BattleLogInfo::logtype);
  if (attack != logs.end()) UpdateRedDot(*attack);
  core::Bus().Publish(EventArenaBattleReport{});
}

void ArenaManager::ArenaBattleReportOneSync(const pb::BattleLogInfo& message) {
  auto& reports = ArenaBattleReportData.PlayerDataList;
  // The newest report has to be at the front, because DisableRedDot takes its time from there.
  reports.insert(reports.begin(), ToReport(message));
  const std::int32_t limit = ArenaBattleReportData.Limit;
  // A limit of 0 means no limit. As one report is added per call, removing one is enough: with a
  // limit of 20, the 21st pushes out the oldest.
  if (limit != 0 && std::ssize(reports) > limit) reports.pop_back();
  UpdateRedDot(message);
  core::Bus().Publish(EventArenaBattleReport{});
}

// `count` is the new total, not the difference.
void ArenaManager::ItemCountSync(ResType resType, std::int32_t count, bool sync) {
  core::Context::Services<economy::CurrencyManager>().SyncData(
      RewardDataExt::Create(resType, count), sync);
}

// Counts the elapsed part of the current period toward the next ticket, so that the ticket is not
// late.
void ArenaManager::ArenaTicketUpdate() {
  ArenaTicketData& tickets = ArenaData.TicketData;
  const std::int64_t elapsed = core::TimeKit::GetServerTime() - tickets.CalRecoverTime;
  // Stops before a full period has passed, or if the tickets are already at their maximum.
  if (elapsed < tickets.PerRecoverTime || tickets.LeftCount >= tickets.TotalCount) return;
  // A period of 0 passes the check above, so it must not reach the division.
  const std::int64_t count = tickets.PerRecoverTime > 0 ? elapsed / tickets.PerRecoverTime : 0;
  // Advances by whole periods only and keeps the remainder. With a period of 600 and 1500 elapsed,
  // 2 tickets are added, the time moves by 1200, and the other 300 count toward the third.
  tickets.CalRecoverTime += count * tickets.PerRecoverTime;
  // Adds and limits in 64 bits, so that a count from a long absence cannot overflow before it is
  // cut to TotalCount.
  tickets.LeftCount = static_cast<std::int32_t>(
      std::min<std::int64_t>(tickets.LeftCount + count, tickets.TotalCount));
  ItemCountSync(ResType::ArenaTicket, tickets.LeftCount, false);
  core::Bus().Publish(EventArenaTicket{});
}

void ArenaManager::LoadRedDotStatus() { redDotTime = core::CPlayerPrefs::GetInt(RedDotShow); }

// Sets the red dot for a new attack by another player. Compares the lower 32 bits of the times,
// because redDotTime has no more.
void ArenaManager::UpdateRedDot(const pb::BattleLogInfo& log) const {
  // The player's own attacks neither set nor clear the dot.
  if (log.logtype() != DefenceLog) return;
  // An equal time counts as seen: if redDotTime is 500, a log from 500 clears the dot and one from
  // 501 sets it.
  SetRedDotCount(redDotTime < static_cast<std::int32_t>(log.ts()) ? 1 : 0);
}

void ArenaManager::SetRedDotCount(std::int32_t count) {
  core::Context::Services<ui::RedDotManager>().SetInvoke(
      ui::RedDotConst::HomeEventsActivityArenaReport, count, false);
}

void ArenaManager::DisableRedDot() {
  const auto& reports = ArenaBattleReportData.PlayerDataList;
  // Narrows the time in the same way as UpdateRedDot, so that both stay comparable. Without
  // reports, the earlier time is kept and saved again.
  if (!reports.empty()) redDotTime = static_cast<std::int32_t>(reports.front().Time);
  SetRedDotCount(0);
  core::CPlayerPrefs::SetInt(RedDotShow, redDotTime);
}

void ArenaManager::GameStartReq(const std::string& opponentId,
                                std::vector<std::int32_t> battleAthlete,
                                std::vector<core::RewardData> selectItems) {
  // Has to happen before the race, whose result changes ArenaData.Score. Being in the preferences,
  // the old score also outlives a restart of the game.
  core::CPlayerPrefs::SetInt(ScoreBefore, ArenaData.Score);
  auto data = std::make_shared<ArenaGameData>();
  data->OpponentId = opponentId;
  data->BattleAthlete = std::move(battleAthlete);
  data->MatchType = race::MatchType::CloudMatchImmediately;
  data->SelectItems = std::move(selectItems);
  auto& flow = race::GameFlowManager::Instance();
  flow.Init(std::make_shared<ArenaPipeline>(), std::move(data));
  flow.GameStart();
}

// Keeps a strict order, because Note needs the old lineup as well as the new one. If `line` were
// assigned first, the old one would be lost and RollBack would have nothing to restore.
void ArenaManager::ArenaSaveLayoutReq(ArenaLayoutType layoutType,
                                      const std::vector<std::int32_t>& athIdList) {
  const auto type = static_cast<std::int32_t>(layoutType);
  Line& line = ArenaData.LayoutData.LayoutData[layoutType];
  SendLayout(athIdList, type);
  layouts.Note(line, athIdList, type);
  line = athIdList;
  SetOnDuty();
}

// Only sends, and changes no local state. It can therefore also serve to repeat a change that has
// been noted before. The order of the ids is the order of positions.
void ArenaManager::SendLayout(const Line& line, std::int32_t type) {
  pb::ArenaSaveLayoutReq request;
  request.set_layouttype(type);
  request.mutable_athleteids()->Add(line.begin(), line.end());
  WsClient::Instance().SendEvent(WsClientEvents::ArenaSaveLayout, request);
}

// Call after any change to the defence lineup. It passes the complete set of defenders, which is
// empty if there is no such lineup.
void ArenaManager::SetOnDuty() {
  engine::OrderedSet<std::int32_t> defenders;
  for (const std::int32_t id : ArenaData.LayoutData.LayoutData[ArenaLayoutType::Defense])
    defenders.insert(id);
  core::Context::Services<roster::Athlete>().SetOnDuty(roster::AthleteDuty::ArenaDefence,
                                                       std::move(defenders));
}

// The server has refused one of the changes in `refused`, but does not say which. If there are
// several, only undoes the last one, and sends the lineup from before it. If the server refuses
// that lineup, too, restores the lineup from before all changes.
void ArenaManager::RollBack(const net::OptimisticChanges<Line>::Changes& refused) {
  const auto type = static_cast<ArenaLayoutType>(refused.back().thing);
  // Suppose A was changed to B and then to C. The lineup first returns to A, then
  // ArenaSaveLayoutReq sends B and notes A as the state before it. If B is refused, too, it is the
  // only change in `refused`, and A remains. `refused` must not be empty.
  ArenaData.LayoutData.LayoutData[type] = refused.front().before;
  if (refused.size() > 1) return ArenaSaveLayoutReq(type, refused.back().before);
  // Needed only here, because ArenaSaveLayoutReq updates the duty itself.
  SetOnDuty();
}

// The caller has to start the wait in Refreshing. ArenaMatchListSync ends it.
void ArenaManager::ArenaRefreshMatchReq() {
  WsClient::Instance().SendEvent(WsClientEvents::ArenaRefreshMatchList);
}

// Returns the result of sending, so that ArenaRankDialog can try again later if the request did
// not go out.
bool ArenaManager::ArenaRewardClaimReq() {
  return WsClient::Instance().SendEvent(WsClientEvents::ArenaRewardClaim);
}

void ArenaManager::PullBattleLogReq() {
  WsClient::Instance().SendEvent(WsClientEvents::ArenaPullBattleLog);
}

void ArenaManager::ModuleEnter() {
  pb::ModuleEnterReq request;
  request.set_moduletype(static_cast<std::int32_t>(net::ModuleType::Arena));
  WsClient::Instance().SendEvent(WsClientEvents::ModuleEnter, request);
}

}  // namespace racer::modes
