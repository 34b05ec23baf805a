/*
 * Keeps the player's home in step between memory, the device and the server, and runs visits,
 * likes and mini-game scores. A change is made in HubData first; the matching Save method then
 * sends it, stores it and notes the homes before and after it in changes. Pushes from the server
 * arrive in LayoutSync, which keeps or replaces the home, and refusals arrive in RollBack. The
 * copy in known links these paths: it has to equal HubData whenever a new change begins. A visit
 * runs from LoadOtherLayout to OtherLayoutResp and leaves HubData untouched.
 */
#include "home/hub/hub_manager.h"

#include "core/events/event_bus.h"
#include "core/loading/transitions.h"
#include "core/services/player_services.h"
#include "economy/resources/res_anim_handler.h"
#include "engine/base/find_value.h"
#include "home/hub/hub_scene_record_util.h"
#include "home/visits/visits_screens.h"
#include "net/push/map_entries.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "roster/athletes/athlete.h"
#include "social/user/user_mgr.h"
#include "ui/items/reward_data_ext.h"

namespace racer::home {

using core::TransitionFade;
using engine::Bind;
using net::WsClient;
using net::WsClientEvents;

RACER_PLAYER_SERVICE(HubManager);

namespace {

void AddPlay(const HubAthletePlayState& state, pb::AthletePlayStateEntry& entry) {
  entry.set_key(state.AthleteId);
  entry.mutable_value()->set_interactid(state.InteractId);
  entry.mutable_value()->set_playindex(state.PlayIndex);
}

void AddState(std::int32_t id, std::int32_t state, pb::InteractUnitState& unit) {
  unit.set_id(id);
  unit.set_state(state);
}

// ToPos shortens the position to hundredths, while the device keeps it in full. CompareData allows
// for the difference.
void AddPos(std::int32_t id, engine::Vector3 position, pb::InteractUnit& unit) {
  unit.set_id(id);
  *unit.mutable_pos() = HubDataUtil::ToPos(position);
}

}  // namespace

void HubMsgHandler::AddListener() {
  routes.On(WsClientEvents::HubLayoutSync, Bind<&HubManager::LayoutSync>(&Mgr));
  routes.On(WsClientEvents::HubOtherLayoutSync, Bind<&HubManager::OtherLayoutResp>(&Mgr));
  routes.On(WsClientEvents::HubStrangerSync, Bind<&HubManager::StrangerListResp>(&Mgr));
  routes.On(WsClientEvents::HubGameSync, Bind<&HubManager::MiniGameRecordSync>(&Mgr));
  routes.OnGrant(net::ItemChangeType::HubGameStageReward,
                 Bind<&HubMsgHandler::GameStageChange>(this));
}

// Shows the reward, even if it arrives after the game. A running game also lists it in its summary.
void HubMsgHandler::GameStageChange(const pb::ItemChangeResp& message) {
  core::Bus().Publish(GameStageReward{message});
  economy::ResAnimHandler::ShowAnim(ui::RewardDataExt::ToRewardData(message.changes()),
                                    message.resourceanimationtype());
}

void HubManager::Init() {
  ManagerOf::Init();
  core::Bus().Subscribe(Bind<&HubManager::OnVisitHome>(this));
  core::Bus().Subscribe(Bind<&HubManager::OnStateReceived>(this));
  results.Persist(WsClientEvents::HubGameFinish, Bind<&HubManager::Expect>(this));
  likes.Persist("hub_likes");
  changes.Persist(
      "hub_changes",
      [this](const net::OptimisticChanges<home::HubData>::Changes& refused) { RollBack(refused); });
  HubSceneRecordUtil::LoadLocalData(*HubData);
  // If the server has not acknowledged all changes yet, uses the home after the last one. The
  // stored home may be missing, because ResetHub deletes it.
  if (!changes.Get().empty()) *HubData = changes.Get().back().after;
  // The first RecordChange takes its "before" from here. With an empty home in known, refusing
  // that change would empty the player's home.
  known = *HubData;
}

// Hides the TransitionFade of a pending visit, because it would stay after a logout.
void HubManager::Dispose() {
  if (const auto cover = TransitionFade::Instance(); cover && visit.End()) cover->Hide();
  ManagerOf::Dispose();
}

// Callers change HubData before they call this, so known still holds the previous home. If the
// lamp goes from 0 to 1, before has 0, and known has 1 afterwards, ready for the next change.
void HubManager::RecordChange() {
  const home::HubData before = std::exchange(known, *HubData);
  changes.Note(before, known);
}

// Does nothing during a visit, because the home is shown at the end of the visit.
void HubManager::ShowHome() {
  if (!core::IsOpen<VisitorHomeInfoDialog>()) core::Bus().Publish(EventHubReload{HubData});
}

void HubManager::SaveAthlete(const engine::OrderedSet<std::int32_t>& athIdSet) {
  pb::HomeAthleteLayoutSaveReq request;
  for (const std::int32_t id : athIdSet) request.add_athletelayoutlist(id);
  WsClient::Instance().SendEvent(WsClientEvents::HubSaveAthlete, request);
  // Unlike the other Save methods, this one changes HubData itself. It has to happen before
  // RecordChange, SaveLocalAthlete and SetOnDuty, which all read the new athletes from HubData.
  HubSceneRecordUtil::SetAthLayoutData(*HubData, athIdSet);
  RecordChange();
  HubSceneRecordUtil::SaveLocalAthlete(*HubData);
  SetOnDuty();
  core::Bus().Publish(EventHubReload{HubData});
}

// The request is built from state, but the device copy and the noted change come from HubData, so
// both must already agree. An InteractId of 0 reports that the athlete has left the furniture.
void HubManager::SaveAthletePlay(const HubAthletePlayState& state) {
  pb::HomeUpdateAthleteStateReq request;
  AddPlay(state, *request.add_statemap());
  WsClient::Instance().SendEvent(WsClientEvents::HubSaveAthletePlay, request);
  HubSceneRecordUtil::SaveLocalAthletePlay(*HubData);
  RecordChange();
}

void HubManager::SaveInteractState(std::int32_t interactId, std::int32_t state) {
  pb::HomeInteractStateSaveReq request;
  AddState(interactId, state, *request.add_interactstatelist());
  WsClient::Instance().SendEvent(WsClientEvents::HubSaveInteractState, request);
  HubSceneRecordUtil::SaveLocalInteractState(*HubData);
  RecordChange();
}

// Sends the one piece that moved, but rewrites the stored positions of all moved furniture,
// because they share one key.
void HubManager::SaveInteractPos(std::int32_t interactId, engine::Vector3 position) {
  pb::HomeInteractLayoutSaveReq request;
  AddPos(interactId, position, *request.add_interactunitlist());
  WsClient::Instance().SendEvent(WsClientEvents::HubSaveInteractPos, request);
  HubSceneRecordUtil::SaveLocalInteractPos(*HubData);
  RecordChange();
}

// Sends the home as it is now, without storing it or noting a change. Callers that have just
// replaced HubData must do so before calling this.
void HubManager::SaveAllData() {
  pb::HomeSaveAllLayoutReq request;
  for (const std::int32_t id : HubData->AthleteLayout) request.add_athletelayoutlist(id);
  for (const auto& [id, play] : HubData->AthletePlayDict) AddPlay(play, *request.add_statemap());
  for (const auto& [id, state] : HubData->InteractStateDict) {
    AddState(id, state, *request.add_interactstatelist());
  }
  for (const auto& [id, position] : HubData->InteractPosDict) {
    AddPos(id, position, *request.add_interactunitlist());
  }
  WsClient::Instance().SendEvent(WsClientEvents::HubSaveAll, request);
}

void HubManager::ResetHub() {
  WsClient::Instance().SendEvent(WsClientEvents::HubResetLayout);
  // Clears the furniture states as well as plays and positions. The athletes stay, so their duty
  // needs no update.
  HubDataUtil::ClearStateData(*HubData);
  RecordChange();
  HubSceneRecordUtil::DeleteLocalData();
  core::Bus().Publish(EventHubReload{HubData});
}

// A home that is still stored in the old format was never sent to the server. Sends it, and ignores
// the home that the server has sent.
void HubManager::LayoutSync(const pb::HomeSelfLayout& message) {
  // The home has three possible fates here: an old-format home is sent, a home that Reconcile
  // accounts for through pending changes is kept, and otherwise the server's home replaces one
  // that differs. An equal home is neither stored nor shown again.
  const auto isSent = [&](const home::HubData& home) {
    return HubDataUtil::CompareData(home, message);
  };
  // Ignores its argument, because SaveAllData sends the current home, which already contains the
  // later changes.
  const auto resend = [this](const home::HubData&) { SaveAllData(); };
  if (HubSceneRecordUtil::ExistLocalDataOld()) {
    // Init has loaded the old format into HubData, so this sends that home. The old keys go last:
    // if the app stops before that, the next start finds them and repeats the transfer instead of
    // losing the home.
    SaveAllData();
    HubSceneRecordUtil::SaveLocalData(*HubData);
    HubSceneRecordUtil::DeleteLocalDataOld();
  } else if (!changes.Reconcile(isSent, resend) && !isSent(*HubData)) {
    HubDataUtil::ParseData(*HubData, message);
    HubSceneRecordUtil::SaveLocalData(*HubData);
    ShowHome();
  }
  // Needed after all branches, so that the next change is noted against the home that resulted
  // from this push.
  known = *HubData;
  SetOnDuty();
}

// Hands over the complete set of athletes, so it has to follow whatever replaces AthleteLayout:
// SaveAthlete, LayoutSync and RollBack.
void HubManager::SetOnDuty() const {
  core::Context::Services<roster::Athlete>().SetOnDuty(roster::AthleteDuty::Home,
                                                       HubData->AthleteLayout);
}

void HubManager::RollBack(const net::OptimisticChanges<home::HubData>::Changes& refused) {
  // The first refused change holds the home before all of them: if A to B and B to C are refused,
  // the home returns to A. Assigns to the object, not the pointer, so views keep their shared
  // home.
  known = *HubData = refused.front().before;
  // With several changes, sends the restored home as a whole, so that the server ends up with it
  // too. This must come after the assignment above, since SaveAllData reads HubData.
  if (refused.size() > 1) SaveAllData();
  HubSceneRecordUtil::SaveLocalData(*HubData);
  SetOnDuty();
  ShowHome();
}

void HubManager::Like(const std::string& userId, bool isLiked) {
  SendLike(userId, isLiked);
  // A like is noted as a change from false to true, an unlike as one from true to false, under the
  // ID of the home's owner.
  likes.Note(!isLiked, isLiked, userId);
}

void HubManager::SendLike(const std::string& userId, bool isLiked) {
  (isLiked ? social::UserMgr::PraiseUser : social::UserMgr::UnPraiseUser)(userId);
}

void HubManager::OnStateReceived(const core::EventStateReceived&) {
  // Sends the whole current home for a missing change, whereas a missing like is repeated for its
  // own user.
  changes.ResendMissing([this](const home::HubData&, int) { SaveAllData(); });
  likes.ResendMissing([](bool isLiked, const std::string& userId) { SendLike(userId, isLiked); });
}

void HubManager::LoadOtherLayout(const std::string& userId) {
  const auto fade = TransitionFade::Instance();
  // A second request during a visit is dropped, so host keeps naming the player whose home is
  // awaited.
  if (!fade || visit.IsUnderWay()) return;
  fade->Show();
  host = userId;
  pb::HomeOtherLayoutReq request;
  request.set_userid(userId);
  WsClient::Instance().SendEvent(WsClientEvents::HubOtherLayout, request);
  // Looks up the fade again, because it may be gone when the callback runs. Once the visit has
  // ended, OtherLayoutResp drops an answer that still arrives.
  visit.Begin(*fade, WsClientEvents::HubOtherLayout, [this] {
    visit.End();
    if (const auto cover = TransitionFade::Instance()) cover->Hide();
  });
  fade->OfferCancel([this] {
    visit.End();
    TransitionFade::Instance()->Hide();
  });
}

// Compares the user first, so an answer about a different player returns before visit.End() and
// leaves the pending visit running.
void HubManager::OtherLayoutResp(const pb::HomeOtherLayout& message) {
  // Ignores the answer if the player has canceled the visit.
  if (message.userinfo().userid() != host || !visit.End()) return;
  // Converts the message now, since the callback may run after it is gone. The room and the dialog
  // share the resulting guest.
  TransitionFade::Instance()->Hide([guest = HubDataUtil::ToHubDataGuest(message)] {
    core::Bus().Publish(EventHubReload{guest});
    core::OpenOnce<VisitorHomeInfoDialog>(VisitorHomeCtx{{}, guest});
  });
}

void HubManager::StrangerListReq() { WsClient::Instance().SendEvent(WsClientEvents::HubStranger); }

void HubManager::StrangerListRefreshReq() {
  WsClient::Instance().SendEvent(WsClientEvents::HubStrangerRefresh);
}

void HubManager::StrangerListResp(const pb::HomeStrangerList& message) {
  core::Bus().Publish(message);
}

bool HubManager::RecordMiniGame(GameModel gameModel, std::int32_t addScore, std::int32_t totalScore,
                                bool isFinish) {
  pb::HomeGameFinishReq request;
  request.set_gameid(static_cast<std::int32_t>(gameModel));
  request.set_score(addScore);
  request.set_totalscore(totalScore);
  request.set_isfinish(isFinish ? 1 : 0);
  if (!isFinish) return WsClient::Instance().SendEvent(WsClientEvents::HubGameFinish, request);
  // A game without a record starts at 0 here, so any positive total counts as a record.
  const bool isRecord = totalScore > MiniGameRecord[request.gameid()];
  // Only a new record can be confirmed through MiniGameRecord. With a record of 50, a result of 30
  // would pass the test in Expect at once, before the server had received it.
  return results.Send(WsClientEvents::HubGameFinish, request,
                      isRecord ? Expect(request) : net::ReliableRequests::Outcome());
}

// Raises ownBest at once, so GetBestScore shows the new score without waiting. For a report of 80
// and a record of 50, the condition turns true when a push brings 80 or more.
net::ReliableRequests::Outcome HubManager::Expect(const pb::HomeGameFinishReq& report) {
  std::int32_t& best = ownBest[report.gameid()];
  best = std::max(best, report.totalscore());
  return {[this, report] { return MiniGameRecord[report.gameid()] >= report.totalscore(); }};
}

std::int32_t HubManager::GetBestScore(GameModel gameModel) const {
  const int game = static_cast<int>(gameModel);
  return std::max(engine::GetValue(MiniGameRecord, game), engine::GetValue(ownBest, game));
}

void HubManager::MiniGameRecordSync(const pb::HomeGameRecordSync& message) {
  for (const auto& [game, entry] : net::UniqueEntries(message.gamerecord())) {
    std::int32_t& record = MiniGameRecord[game];
    // Compares with the old record, so it must run before the assignment below. If the record
    // falls from 80 to 0, an ownBest of 80 left in place would keep GetBestScore at 80.
    if (entry->value() < record) ownBest.erase(game);  // the server has reset the scores
    record = entry->value();
  }
}

}  // namespace racer::home
