#pragma once

#include <optional>
#include <vector>

#include "core/items/reward_data.h"
#include "economy/collect/collect_target.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "net/ws/pb.h"

namespace racer::engine {
class Image;
class Text;
}  // namespace racer::engine

namespace racer::economy {

// A balance on the screen. It follows the player's balance; icons of gains fly to it, and it counts
// up when the first one lands. Views with more than the number derive from it and call Setup with
// their item when they are created.
class ResourceUIUpdater : public engine::Component, public ICollectUIUpdater {
 public:
  // With a source the button to get more is there.
  void Setup(core::ResType type, std::optional<pb::ItemResSource> source = {});
  void OnClickEvent();

  core::ResType GetResourceType() const { return resData.GetResType(); }
  engine::Vector3 GetPosition() const override;  // of the icon
  void SetUpdateOriginValue(std::int64_t value) override;
  void UpdateTarget() override;
  void UpdateUI(std::function<void()> onComplete) override;
  void ForceSyncUI() override;

  void OnEnabled() override { Register(); }
  void OnDisabled() override { updateTweener.Complete(); }
  void OnDestroyed() override;

 protected:
  // What it shows, or counts to: less than the balance while icons are on their way.
  std::int32_t GetCount() const { return resData.ItemCnt; }
  // It shows the balance: nothing is on its way, nothing counts.
  bool IsSettled() const;
  // Shows a number, at each step of the counting too.
  virtual void OnOnUpdateTween(std::int64_t value);
  // It has arrived at the balance. Overrides call this.
  virtual void OnUpdateTweenFinish();
  // Shows the balance at once. Overrides call this.
  virtual void HandleForceSyncUI();

  engine::Ref<engine::Image> currencyIcon;
  engine::Ref<engine::SceneObject> addBtn;
  engine::Ref<engine::Text> currencyText;

 private:
  void Register();
  void PlayUpdateAnimation(std::int32_t to);

  core::RewardData resData;
  std::optional<pb::ItemResSource> resSource;
  bool IsAvailable = true;  // else nothing flies to it
  float animDuration = 1.2f;
  std::int32_t Target = 0;
  std::vector<std::function<void()>> AnimComplete;
  engine::Tween updateTweener;

  BOOST_DESCRIBE_CLASS(ResourceUIUpdater, (Component), (OnClickEvent),
                       (currencyIcon, addBtn, currencyText), (IsAvailable, animDuration))
};

// A counter in the bar of a screen: its icon bounces as others land on it.
class CurrencyUpdater : public ResourceUIUpdater {
 public:
  void ResponseCollection() override;
  void OnDisabled() override;

 private:
  BOOST_DESCRIBE_CLASS(CurrencyUpdater, (ResourceUIUpdater), (), (), ())
};

}  // namespace racer::economy
