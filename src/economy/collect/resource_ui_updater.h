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

// Shows the player's balance of an item. Reward icons fly to it, and it counts up when the first
// one lands. Views that show more than the number derive from it and call Setup() when created.
class ResourceUIUpdater : public engine::Component, public ICollectUIUpdater {
 public:
  // With a source, a button leads the player to where they can get more.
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
  // The number that is shown or counted to. Lower than the balance while icons are flying.
  std::int32_t GetCount() const { return resData.ItemCnt; }
  // Whether the balance is shown, with no icons flying and no counting in progress.
  bool IsSettled() const;
  // Shows a number. Also called at each step while counting.
  virtual void OnOnUpdateTween(std::int64_t value);
  // Called when counting has reached the balance. Overrides must call this.
  virtual void OnUpdateTweenFinish();
  // Shows the balance at once. Overrides must call this.
  virtual void HandleForceSyncUI();

  engine::Ref<engine::Image> currencyIcon;
  engine::Ref<engine::SceneObject> addBtn;
  engine::Ref<engine::Text> currencyText;

 private:
  void Register();
  void PlayUpdateAnimation(std::int32_t to);

  core::RewardData resData;
  std::optional<pb::ItemResSource> resSource;
  bool IsAvailable = true;  // if false, no icons fly to it
  float animDuration = 1.2f;
  std::int32_t Target = 0;
  std::vector<std::function<void()>> AnimComplete;
  engine::Tween updateTweener;

  BOOST_DESCRIBE_CLASS(ResourceUIUpdater, (Component), (OnClickEvent),
                       (currencyIcon, addBtn, currencyText), (IsAvailable, animDuration))
};

// A counter in a screen's bar of balances. Its icon bounces when a reward icon lands.
class CurrencyUpdater : public ResourceUIUpdater {
 public:
  void ResponseCollection() override;
  void OnDisabled() override;

 private:
  BOOST_DESCRIBE_CLASS(CurrencyUpdater, (ResourceUIUpdater), (), (), ())
};

}  // namespace racer::economy
