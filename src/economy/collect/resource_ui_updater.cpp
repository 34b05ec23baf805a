/*
 * Keeps one displayed number in step with the player's balance of an item. Setup() binds the view
 * to an item, registers it with CollectorManager as a target for reward icons and shows the
 * balance. For a gain, UpdateTarget() has to store the balance in Target before UpdateUI() counts
 * up to it from the number in resData.ItemCnt. Shown numbers pass through the virtual
 * OnOnUpdateTween(), so derived views can react to them there.
 */
#include "economy/collect/resource_ui_updater.h"

#include "core/kits/dizoz_ivi.h"
#include "core/kits/string_kit.h"
#include "economy/collect/collector_manager.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/image_loader.h"
#include "economy/resources/source_manager.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"

namespace racer::economy {

using core::ResType;
using engine::Tween;

RACER_COMPONENT(ResourceUIUpdater);
RACER_COMPONENT(CurrencyUpdater);

void ResourceUIUpdater::Setup(ResType type, std::optional<pb::ItemResSource> source) {
  if (GetResourceType() == type) {
    CollectorManager::Instance().UnRegisterCollectTarget(type, *this);
  } else {
    CollectorManager::Instance().DestroyCollectTarget(GetResourceType(), *this);
  }
  resData = {static_cast<std::int32_t>(type), 0};
  resSource = std::move(source);
  if (currencyIcon) ImageLoader::SetResIconSprite(*currencyIcon, resData.ItemId);
  core::DizozIvi::SetActiveVirtual(addBtn, resSource.has_value());
  Register();
  // Replaces the 0 stored above with the real balance, without counting up to it.
  ForceSyncUI();
}

void ResourceUIUpdater::Register() {
  if (GetResourceType() == ResType::None || !IsAvailable) return;
  CollectorManager::Instance().RegisterCollectTarget(GetResourceType(), *this);
}

void ResourceUIUpdater::OnDestroyed() {
  CollectorManager::Instance().DestroyCollectTarget(GetResourceType(), *this);
}

void ResourceUIUpdater::OnClickEvent() {
  if (!resSource) return;
  ResSourceHandler::Redirect(*resSource);
}

engine::Vector3 ResourceUIUpdater::GetPosition() const {
  return (currencyIcon ? currencyIcon->GetTransform() : GetTransform()).GetPosition();
}

void ResourceUIUpdater::SetUpdateOriginValue(std::int64_t value) {
  resData.ItemCnt = static_cast<std::int32_t>(value);
  OnOnUpdateTween(resData.ItemCnt);
}

void ResourceUIUpdater::UpdateTarget() { Target = ResHandler::GetResCnt(GetResourceType()); }

void ResourceUIUpdater::UpdateUI(std::function<void()> onComplete) {
  if (onComplete) AnimComplete.push_back(std::move(onComplete));
  PlayUpdateAnimation(Target);
}

void ResourceUIUpdater::ForceSyncUI() {
  if (GetResourceType() == ResType::None) return;
  updateTweener.Complete();
  HandleForceSyncUI();
}

void ResourceUIUpdater::HandleForceSyncUI() {
  SetUpdateOriginValue(ResHandler::GetResCnt(GetResourceType()));
}

bool ResourceUIUpdater::IsSettled() const {
  // ItemCnt takes the end value as soon as counting starts, so comparing it with the balance is
  // not enough.
  return !updateTweener.IsPlaying() && GetCount() == ResHandler::GetResCnt(GetResourceType());
}

void ResourceUIUpdater::OnOnUpdateTween(std::int64_t value) {
  if (currencyText) currencyText->SetText(core::StringKit::NumberFormat(value));
}

void ResourceUIUpdater::OnUpdateTweenFinish() {
  // Empties the list before the calls, so an action that queues another one does not change the
  // vector being looped over.
  for (const auto& action : std::exchange(AnimComplete, {})) action();
}

void ResourceUIUpdater::PlayUpdateAnimation(std::int32_t to) {
  updateTweener.Complete();
  // With nothing to count, the waiting actions still have to run.
  if (to == resData.ItemCnt) return OnUpdateTweenFinish();
  // Going from 100 to 150, ItemCnt is 150 at once, while the text runs through the numbers
  // between.
  const auto from = static_cast<double>(std::exchange(resData.ItemCnt, to));
  updateTweener =
      Tween::Run(*this, from, static_cast<double>(to), animDuration, [this](double value) {
        OnOnUpdateTween(static_cast<std::int64_t>(value));
      }).OnComplete([this] { OnUpdateTweenFinish(); });
}

void CurrencyUpdater::ResponseCollection() {
  // Undoes a bounce still in progress, so that the next one does not start from an enlarged icon.
  Tween::RewindAll(currencyIcon->GetObject());
  Tween::PunchScale(*currencyIcon, engine::Vector3(0.2f), 0.15f, 1);
}

void CurrencyUpdater::OnDisabled() {
  ResourceUIUpdater::OnDisabled();
  Tween::RewindAll(currencyIcon->GetObject());
}

}  // namespace racer::economy
