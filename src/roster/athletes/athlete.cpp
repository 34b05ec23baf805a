/*
 * Keeps the player's athletes in step with the server. AthleteMsgHandler routes push messages to
 * the roster, where a record is replaced as a whole in AthleteInfoDict; the star counts derived
 * from it are rebuilt after changes that can affect them. Requests only send: the roster changes
 * when the answer arrives. Until OnStateReceived sets isKnown, a sync fills the roster silently;
 * after that it reports differences. The ids in notResent, collected when the connection drops and
 * removed as records arrive, let RecoverLostStarUp work out a star-up whose result was lost.
 */
#include "roster/athletes/athlete.h"

#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "core/settings/player_prefs.h"
#include "engine/base/find_value.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "roster/athletes/athlete_utils.h"
#include "ui/items/res_display_handler.h"
#include "ui/items/reward_data_ext.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::roster {

using core::CPlayerPrefs;
using engine::Bind;
using net::WsClient;
using net::WsClientEvents;

namespace {

constexpr core::PlayerKey MainAthleteKey{"main_athlete_key"};
constexpr core::PlayerKey NewAthleteKey{"NewAthlete"};

// One key for each athlete: id 12 gives "athMedal.BadgeRefresh.12".
core::PrefKey GetBadgeLockKey(std::int32_t id) {
  return core::PlayerKey{fmt::format("athMedal.BadgeRefresh.{}", id)};
}

}  // namespace

RACER_PLAYER_SERVICE(Athlete);

// A star-up or level-up is answered by two messages: one with the athlete's new record, which is
// stored, and one with the outcome, which is published on the bus.
void AthleteMsgHandler::AddListener() {
  routes.On(WsClientEvents::AthSync, Bind<&Athlete::SyncAthlete>(&Mgr));
  routes.On(WsClientEvents::AthChange, Bind<&AthleteMsgHandler::OnChange>(this));
  routes.On(WsClientEvents::AthUpStarResp, Bind<&AthleteMsgHandler::OnStarUp>(this));
  routes.On(WsClientEvents::AthUpStarResult, Bind<&AthleteMsgHandler::OnStarUpResult>(this));
  routes.On(WsClientEvents::AthUpAttrResp, Bind<&AthleteMsgHandler::OnReplace>(this));
  routes.On(WsClientEvents::AthUpAttrResult, Bind<&AthleteMsgHandler::OnLevelUpResult>(this));
  routes.On(WsClientEvents::DelAthResp, Bind<&AthleteMsgHandler::OnDelete>(this));
  routes.On(WsClientEvents::AthRenameResp, Bind<&AthleteMsgHandler::OnReplace>(this));
  routes.On(WsClientEvents::AthBadgeRefreshResp, Bind<&AthleteMsgHandler::OnBadgeRefresh>(this));
  core::Bus().Subscribe(Bind<&Athlete::OnStateReceived>(&Mgr));
}

void AthleteMsgHandler::OnChange(const pb::AthleteInfoResp& message) {
  for (const auto& one : message.athleteinfo()) Mgr.UpdateAthlete(AthleteInfoExt::ToAthlete(one));
  Mgr.UpdateCombineStarData();
  Mgr.CheckAthleteListRedDot();
}

// Unlike OnChange, this never marks an athlete as new. It also leaves the star counts alone, which
// depend only on model and star, so OnStarUp rebuilds them itself.
void AthleteMsgHandler::OnReplace(const pb::AthleteInfoResp& message) {
  for (const auto& one : message.athleteinfo()) {
    Mgr.Keep(AthleteInfoExt::ToAthlete(one));
    Mgr.Listener.AthleteInfoChange.Raise(one.id());
  }
}

void AthleteMsgHandler::OnStarUp(const pb::AthleteInfoResp& message) {
  OnReplace(message);
  Mgr.UpdateCombineStarData();
}

void AthleteMsgHandler::OnBadgeRefresh(const pb::AthleteInfoResp& message) {
  for (const auto& one : message.athleteinfo()) {
    Mgr.Keep(AthleteInfoExt::ToAthlete(one));
    Mgr.Listener.AthleteUpdateBadge.Raise(one.id());
  }
  // Ended once, after all records of the message are stored.
  Mgr.BadgeRefresh.End();
}

void AthleteMsgHandler::OnDelete(const pb::AthleteAnimalDelResp& message) {
  for (const std::int32_t id : message.athleteid()) Mgr.DeleteAthlete(id);
  Mgr.UpdateCombineStarData();
}

// Ignores which athlete the server names, because there is only one star-up at a time.
void AthleteMsgHandler::OnStarUpResult(const pb::AthleteUpgradeStarResp& result) {
  // Read before Take gets the result. If no attempt is found, a substitute with only the id is
  // used: it names no partners, so EndStarUp deletes none.
  const auto before = Mgr.StarUp.FindBefore();
  if (!Mgr.StarUp.Take(result)) return;
  Mgr.EndStarUp(before.value_or(StarUpAttempt{.AthleteId = result.athleteid()}), result);
}

void AthleteMsgHandler::OnLevelUpResult(const pb::AthleteUpgradeLvResp& result) {
  core::Bus().Publish(result);
  Mgr.LevelUp.End();
}

Athlete::Athlete()
    : StarUp(WsClientEvents::AthUpStarReq,
             [this](const StarUpAttempt& before) { return RecoverLostStarUp(before); }) {}

// The saved main athlete is provisional, since the roster is still to come; SyncAthlete checks it
// against what has arrived.
void Athlete::Init() {
  MainAthleteId = CPlayerPrefs::GetInt(MainAthleteKey);
  for (const int id : CPlayerPrefs::GetIntList(NewAthleteKey).value_or(std::vector<int>())) {
    NewAthlete.insert(id);
  }
  ManagerOf::Init();
  WsClient::Instance().EventConnectionLost += Bind<&Athlete::OnConnectionLost>(this);
}

// The first sync after login raises no events. Later ones show what has changed while the
// connection was down.
void Athlete::SyncAthlete(const pb::AthleteInfoResp& message) {
  for (const auto& one : message.athleteinfo()) {
    // Fetched before the update replaces the entry, or the old and new badges could not be
    // compared.
    const auto before = Find(one.id());
    auto now = AthleteInfoExt::ToAthlete(one);
    const bool hasNewBadges = before && before->BadgeInfo.Badge != now->BadgeInfo.Badge;
    if (isKnown) {
      UpdateAthlete(std::move(now));
      if (hasNewBadges) Listener.AthleteUpdateBadge.Raise(one.id());
    } else {
      Keep(std::move(now));
    }
  }
  UpdateCombineStarData();
  CheckAthleteListRedDot();
  // Uses the first athlete until the athlete chosen by the player has arrived, perhaps in a later
  // part of the sync.
  const std::int32_t chosen = CPlayerPrefs::GetInt(MainAthleteKey);
  if (!AthleteInfoDict.empty())
    MainAthleteId = AthleteInfoDict.contains(chosen) ? chosen : AthleteInfoDict.begin()->first;
}

// Suspects every athlete held now; Keep clears the suspicion for each one that the server sends
// again.
void Athlete::OnConnectionLost() {
  for (const auto& [id, athlete] : AthleteInfoDict) notResent.insert(id);
}

void Athlete::OnStateReceived(const core::EventStateReceived&) {
  isKnown = true;
  // The sync is over, so the main athlete is now saved, even if it is only the first one.
  if (AthleteInfoDict.contains(MainAthleteId)) ChangeMainAthlete(MainAthleteId);
  // Removes marks of athletes that have left in the meantime or belong to another player on this
  // device.
  const std::vector<std::int32_t> marked(NewAthlete.begin(), NewAthlete.end());
  // Goes through a copy, because RemoveNewAthlete erases from the set.
  for (const std::int32_t id : marked) {
    if (!AthleteInfoDict.contains(id)) RemoveNewAthlete(id);
  }
}

// A star-up consumes its partners even if it fails. It has taken place if none of them was resent,
// and if the athlete has a new star or a partner is gone.
bool Athlete::RecoverLostStarUp(const StarUpAttempt& before) {
  // Example: the athlete had star 3 and partners 7 and 8. If it now has star 4 and neither partner
  // was resent, the star-up succeeded, even though both are still in the roster. If it was resent
  // with star 3, 7 is deleted and 8 was not resent, it failed. If 7 was resent, the answer is
  // false and nothing is reported.
  const auto athlete = Find(before.AthleteId);
  if (!athlete) return false;
  const auto isThere = [this](std::int32_t id) { return Find(id) && !notResent.contains(id); };
  const auto hasGone = [this](std::int32_t id) { return !Find(id); };
  // A partner counts as gone only when it has left the roster; merely not being resent is too weak
  // a sign of failure. The athlete itself must be resent, or its star could be out of date.
  const bool hasFailed = std::ranges::any_of(before.Partners, hasGone) && isThere(athlete->Id);
  const bool isOver = athlete->BasicInfo.Star > before.Star || hasFailed;
  if (!isOver || std::ranges::any_of(before.Partners, isThere)) return false;
  pb::AthleteUpgradeStarResp result;
  const auto report = [](pb::UpgradeStarChange& change, const auto& state) {
    change.set_star(state.Star);
    change.set_power(state.CombatPower);
    change.set_powerlv(state.PowerLv);
  };
  report(*result.mutable_oldinfo(), before);
  report(*result.mutable_newinfo(), athlete->BasicInfo);
  result.set_upgradestarres(athlete->BasicInfo.Star > before.Star);
  // Compensation belongs to a failure only, and an empty one is left out.
  if (!result.upgradestarres() && before.Compensation.ItemCnt > 0) {
    ui::RewardDataExt::ToReward({before.Compensation}, *result.mutable_compensation());
  }
  EndStarUp(before, std::move(result));
  return true;
}

// Both the server's result and a recovered one end here. Partners that a delete message has
// already removed are skipped by DeleteAthlete. The result is published last, when the roster and
// the star counts no longer contain the partners.
void Athlete::EndStarUp(const StarUpAttempt& before, pb::AthleteUpgradeStarResp result) {
  for (const std::int32_t id : before.Partners) DeleteAthlete(id);
  UpdateCombineStarData();
  result.set_athleteid(before.AthleteId);
  core::Bus().Publish(result);
}

void Athlete::Keep(std::shared_ptr<AthleteInfo> athlete) {
  notResent.erase(athlete->Id);
  // The key is still readable here: std::move is only a cast, and the pointer is emptied inside
  // the assignment, after the entry has been looked up.
  AthleteInfoDict[athlete->Id] = std::move(athlete);
}

// The id and isNew are taken first, as Keep consumes the pointer and adds the entry. The event
// comes last, so that a listener finds the new record. Callers refresh the red dot and the star
// counts once after their whole batch.
void Athlete::UpdateAthlete(std::shared_ptr<AthleteInfo> athlete) {
  const std::int32_t id = athlete->Id;
  const bool isNew = !AthleteInfoDict.contains(id);
  if (isNew) {
    NewAthlete.insert(id);
    SaveNewAthleteList();
  }
  Keep(std::move(athlete));
  (isNew ? Listener.AthleteAdded : Listener.AthleteInfoChange).Raise(id);
}

void Athlete::DeleteAthlete(std::int32_t id) {
  if (AthleteInfoDict.erase(id) == 0) return;  // already removed with the result of the star-up
  notResent.erase(id);
  SaveBadgeRefreshLock(id, {});
  RemoveNewAthlete(id);
  // The entry is already erased, so the first one left is a valid replacement. With an empty
  // roster there is none, and MainAthleteId keeps its value.
  if (id == MainAthleteId && !AthleteInfoDict.empty()) {
    ChangeMainAthlete(AthleteInfoDict.begin()->first);
  }
  Listener.AthleteDeleted.Raise(id);
}

std::shared_ptr<AthleteInfo> Athlete::Find(std::int32_t id) const {
  return engine::GetValue(AthleteInfoDict, id);
}

net::RarityType Athlete::GetAthleteRarity(std::int32_t id) const {
  const auto athlete = Find(id);
  return athlete ? ui::ResDisplayHandler::GetRarity(athlete->BasicInfo.ModelId)
                 : net::RarityType::None;
}

const net::SkillLvInfo* Athlete::GetSkillLvInfo(std::int32_t id) const {
  const auto athlete = Find(id);
  // Only the first skill counts; an unknown athlete or one without skills gives null.
  if (!athlete || athlete->Skills.empty()) return nullptr;
  return AthleteUtils::GetSkillLvInfo(athlete->Skills[0].Id, athlete->Skills[0].Lv);
}

// Relies on star counts that are up to date. They include the athlete itself, so one of its model
// at star 2 and another at star 3 add up to 2 and pass, while a single one gives 1 and does not.
bool Athlete::UpgradableBySameAnimal(std::int32_t id) const {
  const auto athlete = Find(id);
  if (!athlete || AthleteUtils::ReachMaxStar(*athlete)) return false;
  const auto* const counts = engine::FindValue(CombineStarDataDict, athlete->BasicInfo.ModelId);
  if (!counts) return false;
  std::int32_t count = 0;
  for (const auto& [star, athletes] : counts->StarDict) count += athletes;
  return count > 1;
}

bool Athlete::ReachUpgradeGuideCond() const {
  return std::ranges::any_of(AthleteInfoDict,
                             [&](const auto& one) { return UpgradableBySameAnimal(one.first); });
}

bool Athlete::IsOnDuty(AthleteDuty duty, std::int32_t id) const {
  const auto* const place = engine::FindValue(onDuty, duty);
  return place && place->contains(id);
}

void Athlete::ChangeMainAthlete(std::int32_t id) {
  MainAthleteId = id;
  CPlayerPrefs::SetInt(MainAthleteKey, id);
}

void Athlete::RemoveNewAthlete(std::int32_t id) {
  if (NewAthlete.erase(id) == 0) return;
  SaveNewAthleteList();
  CheckAthleteListRedDot();
}

// Rebuilds from nothing, so it must run after athletes are added, removed or given a star. Three
// athletes of one model with stars 1, 1 and 2 give the counts 2 for star 1 and 1 for star 2.
void Athlete::UpdateCombineStarData() {
  CombineStarDataDict.clear();
  for (const auto& [id, athlete] : AthleteInfoDict) {
    const AthleteBasicInfo& basic = athlete->BasicInfo;
    AthleteCombineStarData& counts = CombineStarDataDict[basic.ModelId];
    counts.ModelId = basic.ModelId;
    ++counts.StarDict[basic.Star];
  }
}

void Athlete::CheckAthleteListRedDot() const {
  core::Context::Services<ui::RedDotManager>().SetInvoke(
      ui::RedDotConst::HomeAthletesList, static_cast<int>(NewAthlete.size()), false);
}

void Athlete::SaveNewAthleteList() const {
  CPlayerPrefs::SetIntList(NewAthleteKey, {NewAthlete.begin(), NewAthlete.end()});
}

bool Athlete::UpgradeAthleteLv(std::int32_t id) const {
  pb::AthleteUpgradeLvReq request;
  request.set_athleteid(id);
  return WsClient::Instance().SendEvent(WsClientEvents::AthUpAttrReq, request);
}

// The partners stay in the roster after sending; they leave it with the result or with a delete
// message.
bool Athlete::UpgradeAthleteStar(std::int32_t id,
                                 const std::vector<std::int32_t>& costAthletes) const {
  pb::AthleteUpgradeStarReq request;
  request.set_athleteid(id);
  request.mutable_consumeathlete()->Add(costAthletes.begin(), costAthletes.end());
  return WsClient::Instance().SendEvent(WsClientEvents::AthUpStarReq, request);
}

bool Athlete::Rename(std::int32_t id, const std::string& name) const {
  pb::AthleteRenameReq request;
  request.set_athleteid(id);
  request.set_athletename(name);
  return WsClient::Instance().SendEvent(WsClientEvents::AthRenameReq, request);
}

// Empty when nothing was saved, and also after DeleteAthlete, which stores an empty list.
std::vector<int> Athlete::GetBadgeRefreshLock(std::int32_t id) {
  return CPlayerPrefs::GetIntList(GetBadgeLockKey(id)).value_or(std::vector<int>());
}

void Athlete::SaveBadgeRefreshLock(std::int32_t id, const std::vector<int>& locks) {
  CPlayerPrefs::SetIntList(GetBadgeLockKey(id), locks);
}

}  // namespace racer::roster
