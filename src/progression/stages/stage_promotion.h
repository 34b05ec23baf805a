#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/dialog/dialog.h"
#include "engine/ui/canvas_group.h"
#include "progression/stages/stage_promotion_vm.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::engine {
class Graphic;
class Icon;
class ParticleSystem;
class Text;
}  // namespace racer::engine

// Shared by the promotions to a new trophy stage and to a new arena stage.
namespace racer::progression {

// A panel of a promotion. The panels are shown one after another.
class IStagePromoPanel {
 public:
  virtual ~IStagePromoPanel() = default;
  virtual void Setup(const StagePromoVm& vm) = 0;
  virtual bool ReadyToShow() const { return true; }  // whether it has anything to show
  virtual void PrepareAnim() = 0;
  virtual void ShowPanelAnim(std::function<void()> onAnimEnd) = 0;
  virtual void HidePanelAnim(std::function<void()> onAnimEnd) { onAnimEnd(); }
};

// The badge, which changes into that of the new stage. Template: stages/promo_main.
class StagePromoBadge : public engine::Component {
 public:
  engine::Tween Pulse();
  // The old badge fills with light until it bursts. At that moment, `showNewStage` runs.
  engine::Tween Change(std::function<void()> showNewStage);

  void OnCreated() override { restScale = stageRect->GetLocalScale(); }

 private:
  void Burst();

  engine::Ref<engine::RectTransform> stageRect;
  engine::Ref<engine::Graphic> whiteCover;
  engine::Ref<engine::ParticleSystem> prepareParticle, bombParticle;
  std::vector<engine::Ref<engine::SceneObject>> celebration;  // appears at the burst
  engine::Vector3 restScale{1};

  BOOST_DESCRIBE_CLASS(StagePromoBadge, (Component), (), (),
                       (stageRect, whiteCover, prepareParticle, bombParticle, celebration))
};

// Shows an amount before and after the promotion.
class StagePromoRewardItem : public engine::Component {
 public:
  void Setup(const core::RewardData& before, std::int32_t after);

 private:
  engine::Ref<engine::Icon> iconImg;
  engine::Ref<engine::Text> beforeValueText, afterValueText;

  BOOST_DESCRIBE_CLASS(StagePromoRewardItem, (Component), (), (),
                       (iconImg, beforeValueText, afterValueText))
};

// Shows how a type of reward changes with the stage, for all items that are in both lists.
class StagePromoRewardPanel : public engine::Component {
 public:
  void Setup(const std::string& title, const std::vector<core::RewardData>& before,
             const std::vector<core::RewardData>& after);
  engine::Tween Bump();

 private:
  engine::Ref<engine::RectTransform> panelRect;
  engine::Ref<engine::Text> titleText;
  engine::Ref<engine::SceneObject> itemPre, itemRoot;  // itemPre is a StagePromoRewardItem
  std::optional<ui::InstantiatePool<StagePromoRewardItem>> items;

  BOOST_DESCRIBE_CLASS(StagePromoRewardPanel, (Component), (), (),
                       (panelRect, titleText, itemPre, itemRoot))
};

// Makes "Tap to continue" pulse.
class StagePromoContinueAnim : public engine::Component {
 public:
  void OnCreated() override;

 private:
  engine::Ref<engine::RectTransform> continueRect;

  BOOST_DESCRIBE_CLASS(StagePromoContinueAnim, (Component), (), (), (continueRect))
};

// Shows the main panel, then the others, one per tap. Subclasses call SetView() when they are
// shown.
template <class Context>
class StagePromoDialogBase : public core::Dialog<Context> {
 public:
  void OnContinueClick() {
    if (displayPanelList.empty()) return this->Close();
    DisplayNextPanel();
  }

 protected:
  void ShowAppearance() override {}
  void SetView(const StagePromoVm& vm) {
    for (const auto& panel : panelRectList) {
      panel->Setup(vm);
      panel->PrepareAnim();
      if (panel->ReadyToShow()) displayPanelList.push_back(panel);
    }
    mainPanel->Setup(vm);
    mainPanel->PrepareAnim();
    SetContinue(false);
    mainPanel->ShowPanelAnim([this] { OnContinueClick(); });
  }

 private:
  void DisplayNextPanel() {
    SetContinue(false);
    if (!displayingPanel) return NextPanel();
    displayingPanel->HidePanelAnim([this] { NextPanel(); });
  }
  void NextPanel() {
    displayingPanel = displayPanelList.front();
    displayPanelList.pop_front();
    displayingPanel->ShowPanelAnim([this] {
      engine::Tween::Fade(*continueCanvas, 1, 0.2f).OnComplete([this] { SetContinue(true); });
    });
  }
  void SetContinue(bool isOn) {
    continueCanvas->SetAlpha(isOn ? 1 : 0);
    continueCanvas->isInteractable = continueCanvas->blocksTouches = isOn;
  }

  engine::Ref<IStagePromoPanel> mainPanel;
  std::vector<engine::Ref<IStagePromoPanel>> panelRectList;
  engine::Ref<engine::CanvasGroup> continueCanvas;
  engine::Ref<IStagePromoPanel> displayingPanel;
  std::deque<engine::Ref<IStagePromoPanel>> displayPanelList;

  BOOST_DESCRIBE_CLASS(StagePromoDialogBase, (core::Dialog<Context>), (OnContinueClick), (),
                       (mainPanel, panelRectList, continueCanvas))
};

}  // namespace racer::progression
