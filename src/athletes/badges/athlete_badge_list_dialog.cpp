/*
 * Shows an athlete's badge slots and lets the player pay to reroll the badges that are not kept.
 * The panel turns the athlete's data into slot states and hands them to pooled rows. Rows report
 * back through two callbacks: a changed lock updates the price, and a finished animation counts
 * towards releasing the button. A click sends the places to reroll and locks the button; the
 * result comes back as a badge update, which the rows animate. The choice of kept badges lives in
 * the rows and is saved when the panel is destroyed.
 */
#include "athletes/badges/athlete_badge_list_dialog.h"

#include "athletes/badges/athlete_badge_panel.h"
#include "athletes/badges/badge_config.h"
#include "athletes/widgets/missing_res.h"
#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/kits/string_kit.h"
#include "core/services/context.h"
#include "economy/resources/resource_cost_tips.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/effects/particle_system.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/shape.h"
#include "net/push/refusals.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"
#include "ui/items/res_display_handler.h"
#include "ui/widgets/animated_button.h"

namespace racer::athletes {

using core::AudioConstant;
using core::AudioController;
using economy::ResHandler;
using engine::Ease;
using engine::Localise;
using engine::Tween;
using roster::Athlete;

RACER_COMPONENT(AthleteBadgeListItem);
RACER_COMPONENT(AthleteBadgeListPanel);
RACER_COMPONENT(AthleteBadgeListDialog);

namespace {

// Badges below this rarity flip into view, the others get the flash. It is also the rarity of the
// first entry in lightParticle.
constexpr std::int32_t RareFrom = 3;

// An id without an entry, such as that of an empty slot, has rarity 0 and therefore never gets the
// flash.
std::int32_t GetRarity(std::int32_t badgeId) {
  const auto* const badge = engine::FindValue(GetBadges().BadgeCfg, badgeId);
  return badge ? badge->Rarity : 0;
}

}  // namespace

void AthleteBadgeListItem::Setup(const BadgeItemState& value) {
  data = value;
  normalContent->SetActive(data.HasBadge());
  unlockContent->SetActive(data.BadgeId == AthleteBadgeItem::Free);
  lockStar->SetActive(data.BadgeId == AthleteBadgeItem::Locked);
  // LockState selects a style only for a slot with a badge; empty and locked slots use style 0.
  bg->SetStyle(bgSprits.at(data.HasBadge() ? data.LockState : 0));
  if (data.HasBadge()) ShowBadge();
  if (data.BadgeId == AthleteBadgeItem::Locked) ShowLocked();
}

void AthleteBadgeListItem::ShowBadge() {
  medalImg->ShowBadge(data.BadgeId);
  const std::string rank =
      Localise(fmt::format("label_passive_rarity_{}", GetRarity(data.BadgeId)));
  // The thousands of the id select the name: 3002 / 1000 gives 3, so the key ends in 3. The
  // rarity's label is filled into that name.
  nameText->SetText(Localise(fmt::format("label_passive_type_{}", data.BadgeId / 1000), rank));
  desc->SetText(Localise(fmt::format("label_passive_des_{}", data.BadgeId)));
  free->SetActive(data.LockState == 0);
  kept->SetActive(data.LockState != 0);
}

void AthleteBadgeListItem::ShowLocked() {
  // Index starts at 0 but places are counted from 1, so the slot with index 2 asks for place 3.
  const std::int32_t star = roster::AthleteUtils::GetStarOfBadgePlace(data.Index + 1);
  stars->SetText(roster::AthleteUtils::GetStars(star));
  // A place without a star requirement to show is hidden altogether.
  if (star == 0) GetObject().SetActive(false);
}

void AthleteBadgeListItem::ChangeLock() {
  BadgeItemState changed = data;
  // Swaps 0 and 1.
  changed.LockState = 1 - changed.LockState;
  Setup(changed);
  // Must come after Setup, because the panel computes the price from the states that the rows
  // hold.
  if (lockChange) lockChange();
}

void AthleteBadgeListItem::Upgrade(const BadgeItemState& value) {
  // Shows a changed lock at once. The panel does not count such rows, so none of them may report
  // to aniOk.
  if (value.BadgeId == data.BadgeId) return Setup(value);
  aniTween.Kill(true);
  // Ids below 0 are not counted by the panel either, so they must not start an animation that
  // reports its end.
  if (value.BadgeId < 0) return;
  const std::int32_t rarity = GetRarity(value.BadgeId);
  rarity < RareFrom ? FlipAnim(value) : RareAnim(value, rarity);
}

void AthleteBadgeListItem::FlipAnim(const BadgeItemState& value) {
  constexpr float HalfTurn = 0.25f;
  // The contents are replaced when the width is 0, so the change itself is not seen. The whole
  // flip takes half a second. OnDestroyed kills the tween, because its callbacks use this row.
  aniTween = engine::Sequence(*this)
                 .Append(Tween::ScaleX(*content, 0, HalfTurn))
                 .AppendCallback([this, value] { Setup(value); })
                 .Append(Tween::ScaleX(*content, 1, HalfTurn))
                 .OnComplete([this] { aniOk(data.Index); });
}

// A flash closes in on the slot and shakes it. Then the badge appears out of the light.
void AthleteBadgeListItem::RareAnim(const BadgeItemState& value, std::int32_t rarity) {
  // The light starts while the flash is still closing in, which takes 0.6 seconds. The badge is
  // fully visible at 0.4 + 1.8 = 2.2 seconds.
  constexpr float LightStart = 0.4f, LightTime = 1.8f;
  // The new badge can be set at once, because its group is made transparent below and fades in
  // later.
  Setup(value);
  // Rarity 3 uses entry 0 and rarity 4 entry 1; higher ones share the last entry. The list needs
  // at least one entry, and Upgrade ensures that the rarity is not below 3.
  const auto light =
      lightParticle.at(std::min<std::size_t>(rarity - RareFrom, lightParticle.size() - 1));
  shankImg->SetAlpha(0);
  shankImg->GetTransform().SetLocalScale(1.3f);
  medalGroup->SetAlpha(0);
  aniTween = engine::Sequence(*this)
                 .Append(Tween::Scale(*shankImg, 1, 0.6f).SetEase(Ease::InElastic))
                 .Join(Tween::Fade(*shankImg, 1, 0.3f))
                 .AppendCallback([this] { Shake(); })
                 .Append(Tween::Fade(*shankImg, 0, 0.3f))
                 .Join(Tween::Scale(*shankImg, 1.1f, 0.3f))
                 .InsertCallback(LightStart, [light] { light->Restart(); })
                 .Insert(LightStart, Tween::Fade(*medalGroup, 1, LightTime))
                 .OnComplete([this] { aniOk(data.Index); });
}

// Runs beside the sequence, which goes on to fade the flash while the content shakes.
void AthleteBadgeListItem::Shake() { Tween::ShakePosition(*content, {15, 10, 0}, 0.5f, 14); }

void AthleteBadgeListPanel::OnCreated() {
  // Both handlers can be called before Setup has chosen an athlete. OnUpdateBadge then finds a
  // different id, and UpdateCost returns because there are no items.
  core::Context::Services<Athlete>().Listener.AthleteUpdateBadge +=
      engine::Bind<&AthleteBadgeListPanel::OnUpdateBadge>(this);
  core::Bus().Subscribe(engine::Bind<&AthleteBadgeListPanel::OnBalance>(this));
}

void AthleteBadgeListPanel::Setup(std::int32_t athId) {
  id = athId;
  refreshNum = 0;
  // Must be loaded before ReadPlaces, which takes the kept badges from it.
  lockState = Athlete::GetBadgeRefreshLock(id);
  if (!items) items.emplace(itemPerb);
  const std::vector<BadgeItemState> places = ReadPlaces();
  const auto rows = items->InstantiateAll(static_cast<int>(places.size()), *itemParent);
  for (std::size_t i = 0; i < places.size(); ++i) {
    rows[i]->aniOk = [this](int index) { OnShown(index); };
    // A lock changes the price and perhaps whether anything is left to reroll. Passing the current
    // btnLock refreshes the button without ending a lock that a running request has set.
    rows[i]->lockChange = [this] {
      UpdateCost();
      SetBtnLock(btnLock);
    };
    rows[i]->Setup(places[i]);
  }
  UpdateCost();
  SetBtnLock(false);
}

// Badges come first, then empty slots, then locked ones. With two badges, UnlockBadge 3 and
// MaxBadgeCnt 5, slots 0 and 1 hold badges, slot 2 is empty, and slots 3 and 4 are locked. An
// unknown athlete has no slots.
std::vector<BadgeItemState> AthleteBadgeListPanel::ReadPlaces() const {
  std::vector<BadgeItemState> places;
  const auto athlete = core::Context::Services<Athlete>().Find(id);
  if (!athlete) return places;
  const roster::BadgeInfo& info = athlete->BadgeInfo;
  for (int i = 0; i < info.MaxBadgeCnt; ++i) {
    BadgeItemState place{.AthId = id, .Index = i};
    if (i < std::ssize(info.Badge)) {
      place.BadgeId = info.Badge[i];
      // The saved list may be shorter than the list of badges; a badge without an entry counts as
      // not kept.
      place.LockState = i < std::ssize(lockState) && lockState[i] == 1 ? 1 : 0;
    } else if (i >= info.UnlockBadge) {
      place.BadgeId = AthleteBadgeItem::Locked;
    }
    places.push_back(place);
  }
  return places;
}

void AthleteBadgeListPanel::UpdateCost() {
  if (!items) return;
  lockState.clear();
  for (const AthleteBadgeListItem* row : items->GetAllActivationItem()) {
    // Badges fill the first slots, so the first row without one ends the list, and each position
    // in lockState matches a badge's index.
    if (!row->GetState().HasBadge()) break;
    lockState.push_back(row->GetState().LockState);
  }
  // If all badges are kept, uses the last price in the table, because there is no separate price
  // for this.
  const auto& prices = GetBadges().BadgeRefreshCost;
  // The key is the number of kept badges. With four prices, two kept badges use key 2, and four
  // use min(4, 3) = 3.
  const auto keptCount = std::min(std::ranges::count(lockState, 1), std::ssize(prices) - 1);
  const auto* const cost = engine::FindValue(prices, static_cast<std::int32_t>(keptCount));
  // Without a price, the cost is an empty reward. Otherwise only the first item of the price is
  // charged.
  rwdCost = !cost || cost->RefreshCost.empty() ? core::RewardData() : cost->RefreshCost.front();
  const std::string icon = ui::ResDisplayHandler::IconAddress(rwdCost.ItemId);
  costIcon->SetIcon(icon);
  economy::ShowCost(*costText, core::StringKit::NumberFormat(rwdCost.ItemCnt),
                    ResHandler::ResEnough(rwdCost), warningColor);
  balanceIcon->SetIcon(icon);
  balanceText->SetText(core::StringKit::NumberFormat(ResHandler::GetResCnt(rwdCost.GetResType())));
}

// Empty slots are included, as their LockState is 0. If slot 0 is kept, slot 1 has another badge,
// slot 2 is empty and slot 3 is locked, the result is 1 and 2. Setup must have created the items.
std::vector<int> AthleteBadgeListPanel::GetPlacesToSwap() const {
  std::vector<int> places;
  for (const AthleteBadgeListItem* row : items->GetAllActivationItem()) {
    const BadgeItemState& place = row->GetState();
    if (place.BadgeId == AthleteBadgeItem::Locked) break;
    if (place.LockState == 0) places.push_back(place.Index);
  }
  return places;
}

void AthleteBadgeListPanel::RefreshClick() {
  net::AwaitedAnswer& refreshing = core::Context::Services<Athlete>().BadgeRefresh;
  // btnLock also covers the time in which new badges are being shown, when the request itself has
  // already ended.
  if (btnLock || refreshing.WarnIfUnderWay()) return;
  // With a price of 50 and a balance of 30, the player is offered the missing 20 and no request is
  // sent.
  const std::int32_t missing = rwdCost.ItemCnt - ResHandler::GetResCnt(rwdCost.GetResType());
  if (missing > 0) {
    AudioController::PlayShotWithLoad(AudioConstant::SfxFail);
    return OfferMissingRes({rwdCost.ItemId, missing});
  }
  pb::BadgeRefreshReq request;
  request.set_athleteid(id);
  for (const int place : GetPlacesToSwap()) request.add_badgeindex(place);
  refreshNum = request.badgeindex_size();
  // A failed send returns before the button is locked, so the player can try again.
  if (!net::WsClient::Instance().SendEvent(net::WsClientEvents::AthBadgeRefresh, request)) {
    return net::ShowFailure(net::WsClientEvents::AthBadgeRefresh);
  }
  SetBtnLock(true);
  refreshing.Begin(*this, net::WsClientEvents::AthBadgeRefresh, [this] { SetBtnLock(false); });
  // After a reconnect, checks whether the player has paid, because the reroll may have drawn the
  // same badges again. Badges that have changed end the request without this check.
  refreshing.FindAfterReconnect(
      [panel = engine::Ref(this), balance = ResHandler::GetRes(rwdCost.GetResType())] {
        // The balance from before the request serves as a price: if it was 100 and is now 70, the
        // player can no longer afford 100 and so has paid. The panel may be gone by then, hence
        // the check of its reference.
        const bool isPaid = !ResHandler::ResEnough(balance);
        if (isPaid && panel) panel->SetBtnLock(false);
        return isPaid;
      });
}

void AthleteBadgeListPanel::OnUpdateBadge(std::int32_t athId) {
  if (athId != id) return;
  core::Context::Services<Athlete>().BadgeRefresh.End();
  const std::vector<BadgeItemState> places = ReadPlaces();
  const auto rows = items->GetAllActivationItem();
  // Replaces the number of places requested with the number of badges that really changed. All are
  // counted before the first row starts, so that no row reports to an incomplete count.
  refreshNum = 0;
  for (std::size_t i = 0; i < std::min(places.size(), rows.size()); ++i) {
    // Badges that have not changed are not animated.
    if (places[i].BadgeId >= 0 && places[i].BadgeId != rows[i]->GetState().BadgeId) ++refreshNum;
  }
  for (std::size_t i = 0; i < std::min(places.size(), rows.size()); ++i)
    rows[i]->Upgrade(places[i]);
  // If nothing has changed, no row will call OnShown, so the button has to be released here.
  SetBtnLock(refreshNum > 0);
  UpdateCost();
}

void AthleteBadgeListPanel::OnShown(int) {
  // The last row to finish releases the button.
  if (--refreshNum <= 0) SetBtnLock(false);
}

// Also disables the button if all badges are kept, because there is nothing to reroll.
void AthleteBadgeListPanel::SetBtnLock(bool isLocked) {
  btnLock = isLocked;
  refreshBtn->SetInteractable(!isLocked && !GetPlacesToSwap().empty());
}

void AthleteBadgeListPanel::OnDestroyed() {
  // An id of 0 means that Setup has not run, so there are no choices to save.
  if (id != 0) Athlete::SaveBadgeRefreshLock(id, lockState);
}

void AthleteBadgeListDialog::Show() {
  Dialog::Show();
  badgeList->Setup(dialogContext.AthId);
  core::Context::Services<Athlete>().Listener.AthleteDeleted +=
      engine::Bind<&AthleteBadgeListDialog::OnDeleted>(this);
}

void AthleteBadgeListDialog::OnDeleted(std::int32_t athleteId) {
  // The event names whichever athlete was deleted; only the one shown here closes the dialog.
  if (athleteId == dialogContext.AthId) Close();
}

}  // namespace racer::athletes
