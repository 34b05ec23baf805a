/*
 * Keeps the player's athletes by id and announces their changes. AthleteMsgHandler turns server
 * messages into updates of AthleteInfoDict and then raises a Listener signal or publishes on the
 * bus. The upgrade and rename methods only send a request, and the local data changes when a
 * message comes back. The main athlete, the new athletes and the badge locks are stored in
 * CPlayerPrefs, so they outlast the session.
 */
#include "athletes/roster/athlete.h"

#include "athletes/roster/athlete_utils.h"
#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "core/settings/player_prefs.h"
#include "economy/resources/res_display_handler.h"
#include "net/push/push_msg_controller.h"
#include "net/ws/ws_client.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::athletes {

using core::CPlayerPrefs;
using engine::Bind;
using net::WsClient;
using net::WsClientEvents;

namespace {

constexpr const char* MainAthleteKey = "main_athlete_key";
constexpr const char* NewAthleteKey = "NewAthlete";

std::string GetBadgeLockKey(std::int32_t id) { return fmt::format("athMedal.BadgeRefresh.{}", id); }

}  // namespace

RACER_PLAYER_SERVICE(Athlete);

void AthleteMsgHandler::AddListener() {
  routes.On(WsClientEvents::AthSync, Bind<&Athlete::SyncAthlete>(&Mgr));
  routes.On(WsClientEvents::AthChange, Bind<&AthleteMsgHandler::OnChange>(this));
  routes.On(WsClientEvents::AthUpStarResp, Bind<&AthleteMsgHandler::OnReplace>(this));
  // The Resp events carry athlete data to store, while the Result events are only passed on to the
  // bus.
  routes.On(WsClientEvents::AthUpStarResult,
            Bind<&AthleteMsgHandler::PublishResult<pb::AthleteUpgradeStarResp>>(this));
  routes.On(WsClientEvents::AthUpAttrResp, Bind<&AthleteMsgHandler::OnReplace>(this));
  routes.On(WsClientEvents::AthUpAttrResult,
            Bind<&AthleteMsgHandler::PublishResult<pb::AthleteUpgradeLvResp>>(this));
  routes.On(WsClientEvents::DelAthResp, Bind<&AthleteMsgHandler::OnDelete>(this));
  routes.On(WsClientEvents::AthRenameResp, Bind<&AthleteMsgHandler::OnReplace>(this));
  routes.On(WsClientEvents::AthBadgeRefreshResp, Bind<&AthleteMsgHandler::OnBadgeRefresh>(this));
}

// Goes through UpdateAthlete because the message may contain athletes that are not known yet. The
// red dot is checked once after the loop, since UpdateAthlete does not do it.
void AthleteMsgHandler::OnChange(const pb::AthleteInfoResp& message) {
  for (const auto& one : message.athleteinfo()) Mgr.UpdateAthlete(AthleteInfoExt::ToAthlete(one));
  Mgr.CheckAthleteListRedDot();
}

// Unlike UpdateAthlete, never marks an athlete as new and raises AthleteInfoChange even for an
// unknown id.
void AthleteMsgHandler::OnReplace(const pb::AthleteInfoResp& message) {
  for (const auto& one : message.athleteinfo()) {
    Mgr.AthleteInfoDict[one.id()] = AthleteInfoExt::ToAthlete(one);
    Mgr.Listener.AthleteInfoChange.Raise(one.id());
  }
}

void AthleteMsgHandler::OnBadgeRefresh(const pb::AthleteInfoResp& message) {
  for (const auto& one : message.athleteinfo()) {
    Mgr.AthleteInfoDict[one.id()] = AthleteInfoExt::ToAthlete(one);
    // A separate signal, so listeners of AthleteInfoChange, such as the wardrobe, are not
    // triggered by a badge refresh.
    Mgr.Listener.AthleteUpdateBadge.Raise(one.id());
  }
}

void AthleteMsgHandler::OnDelete(const pb::AthleteAnimalDelResp& message) {
  for (const std::int32_t id : message.athleteid()) Mgr.DeleteAthlete(id);
}

template <class Result>
void AthleteMsgHandler::PublishResult(const Result& message) {
  core::Bus().Publish(message);
}

void Athlete::Init() {
  // The saved state is read before the base Init runs. A missing list of new athletes counts as
  // empty.
  MainAthleteId = CPlayerPrefs::GetInt(MainAthleteKey);
  for (const int id : CPlayerPrefs::GetIntList(NewAthleteKey).value_or(std::vector<int>())) {
    NewAthlete.insert(id);
  }
  ManagerOf::Init();
}

// Merges the message into the dictionary: athletes it does not mention stay. Nobody is marked as
// new and no Listener signal is raised.
void Athlete::SyncAthlete(const pb::AthleteInfoResp& message) {
  for (const auto& one : message.athleteinfo()) {
    AthleteInfoDict[one.id()] = AthleteInfoExt::ToAthlete(one);
  }
  CheckAthleteListRedDot();
  // The saved main athlete may not be among the player's athletes, so the first entry takes over.
  // With no athletes at all, the saved id is left alone.
  if (!AthleteInfoDict.empty() && !AthleteInfoDict.contains(MainAthleteId)) {
    ChangeMainAthlete(AthleteInfoDict.begin()->first);
  }
}

void Athlete::UpdateAthlete(std::shared_ptr<AthleteInfo> athlete) {
  const std::int32_t id = athlete->Id;
  // Must be determined before the athlete is stored below, or nobody would ever count as new. The
  // signal comes last, so that listeners can already find the athlete.
  const bool isNew = !AthleteInfoDict.contains(id);
  if (isNew) {
    NewAthlete.insert(id);
    SaveNewAthleteList();
  }
  AthleteInfoDict[id] = std::move(athlete);
  (isNew ? Listener.AthleteAdded : Listener.AthleteInfoChange).Raise(id);
}

void Athlete::DeleteAthlete(std::int32_t id) {
  // Overwrites the locks saved under this id with an empty list.
  SaveBadgeRefreshLock(id, {});
  AthleteInfoDict.erase(id);
  RemoveNewAthlete(id);
  // A new main athlete is chosen before AthleteDeleted is raised, so listeners do not see the
  // deleted one as main while others remain. By then Find returns null for the id.
  if (id == MainAthleteId && !AthleteInfoDict.empty()) {
    ChangeMainAthlete(AthleteInfoDict.begin()->first);
  }
  Listener.AthleteDeleted.Raise(id);
}

// Messages replace the entry in the dictionary, so a pointer kept from an earlier call can hold
// outdated data. Look the athlete up again after a change.
std::shared_ptr<AthleteInfo> Athlete::Find(std::int32_t id) const {
  const auto found = AthleteInfoDict.find(id);
  return found == AthleteInfoDict.end() ? nullptr : found->second;
}

net::RarityType Athlete::GetAthleteRarity(std::int32_t id) const {
  const auto athlete = Find(id);
  return athlete ? economy::ResDisplayHandler::GetRarity(athlete->BasicInfo.ModelId)
                 : net::RarityType::None;
}

// Only the first skill counts. The result is null for an unknown athlete or one without skills.
const net::SkillLvInfo* Athlete::GetSkillLvInfo(std::int32_t id) const {
  const auto athlete = Find(id);
  if (!athlete || athlete->Skills.empty()) return nullptr;
  return AthleteUtils::GetSkillLvInfo(athlete->Skills[0].Id, athlete->Skills[0].Lv);
}

bool Athlete::UpgradableBySameAnimal(std::int32_t id) const {
  const auto athlete = Find(id);
  if (!athlete || AthleteUtils::ReachMaxStar(*athlete)) return false;
  const std::int32_t modelId = athlete->BasicInfo.ModelId;
  return std::any_of(AthleteInfoDict.begin(), AthleteInfoDict.end(), [&](const auto& other) {
    // The id test keeps an athlete from matching itself. If athletes 1 and 2 share a model, each
    // makes the other upgradable, unless it has reached its maximum star.
    return other.first != id && other.second->BasicInfo.ModelId == modelId;
  });
}

// Each athlete may be compared with all the others, so the work can grow with the square of their
// number. It stops at the first match.
bool Athlete::ReachUpgradeGuideCond() const {
  return std::any_of(AthleteInfoDict.begin(), AthleteInfoDict.end(),
                     [&](const auto& one) { return UpgradableBySameAnimal(one.first); });
}

// Does not check that the athlete exists, so callers must pass a valid id.
void Athlete::ChangeMainAthlete(std::int32_t id) {
  MainAthleteId = id;
  CPlayerPrefs::SetInt(MainAthleteKey, id);
}

void Athlete::RemoveNewAthlete(std::int32_t id) {
  // An athlete that was not new changes nothing, so the preferences are not written again.
  if (NewAthlete.erase(id) == 0) return;
  SaveNewAthleteList();
  CheckAthleteListRedDot();
}

// Shows whether there are new athletes, not how many: three still give 1.
void Athlete::CheckAthleteListRedDot() const {
  core::Context::Services<ui::RedDotManager>().SetInvoke(ui::RedDotConst::HomeAthletesList,
                                                         NewAthlete.empty() ? 0 : 1, false);
}

void Athlete::SaveNewAthleteList() const {
  CPlayerPrefs::SetIntList(NewAthleteKey, {NewAthlete.begin(), NewAthlete.end()});
}

void Athlete::UpgradeAthleteLv(std::int32_t id) const {
  pb::AthleteUpgradeLvReq request;
  request.set_athleteid(id);
  WsClient::Instance().SendEvent(WsClientEvents::AthUpAttrReq, request);
}

void Athlete::UpgradeAthleteStar(std::int32_t id,
                                 const std::vector<std::int32_t>& costAthletes) const {
  pb::AthleteUpgradeStarReq request;
  request.set_athleteid(id);
  // The consumed athletes are not removed here. They stay in AthleteInfoDict until a delete
  // message arrives.
  request.mutable_consumeathlete()->Add(costAthletes.begin(), costAthletes.end());
  WsClient::Instance().SendEvent(WsClientEvents::AthUpStarReq, request);
}

void Athlete::Rename(std::int32_t id, const std::string& name) const {
  pb::AthleteRenameReq request;
  request.set_athleteid(id);
  request.set_athletename(name);
  WsClient::Instance().SendEvent(WsClientEvents::AthRenameReq, request);
}

// An athlete with nothing saved gets an empty list, the same as one whose locks were cleared.
std::vector<int> Athlete::GetBadgeRefreshLock(std::int32_t id) {
  return CPlayerPrefs::GetIntList(GetBadgeLockKey(id)).value_or(std::vector<int>());
}

void Athlete::SaveBadgeRefreshLock(std::int32_t id, const std::vector<int>& locks) {
  CPlayerPrefs::SetIntList(GetBadgeLockKey(id), locks);
}

}  // namespace racer::athletes
