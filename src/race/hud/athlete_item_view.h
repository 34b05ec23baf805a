#pragma once

#include <functional>

#include "core/events/race_events.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "net/config/race_records.h"
#include "progression/guide/common_guide_click.h"
#include "race/hud/hud_tools.h"
#include "race/hud/i_run_view.h"
#include "race/room/unit_states.h"

namespace racer::engine {
class CanvasGroup;
class Text;
}  // namespace racer::engine

namespace racer::race {

struct AthleteItemVm {
  int PropCount = 0;
  net::GameItemCfg ItemCfg;
  std::function<void(const AthleteItemVm&)> OnClickAction;
  std::function<bool(const net::GameItemCfg&)> EnoughCostFunc;  // whether the player can afford one
};

// The button of an item for use during a race. A shade over the icon shows the cooldown.
class AthleteItem : public engine::Component, public progression::ICommonGuideClick {
 public:
  void Setup(AthleteItemVm vm);
  void SetCostView();
  void UpdateCount(int propCount, float ratio);
  // Called if the frame does not list the item, because it is used up or unchanged.
  void OnUnlisted();
  void OnClick();
  engine::Tween ShowAnim();
  // Makes the button the target of a guide.
  void RegisterGuide(net::GuidePipelineType type, int step);

  net::GuidePipelineType GetType() const override { return guideType; }
  int GetStep() const override { return guideStep; }
  engine::RectTransform* GetClickTransform() const override { return &GetRect(); }
  ui::AnimatedButton* GetClickButton() const override { return clickButton.Get(); }

  void OnUpdate() override;

 private:
  void SetCountText();
  void ShowCooldown(float ratio);

  engine::Ref<engine::Icon> iconImg;
  engine::Ref<engine::RectTransform> sliderImg;  // its height is the remaining cooldown
  engine::Ref<ui::AnimatedButton> clickButton;
  engine::Ref<engine::SceneObject> content;
  engine::Ref<engine::SceneObject> countRoot;
  engine::Ref<engine::Text> countText;
  engine::Ref<engine::SceneObject> costRoot;
  engine::Ref<engine::Icon> costIconImg;
  engine::Ref<engine::Text> costText;
  // The first color applies if the player cannot afford the item, the second if they can.
  std::vector<engine::Color> costTextColor;

  AthleteItemVm Vm;
  SmoothedValue rest;
  int taken = 0;  // uses that were tapped, but not yet confirmed by a frame
  net::GuidePipelineType guideType = net::GuidePipelineType::None;
  int guideStep = 0;

  BOOST_DESCRIBE_CLASS(AthleteItem, (Component), (OnClick), (),
                       (iconImg, sliderImg, clickButton, content, countRoot, countText, costRoot,
                        costIconImg, costText, costTextColor))
};

// The items that the player owns or can buy during the race. Counts, cooldowns and balances come
// from the server.
class AthleteItemView : public engine::Component, public IRunView {
 public:
  RunViewType GetViewType() const override { return RunViewType::Items; }
  void InitView() override;
  void DisposeView() override;
  void ShowView() override;
  void HideView() override;
  void UpdateView(const UnitStateMap& unitStateMap);

 private:
  void CreateItem();
  void CreateItem(const net::GameItemCfg& cfg, int propCount);
  void DestroyAllItem();
  static void OnClick(const AthleteItemVm& vm);
  static bool EnoughCost(const net::GameItemCfg& cfg);
  void BasicResChange(const core::EventBasicResChange& change);
  void CheckRocketGuide();
  static bool ReachRocketGuide();
  void TriggerRocketGuide(AthleteItem& rocket);

  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<AthleteItem> itemPre;
  engine::Ref<engine::RectTransform> itemParent;

  bool itemUnlocked = false;
  engine::OrderedMap<int, engine::Ref<AthleteItem>> itemDict;
  engine::OrderedSet<int> listed;  // items in the last frame
  engine::Tween guideTween, showAnim, fade;

  BOOST_DESCRIBE_CLASS(AthleteItemView, (Component), (), (), (canvasGroup, itemPre, itemParent))
};

}  // namespace racer::race
