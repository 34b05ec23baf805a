#pragma once

#include "engine/scene/scene_object.h"
#include "progression/guide/common_guide_click.h"

namespace racer::progression {

// Marks an object in a template as the target of a guide's step:
//   <Use template="kit/button_l" …><GuideClick type="PvpMatch" step="1"/></Use>
class GuideClick : public engine::Component, public ICommonGuideClick {
 public:
  net::GuidePipelineType GetType() const override { return type; }
  int GetStep() const override { return step; }
  int GetLayer() const override { return layer; }
  std::string GetLayerName() const override { return layerName; }
  engine::Vector2 GetOffset() const override { return offset; }
  engine::RectTransform* GetClickTransform() const override { return &GetRect(); }
  ui::AnimatedButton* GetClickButton() const override { return clickButton.Get(); }
  std::vector<engine::Ref<engine::RectTransform>> GetSubjects() const override { return about; }

  void OnCreated() override;

 private:
  net::GuidePipelineType type = net::GuidePipelineType::None;
  int step = 1;
  int layer = 100;
  std::string layerName = "UI";
  engine::Vector2 offset{0};
  std::vector<engine::Ref<engine::RectTransform>> about;
  engine::Ref<ui::AnimatedButton> clickButton;  // on a parent or child; may be missing

  BOOST_DESCRIBE_CLASS(GuideClick, (Component), (), (),
                       (type, step, layer, layerName, offset, about))
};

}  // namespace racer::progression
