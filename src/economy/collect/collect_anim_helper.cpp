/*
 * Turns one reward into a batch of flying icons and reports their landings. ShowCollectItems()
 * fixes the number, start and end, takes each icon from the pool of its resource type and gives it
 * a callback to OnLanded(). There, the first icon starts the counter, the icon with the last
 * number completes the batch, and each icon goes back to its pool.
 */
#include "economy/collect/collect_anim_helper.h"

#include "core/screen/ui_camera.h"
#include "economy/collect/collect_target.h"
#include "engine/base/find_value.h"
#include "engine/data/templates.h"
#include "engine/ui/canvas.h"

namespace racer::economy {

using core::ResType;
using engine::Ref;
using engine::Vector3;

RACER_COMPONENT(CollectAnimHelper);

namespace {

// The square root lets the number of icons grow more slowly than the reward: 10 gives 3 icons and
// 100 gives 10. An amount of 500 gives 22, which is cut to 15.
int CalculateCount(const core::RewardData& gain) {
  constexpr int MinCount = 1, MaxCount = 15;
  const int count = gain.GetResType() == ResType::Star
                        ? gain.ItemCnt  // one icon per star
                        : static_cast<int>(std::lrint(std::sqrt(gain.ItemCnt)));
  return std::clamp(count, MinCount, MaxCount);
}

}  // namespace

// Shared by the icons of one batch. The target is a Ref because the counter may be destroyed while
// icons are in the air, so it is tested at each landing.
struct CollectAnimHelper::Flight {
  economy::CollectCallback callback;
  Ref<ICollectUIUpdater> target;
  int count = 0;
};

CollectAnimHelper::Pool& CollectAnimHelper::GetPool(ResType type) {
  if (auto* const found = engine::FindValue(CollectPoolDict, type)) return *found;
  const std::string own = fmt::format("CollectItem/CollectItem_{}", static_cast<int>(type));
  const auto* icon = engine::FindTemplate<CollectItem>(own);
  // The pool is kept under the type even if it uses the default template, so the templates are
  // looked up once per type.
  return CollectPoolDict[type] = Pool(
             icon ? icon : engine::FindTemplate<CollectItem>("CollectItem/DefaultCollectItem"));
}

Vector3 CollectAnimHelper::GetMiddleOfScreen() const {
  const auto camera = core::UICamera::Current;
  if (!camera || !camera->UiCam) return GetTransform().GetPosition();
  return camera->UiCam->ScreenToWorld(
      Vector3(camera->UiCam->GetPixelSize() / 2.0f, engine::Canvas::Distance));
}

void CollectAnimHelper::ShowCollectItems(const CollectorInfo& info, ICollectUIUpdater& target) {
  const auto flight =
      std::make_shared<Flight>(info.CollectCallback, &target, CalculateCount(info.ResData));
  const Vector3 from = info.From.value_or(GetMiddleOfScreen());
  // An explicit goal wins over the counter's landing place, which wins over its position. The
  // result is fixed here, so icons do not follow a counter that moves later.
  const Vector3 to = info.ToPos.value_or(target.FlyPosition.value_or(target.GetPosition()));
  for (int index = 0; index < flight->count; ++index) {
    CollectItem& item = GetPool(info.GetResourceType()).InstantiateOne(GetObject());
    item.Setup(info.GetResourceType());
    // Each callback holds its own share of the flight, which keeps it alive until the last icon is
    // done.
    item.Do(from, to, index, [this, flight, &item, index] { OnLanded(*flight, item, index); });
  }
}

void CollectAnimHelper::OnLanded(Flight& flight, CollectItem& item, int index) {
  const auto call = [](const auto& action, auto... arguments) {
    if (action) action(arguments...);
  };
  const bool isLast = index == flight.count - 1;
  call(flight.callback.onUpdate, index + 1, isLast);
  // Icon 0 has no delay and all icons fly equally long, so it lands first.
  if (index == 0) {
    if (flight.target) {
      flight.target->Reduce(flight.callback.onCompleteUpdater);
    } else {
      // The counter is gone, so nothing will count. Completion is reported now, or the caller
      // would wait forever.
      call(flight.callback.onCompleteUpdater);
    }
    call(flight.callback.onCompleteFirst);
  }
  if (flight.target) flight.target->ResponseCollection();
  if (isLast) call(flight.callback.onCompleteAll);
  GetPool(item.GetResourceType()).Hide(item);
}

}  // namespace racer::economy
