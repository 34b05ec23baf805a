#pragma once

#include "engine/scene/scene_object.h"
#include "progression/guide/common_guide_click.h"

namespace racer::progression {

// Stands in a template on what a step of a guide points at:
//   <Use template="kit/button_l" …><GuideClick type="PvpMatch" step="1"/></Use>
class GuideClick : public engine::Component, public ICommonGuideClick {
 public:
  net::GuidePipelineType GetType() const override { return type; }
  int GetStep() const override { return step; }
  engine::Vector2 GetOffset() const override { return offset; }
  engine::RectTransform* GetClickTransform() const override { return &GetRect(); }
  ui::AnimatedButton* GetClickButton() const override { return clickButton.Get(); }

  void OnCreated() override;

 private:
  net::GuidePipelineType type = net::GuidePipelineType::None;
  int step = 1;
  engine::Vector2 offset{0};
  engine::Ref<ui::AnimatedButton> clickButton;  // the one that it belongs to; may be missing

  BOOST_DESCRIBE_CLASS(GuideClick, (Component), (), (), (type, step, offset))
};

}  // namespace racer::progression
