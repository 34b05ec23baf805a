#pragma once

#include <functional>
#include <vector>

#include "engine/tween/tween.h"
#include "net/config/athlete_records.h"
#include "progression/guide/common_guide_click.h"

namespace racer::economy {
struct EventBalanceChanged;
class ResourceCostTipOne;
}  // namespace racer::economy
namespace racer::engine {
class Text;
}

namespace racer::athletes {

// A button that starts one or more random draws at a machine, such as the capsule machine. Shows
// the number of draws and the price. The guide to new athletes points at it.
class CaptureBtn : public engine::Component, public progression::ICommonGuideClick {
 public:
  static constexpr int GuideStep = 3;
  engine::Ref<engine::SceneObject> content;  // pops up when the machine is ready

  void Setup(const net::CaptureCostCfg& costCfg, std::function<void()> onClick);
  void OnBtnClick() { onClickAction(); }

  net::GuidePipelineType GetType() const override { return net::GuidePipelineType::AthleteRec; }
  int GetStep() const override { return GuideStep; }
  engine::RectTransform* GetClickTransform() const override { return &GetRect(); }
  ui::AnimatedButton* GetClickButton() const override { return button.Get(); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  std::string term = "label_claw";  // key of the button's text
  engine::Ref<engine::Text> btnText;
  engine::Ref<economy::ResourceCostTipOne> captureCostTips;
  engine::Ref<engine::SceneObject> redDot;
  engine::Ref<ui::AnimatedButton> button;
  std::function<void()> onClickAction;
  engine::Tween tipAnim;

  BOOST_DESCRIBE_CLASS(CaptureBtn, (Component), (OnBtnClick), (content),
                       (term, btnText, captureCostTips, redDot))
};

// The row of buttons on a machine. If the template has too few, copies of the last one are added.
// Prices and red dots follow the player's balances.
class CaptureBtns : public engine::Component {
 public:
  using Rows = std::vector<net::CaptureCostCfg>;

  // Triggers the guide to new athletes if it is due.
  void Setup(const Rows& rows, std::function<void(const net::CaptureCostCfg&)> onClick);
  const std::vector<engine::Ref<CaptureBtn>>& GetButtons() const { return buttons; }

  void OnCreated() override;

 private:
  void OnBalance(const economy::EventBalanceChanged&) { Refresh(); }
  void Refresh();

  std::vector<engine::Ref<CaptureBtn>> buttons;
  Rows costs;
  std::function<void(const net::CaptureCostCfg&)> onCapture;

  BOOST_DESCRIBE_CLASS(CaptureBtns, (Component), (), (), ())
};

}  // namespace racer::athletes
