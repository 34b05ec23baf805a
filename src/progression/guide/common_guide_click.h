#pragma once

#include <string>
#include <vector>

#include "engine/scene/rect_transform.h"
#include "net/config/player_records.h"

namespace racer::ui {
class AnimatedButton;
}

namespace racer::progression {

// An element that a guide can point at until the player presses it.
class ICommonGuideClick {
 public:
  virtual ~ICommonGuideClick() = default;
  virtual net::GuidePipelineType GetType() const = 0;
  virtual int GetStep() const = 0;
  // The minimum canvas order and the sorting layer of the target while everything else is dimmed.
  virtual int GetLayer() const { return 100; }
  virtual std::string GetLayerName() const { return "UI"; }
  // The offset of the pointing hand from the target.
  virtual engine::Vector2 GetOffset() const { return {}; }
  virtual engine::RectTransform* GetClickTransform() const = 0;
  virtual ui::AnimatedButton* GetClickButton() const = 0;
  // Other elements that the guide's text is about. The text does not cover them.
  virtual std::vector<engine::Ref<engine::RectTransform>> GetSubjects() const { return {}; }
};

// The targets on all current screens. They are removed together with their screen.
class CommonGuideClick {
 public:
  static void Register(ICommonGuideClick& target) {
    UnRegister(target);
    targets.emplace_back(&target);
  }
  static void UnRegister(ICommonGuideClick& target) {
    std::erase_if(targets, [&](const auto& known) { return !known || known == &target; });
  }
  // Returns a target for the step, preferably a visible one, or null if there is none.
  static ICommonGuideClick* GetClick(net::GuidePipelineType type, int step) {
    ICommonGuideClick* hidden = nullptr;
    for (const auto& target : targets) {
      if (!target || target->GetType() != type || target->GetStep() != step) continue;
      const engine::RectTransform* const rect = target->GetClickTransform();
      if (rect && rect->GetObject().IsActiveInHierarchy()) return target.Get();
      if (!hidden) hidden = target.Get();
    }
    return hidden;
  }

 private:
  static inline std::vector<engine::Ref<ICommonGuideClick>> targets;
};

}  // namespace racer::progression
