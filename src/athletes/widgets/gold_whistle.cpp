/*
 * Keeps the whistle's entry in a map of items, which is shared with the owner, in step with the
 * button. Setup reads the earlier choice from the map, and clicks and balance changes then go
 * through Refresh, which updates the map and the button's look. While the player has a whistle,
 * Refresh also reports the choice to the callback.
 */
#include "athletes/widgets/gold_whistle.h"

#include "athletes/widgets/missing_res.h"
#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "ui/widgets/face.h"

namespace racer::athletes {

using core::AudioConstant;
using core::AudioController;
using core::ResType;
using economy::ResHandler;

RACER_COMPONENT(GoldWhistle);

namespace {

constexpr core::RewardData OneWhistle{static_cast<std::int32_t>(ResType::ItemGoldWhistle), 1};

}  // namespace

void GoldWhistle::OnCreated() {
  core::Bus().Subscribe(engine::Bind<&GoldWhistle::OnBalance>(this));
}

void GoldWhistle::Setup(std::shared_ptr<Items> selectItems, std::function<void(bool)> click) {
  parentParams = std::move(selectItems);
  selectAction = std::move(click);
  const auto chosen = parentParams->find(OneWhistle.ItemId);
  // An entry in the map isn't enough: the player must still have a whistle. `selectItems` must not
  // be null.
  selected = ResHandler::ResEnough(ResType::ItemGoldWhistle, 1) && chosen != parentParams->end() &&
             chosen->second.ItemCnt > 0;
  // Refresh doesn't call the action if the player has no whistle, so the initial choice is
  // reported here.
  if (selectAction) selectAction(selected);
  Refresh();
}

void GoldWhistle::Refresh() {
  // A balance can change before Setup has supplied the map.
  if (!parentParams) return;
  const std::int32_t count = ResHandler::GetResCnt(ResType::ItemGoldWhistle);
  dotNum->SetText(count < 100 ? std::to_string(count) : "99+");
  if (count < 1) {
    SetNotHad();
  } else {
    // Selects a whistle that arrives after an offer: with lastNum 0, count 1 and buyThis set, the
    // choice turns on. A lastNum of -1 means that no count has been seen yet, so the first count
    // is never taken for a purchase.
    if (lastNum >= 0 && lastNum < count && buyThis) selected = true;
    SetSelect();
    if (selectAction) selectAction(selected);
  }
  lastNum = count;
}

void GoldWhistle::SetSelect() {
  if (selected) {
    (*parentParams)[OneWhistle.ItemId] = OneWhistle;
  } else {
    parentParams->erase(OneWhistle.ItemId);
  }
  Show(selected ? "grass" : "sky", "sun");
  dotIcon->SetActive(selected);
  dotNum->GetObject().SetActive(!selected);
  plus->SetActive(false);
}

void GoldWhistle::SetNotHad() {
  // Removes an entry that may be left from when the player still had a whistle.
  parentParams->erase(OneWhistle.ItemId);
  Show("sky", "stone");
  dotIcon->SetActive(false);
  dotNum->GetObject().SetActive(false);
  plus->SetActive(true);
}

void GoldWhistle::Show(std::string_view face, std::string_view whistleFace) {
  ui::ApplyFace(*bg, face);
  const std::string edge = fmt::format("{}.edge", whistleFace);
  for (const auto& part : {mouthpiece, chamber}) part->SetStyle(std::string(whistleFace));
  for (const auto& part : {slot, hole}) part->SetFill(edge);
  ring->SetEdge(edge);
}

void GoldWhistle::OnClick() {
  if (!ResHandler::ResEnough(ResType::ItemGoldWhistle, 1)) {
    AudioController::PlayShotWithLoad(AudioConstant::SfxFail);
    // The click ends with the offer. The choice changes when the balance does.
    OfferMissingRes(OneWhistle);
    buyThis = true;
    return;
  }
  AudioController::PlayShotWithLoad(selected ? AudioConstant::SfxBack : AudioConstant::SfxConfirm);
  selected = !selected;
  Refresh();
}

void GoldWhistle::OnBalance(const economy::EventBalanceChanged& event) {
  if (event.ResType != ResType::ItemGoldWhistle) return;
  // Refresh must run before the flag is cleared, because it needs buyThis to recognize the
  // purchase. Changes of other resources return earlier and leave the flag set.
  Refresh();
  buyThis = false;
}

}  // namespace racer::athletes
