/*
 * Keeps the player's skins and fashion items, marks those not yet viewed, and dresses athletes.
 * The message handler feeds item totals into the sets, and new items also get a red dot and an
 * entry in the player's preferences. A change of clothes is applied to the athlete at once,
 * uploaded, and noted in `changes` with the look before and after it. That record lets RollBack
 * undo a refused change, and lets OnStateReceived compare pending changes with the roster once the
 * server's state has arrived.
 */
#include "athletes/dress_up/athlete_dress_up.h"

#include <map>
#include <ranges>

#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "core/settings/player_prefs.h"
#include "engine/model/athlete_species.h"
#include "net/config/boot_config_manager.h"
#include "net/config/config_manager.h"
#include "net/config/config_type.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "roster/athletes/athlete.h"
#include "roster/model/dress_up_util.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::athletes {

using core::ResMainType;
using engine::Bind;
using roster::DressUpUtil;
using roster::FashionPartType;

namespace {

constexpr core::PlayerKey DressUpNew{"AthleteDressUpNew"};

// Sends everything that the athlete wears, not only what has changed.
void UploadDressData(const roster::AthleteInfo& athlete) {
  pb::AthleteWearClothesReq request;
  request.set_athleteid(athlete.Id);
  request.mutable_clothes()->Add(athlete.FashionSet.begin(), athlete.FashionSet.end());
  request.set_skinid(athlete.SkinId);
  net::WsClient::Instance().SendEvent(net::WsClientEvents::ClothesWear, request);
}

void TakeOffPart(roster::AthleteInfo& athlete, FashionPartType part) {
  // Works on a copy, because erasing from the set while iterating over it would disturb the loop.
  const std::vector<std::int32_t> worn(athlete.FashionSet.begin(), athlete.FashionSet.end());
  for (const std::int32_t itemId : worn) {
    if (DressUpUtil::FindPart(itemId) == part) athlete.FashionSet.erase(itemId);
  }
}

}  // namespace

RACER_PLAYER_SERVICE(AthleteDressUp);

void AthleteDressUpMsgHandler::AddListener() {
  core::Bus().Subscribe(Bind<&AthleteDressUpMsgHandler::OnConfigUpdated>(this));
  core::Bus().Subscribe(Bind<&AthleteDressUpMsgHandler::OnStateReceived>(this));
  for (const ResMainType type : {ResMainType::Fashion, ResMainType::Skin}) {
    routes.OnTotals(type, Bind<&AthleteDressUpMsgHandler::OnItems>(this));
  }
}

void AthleteDressUpMsgHandler::OnItems(const std::vector<core::RewardData>& items, bool sync) {
  for (const core::RewardData& item : items) {
    // Items count as old only when they come from a sync before the first state is complete. A
    // later sync, or a change outside a sync, marks unowned items as new. A total of zero or less
    // means that the item is gone.
    item.ItemCnt > 0 ? Mgr.AddItemById(item.ItemId, isKnown || !sync) : Mgr.RemoveItem(item.ItemId);
  }
}

void AthleteDressUpMsgHandler::OnStateReceived(const core::EventStateReceived&) {
  // Set only now, so that the items of the first sync are not announced as new.
  isKnown = true;
  Mgr.OnStateReceived();
}

void AthleteDressUpMsgHandler::OnConfigUpdated(const net::EventConfigUpdated& event) {
  // SetRedDot ignores items that it cannot place, so the dots are set again when the cosmetics
  // config changes.
  if (event.ModelName == net::ConfigType::CosmeticsCfg) Mgr.UpdateRedDot();
}

void AthleteDressUp::Init() {
  // Restores the unviewed items of earlier sessions. Nothing saved yet means an empty list.
  for (const int id : core::CPlayerPrefs::GetIntList(DressUpNew).value_or(std::vector<int>())) {
    NewItemSet.insert(id);
  }
  changes.Persist("athlete_clothes", [this](const Looks::Changes& refused) { RollBack(refused); });
  ManagerOf::Init();
}

void AthleteDressUp::AddItemById(std::int32_t itemId, bool isNew) {
  // The insertion comes first, so that an old item is still recorded as owned. It fails for an
  // item already owned, so a repeated total does not mark the item as new again.
  if (!ItemSet.insert(itemId) || !isNew) return;
  NewItemSet.insert(itemId);
  UpdateRedDot();
  UpdateNewStore();
  core::Bus().Publish(EventNewDressUpAdd{itemId});
}

void AthleteDressUp::RemoveItem(std::int32_t itemId) {
  if (ItemSet.erase(itemId) > 0) RemoveNewItem(itemId);
}

void AthleteDressUp::RemoveNewItem(std::int32_t itemId) {
  // The dot is cleared and the event published even if the item was not new. Only the write to the
  // preferences depends on a real change.
  SetRedDot(itemId, false);
  if (NewItemSet.erase(itemId) > 0) UpdateNewStore();
  core::Bus().Publish(EventNewDressUpDel{itemId});
}

void AthleteDressUp::UpdateRedDot() const {
  for (const std::int32_t itemId : NewItemSet) SetRedDot(itemId, true);
}

void AthleteDressUp::SetRedDot(std::int32_t itemId, bool active) {
  std::optional<FashionPartType> part = DressUpUtil::FindPart(itemId);
  // Skins have no fashion part, so they are recognized by their config and filed under None.
  if (!part && net::BootConfigManager::Cosmetics->SkinCfg.contains(itemId)) {
    part = FashionPartType::None;
  }
  if (!part) return;
  core::Context::Services<ui::RedDotManager>().SetInvoke(GetRedDotPath(*part, itemId),
                                                         active ? 1 : 0, false);
}

std::string AthleteDressUp::GetRedDotPath(FashionPartType part, std::int32_t itemId) {
  return fmt::format("{}.{}.{}", ui::RedDotConst::HomeFashionIconTab,
                     engine::TypeOf<FashionPartType>().print(&part), itemId);
}

void AthleteDressUp::UpdateNewStore() const {
  core::CPlayerPrefs::SetIntList(DressUpNew, {NewItemSet.begin(), NewItemSet.end()});
}

bool AthleteDressUp::NewDressUpRedDot(std::int32_t modelId) const {
  // A new fashion item counts for every species, but a skin only for the species it belongs to.
  return std::ranges::any_of(NewItemSet, [&](std::int32_t itemId) {
    const ResMainType type = core::RewardData{itemId, 1}.GetMainType();
    return type == ResMainType::Fashion ||
           (type == ResMainType::Skin && roster::SkinUtil::SkinToAnimal(itemId) == modelId);
  });
}

AthleteDressUp::Look AthleteDressUp::GetLook(const roster::AthleteInfo& athlete) {
  return {athlete.SkinId, athlete.FashionSet};
}

void AthleteDressUp::PutOn(const Look& look, roster::AthleteInfo& athlete) {
  athlete.SkinId = look.SkinId;
  athlete.FashionSet = look.FashionSet;
}

void AthleteDressUp::UploadChange(const roster::AthleteInfo& athlete, const Look& before) {
  // The upload carries the athlete's present look, so callers must alter the athlete first and
  // pass the look they saved before that.
  UploadDressData(athlete);
  changes.Note(before, GetLook(athlete), athlete.Id);
}

void AthleteDressUp::RollBack(const Looks::Changes& refused) {
  auto& roster = core::Context::Services<roster::Athlete>();
  std::map<std::int32_t, bool> asWanted;  // by athlete; false if the server has changed the look
  // Goes from the newest change to the oldest, so the look before the oldest one remains. If A to
  // B and B to C are refused, the athlete goes from C to B and then to A.
  for (const auto& change : refused | std::views::reverse) {
    const auto athlete = roster.Find(change.thing);
    if (!athlete) continue;
    const bool isAsWanted = GetLook(*athlete) == change.after;
    // try_emplace keeps the first result for each athlete, which is that of the newest change.
    // Older changes must not be judged by their own comparison, since the athlete's look is
    // altered during the loop.
    if (asWanted.try_emplace(athlete->Id, isAsWanted).first->second) PutOn(change.before, *athlete);
  }
  for (const auto& [id, isAsWanted] : asWanted) {
    // The server may have accepted some of several changes. Sends the look that the player sees
    // now, so that the server stores it.
    if (refused.size() > 1) UploadDressData(*roster.Find(id));
    // Raised once per athlete, after all of its changes are undone, so listeners never see a look
    // in between.
    roster.Listener.AthleteInfoChange.Raise(id);
  }
}

void AthleteDressUp::OnStateReceived() {
  auto& roster = core::Context::Services<roster::Athlete>();
  // Applies and sends a look without noting it, unlike UploadChange, so a repeated upload does not
  // become another pending change here.
  const auto dress = [&](const Look& wanted, std::int32_t id) {
    const auto athlete = roster.Find(id);
    if (!athlete) return;
    PutOn(wanted, *athlete);
    roster.Listener.AthleteInfoChange.Raise(id);
    UploadDressData(*athlete);
  };
  for (const std::int32_t id : changes.GetThings()) {
    const auto athlete = roster.Find(id);
    const auto isSent = [&](const Look& look) { return athlete && look == GetLook(*athlete); };
    // The server has stored the last change, or has not sent this athlete. ResendMissing() below
    // sends the change again if necessary.
    if (isSent(changes.FindLast(id)->after)) continue;
    // Reached only when the roster's look differs from the last change. The same test lets the
    // earlier looks be compared with the roster too.
    changes.Reconcile(
        isSent, [&](const Look& wanted) { dress(wanted, id); }, id);
  }
  changes.ResendMissing(dress);
}

void AthleteDressUp::UploadFashion(std::int32_t athleteId, FashionPartType part,
                                   std::int32_t itemId) {
  const auto athlete = core::Context::Services<roster::Athlete>().Find(athleteId);
  if (!athlete) return;
  // Must be copied before the clothes are touched, or a rollback would have nothing to return to.
  const Look before = GetLook(*athlete);
  // Emptying the part first keeps the new item from joining an old one there. For TakeOff, this is
  // the whole change.
  TakeOffPart(*athlete, part);
  if (itemId != TakeOff) athlete->FashionSet.insert(itemId);
  UploadChange(*athlete, before);
}

void AthleteDressUp::UploadSkin(std::int32_t athleteId, std::int32_t skinId) {
  const auto athlete = core::Context::Services<roster::Athlete>().Find(athleteId);
  if (!athlete) return;
  const Look before = GetLook(*athlete);
  // An athlete without a chosen skin stores 0, not the TakeOff value of -1.
  athlete->SkinId = skinId == TakeOff ? 0 : skinId;
  const auto* skin = DressUpUtil::GetSkinAsset(athlete->BasicInfo.ModelId, athlete->SkinId);
  if (skin) {
    // The skin's accessories replace what is worn on the same parts.
    for (const auto& [part, model] : skin->accessories) {
      TakeOffPart(*athlete, static_cast<FashionPartType>(part));
    }
  }
  UploadChange(*athlete, before);
}

}  // namespace racer::athletes
