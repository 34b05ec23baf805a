/*
 * Runs the waiting room: the player's own athlete stands in front, and the models of other players
 * come and go with the server's updates. Show moves the camera and then ShowLoading reveals the
 * panel, while MatchUpdate may already arrive, since the route is set in OnCreated. The entries of
 * matchAthleteDict tie a user to a place, a model and a tip. An entry is made before its model
 * exists, so RunBase stays null until the stage delivers the model, and code that uses it has to
 * allow for that.
 */
#include "modes/pvp/pvp_matching_panel.h"

#include "athletes/widgets/item_power.h"
#include "core/kits/collection_kit.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "net/account/login_helper.h"
#include "net/push/ws_client_events.h"
#include "race/units/head_widgets.h"
#include "roster/athletes/athlete.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/dress_up_util.h"
#include "roster/model/sub_scene_athlete.h"
#include "social/user/user_db.h"

namespace racer::modes {

using engine::Vector3;
using roster::SoldierRunBase;
using roster::SubSceneAthlete;

RACER_COMPONENT(PvpUnitTip);
RACER_COMPONENT(PvpMatchingPanel);

void PvpUnitTip::Setup(const pb::AthleteDisplayInfo& info, bool isSelf) {
  // Either the self tag or the name is visible, never both.
  selfTag->SetActive(isSelf);
  nameTag->GetObject().SetActive(!isSelf);
  nameTag->SetText(
      net::LocalUser{.UserID = info.userid(), .Nickname = info.name()}.GetDisplayName());
  powerTip->ShowPower(info.power() / core::GameConfig::INT_HUNDRED, info.powerlv(), 1);
}

void PvpMatchingPanel::OnCreated() {
  cancelBtnObj->SetActive(true);
  matchingPanel->SetActive(false);
  routes.On(net::WsClientEvents::PvPMatchPlayer,
            engine::Bind<&PvpMatchingPanel::MatchUpdate>(this));
}

void PvpMatchingPanel::OnDestroyed() {
  // The tips were instantiated by this panel, which therefore destroys them itself. The models are
  // left to the stage.
  for (const auto& [userId, athlete] : matchAthleteDict) {
    if (athlete.UnitTip) engine::Destroy(&athlete.UnitTip->GetObject());
  }
  routes.Clear();  // the destructor may only run after the next waiting room has opened
}

void PvpMatchingPanel::Show(const std::vector<std::string>& value,
                            const std::vector<core::RewardData>& selectItems) {
  // Shared by the camera move and the turn of the athlete, so that both take equally long.
  constexpr float MoveTime = 1;
  tips = value;
  selfSelectItems = selectItems;
  const auto stage = SubSceneAthlete::Instance();
  // Without a stage there is no camera move to wait for, so the panel appears at once.
  if (!stage) return ShowLoading();
  // The callback holds a Ref and tests it, because the panel may be gone by the time the move
  // ends.
  stage->CameraAnimationChangePos({0, 3, 14}, {13, 180, 0}, 3, MoveTime,
                                  [panel = engine::Ref(this)] {
                                    if (panel) panel->ShowLoading();
                                  });
  // Skips just the turn; the camera move and its callback are already under way.
  if (stage->RunBases.empty()) return;
  engine::Tween::LocalRotate(*stage->RunBases.front(), Vector3(0), MoveTime);
}

void PvpMatchingPanel::ShowLoading() {
  const std::string tip = core::CollectionKit::GetRandomValue(tips);
  // An empty key shows an empty text and is not looked up.
  tipText->SetText(tip.empty() ? "" : engine::Localise(tip));
  ShowSelfTip();
  matchingPanel->SetActive(true);
}

void PvpMatchingPanel::ShowSelfTip() {
  const auto stage = SubSceneAthlete::Instance();
  const auto& chosen = roster::AthleteSelected::MainSelectAthletes;
  if (!stage || stage->RunBases.empty() || chosen.empty()) return;
  const auto athlete = core::Context::Services<roster::Athlete>().Find(chosen.front());
  if (!athlete) return;
  // Item power counts in ten-thousandths, and the items' shares are added up before they are
  // applied. Two items of 1250 give 0.25, which raises a combat power of 1000 to 1250.
  float more = 0;
  for (const core::RewardData& item : selfSelectItems) {
    more += static_cast<float>(athletes::GetItemPower(item.ItemId)) / 10000;
  }
  const std::int32_t power = athlete->BasicInfo.CombatPower;
  // Creates the player's entry on the first call. Its Index stays 0, the place that FindFreePlace
  // never hands out.
  PvpMatchingAthlete& self = matchAthleteDict[net::LoginHelper::GetUserId()];
  if (const auto user = social::UserDB::GetSelfUserInfo())
    self.Info.set_name(user->GetDisplayName());
  self.Info.set_userid(net::LoginHelper::GetUserId());
  self.Info.set_power(power + static_cast<std::int32_t>(static_cast<float>(power) * more));
  self.Info.set_powerlv(athlete->BasicInfo.PowerLv);
  // The player's model is already on the stage and is not made by CreateAnimal. It must be set
  // before ShowUnitTip, which reads the head position from it.
  self.RunBase = stage->RunBases.front();
  ShowUnitTip(self);
}

void PvpMatchingPanel::MatchUpdate(const pb::PvpMatchRoomChangeResp& message) {
  loadText->SetText(fmt::format("{}/{}", message.athletecnt(), message.roomtotalcnt()));
  cancelBtnObj->SetActive(message.cancelstate() == 1);
  // Leavers go first, so that arrivals in the same message can take their places. The message is
  // read as the full list of players present.
  ClearCancelAthlete(message);
  CreateMatchedAthlete(message);
}

void PvpMatchingPanel::ClearCancelAthlete(const pb::PvpMatchRoomChangeResp& message) {
  const auto& here = message.athletedisplayinfo();
  // Collected first and erased afterwards, so that the map does not change while it is being
  // looped over.
  std::vector<std::string> gone;
  for (const auto& [userId, athlete] : matchAthleteDict) {
    const bool isHere =
        std::ranges::any_of(here, [&](const auto& info) { return info.userid() == userId; });
    // The player's own entry stays even if the message does not list it.
    if (!isHere && !net::LoginHelper::IsSelf(userId)) gone.push_back(userId);
  }
  for (const std::string& userId : gone) {
    // A copy, because the entry is erased before its tip and model are cleaned up.
    const PvpMatchingAthlete athlete = matchAthleteDict.at(userId);
    matchAthleteDict.erase(userId);
    if (athlete.UnitTip) engine::Destroy(&athlete.UnitTip->GetObject());
    const auto stage = SubSceneAthlete::Instance();
    // RunBase is null if the model is still on its way. The callback in CreateAnimal then clears
    // the model when it arrives, as the entry is gone.
    if (stage && athlete.RunBase) stage->ClearAthlete(*athlete.RunBase);
  }
}

void PvpMatchingPanel::CreateMatchedAthlete(const pb::PvpMatchRoomChangeResp& message) {
  for (const pb::AthleteDisplayInfo& info : message.athletedisplayinfo()) {
    const std::string& userId = info.userid();
    // Players already present keep their place and model, and their stored info is not updated.
    // The player's own athlete is handled by ShowSelfTip.
    if (matchAthleteDict.contains(userId) || net::LoginHelper::IsSelf(userId)) continue;
    const int place = FindFreePlace();
    PvpMatchingAthlete& athlete = matchAthleteDict[userId];
    athlete.Info = info;
    athlete.Index = place;
    CreateAnimal(athlete);
  }
}

void PvpMatchingPanel::CreateAnimal(const PvpMatchingAthlete& athlete) {
  const auto stage = SubSceneAthlete::Instance();
  if (!stage) return;
  roster::BigAnimalData look{
      .ModelId = athlete.Info.modelid(),
      .SkinId = athlete.Info.skinid(),
      .FashionDict = roster::DressUpUtil::ToFashionPart(athlete.Info.clothes())};
  for (const auto& trait : athlete.Info.traitmap()) look.TraitDict[trait.key()] = trait.value();
  // The callback captures the user id and not the entry, because the entry may be erased before
  // the model arrives; it looks the entry up again.
  stage->CreateAnimal(
      look, GetPlace(athlete.Index), SubSceneAthlete::AnimalContentLocalPos,
      [panel = engine::Ref(this), userId = athlete.Info.userid()](SoldierRunBase& model) {
        // Drops the model if the player has left in the meantime, or has come back and already has
        // another model.
        if (panel && panel->matchAthleteDict.contains(userId) &&
            !panel->matchAthleteDict.at(userId).RunBase) {
          PvpMatchingAthlete& arrived = panel->matchAthleteDict.at(userId);
          arrived.RunBase = &model;
          model.anim->Idle();
          panel->ShowUnitTip(arrived);
        } else if (const auto owner = SubSceneAthlete::Instance()) {
          owner->ClearAthlete(model);
        }
      });
}

void PvpMatchingPanel::ShowUnitTip(PvpMatchingAthlete& athlete) {
  // Made on the first call and reused later. RunBase must be set by then, as both callers do.
  if (!athlete.UnitTip) athlete.UnitTip = &engine::Instantiate(*athleteUnitTip);
  athlete.UnitTip->GetTransform().SetPosition(
      athlete.RunBase->headTop->GetTransform().GetPosition());
  athlete.UnitTip->Setup(athlete.Info, net::LoginHelper::IsSelf(athlete.Info.userid()));
}

int PvpMatchingPanel::FindFreePlace() const {
  // Starts behind the player's place 0. The lambda captures place by reference, so it tests the
  // raised number on each pass: with 0, 1 and 3 taken, the result is 2.
  int place = 1;
  const auto isTaken = [&](const auto& entry) { return entry.second.Index == place; };
  while (std::ranges::any_of(matchAthleteDict, isTaken)) ++place;
  return place;
}

// Returns the position of a place in a triangle, in which each row has one more place than the row
// before it.
Vector3 PvpMatchingPanel::GetPlace(int index) const {
  // Takes off whole rows until the rest fits into the current one. Index 4 becomes 3 after row 0
  // and 1 after row 1, which is the middle of the three places in row 2.
  int row = 0;
  for (; index > row; ++row) index -= row + 1;
  const auto rows = static_cast<float>(row), place = static_cast<float>(index);
  // Neighbours stand two spacings apart and each row begins one spacing farther left, which
  // centres the rows on firstPos.x. For index 4 the shifts cancel out: x is firstPos.x, and z is
  // firstPos.y minus two row spacings.
  return {firstPos.x - spacingX * rows + spacingX * 2 * place, 0, firstPos.y - spacingY * rows};
}

}  // namespace racer::modes
