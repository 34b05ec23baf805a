#pragma once

#include <string>
#include <vector>

#include "engine/scene/rect_transform.h"
#include "net/config/player_records.h"

namespace racer::ui {
class AnimatedButton;
}

namespace racer::progression {

// Something that a guide can point at and wait for the player to press.
class ICommonGuideClick {
 public:
  virtual ~ICommonGuideClick() = default;
  virtual net::GuidePipelineType GetType() const = 0;
  virtual int GetStep() const = 0;
  // Where it is lifted to while all else is dimmed.
  virtual int GetLayer() const { return 100; }
  virtual std::string GetLayerName() const { return "UI"; }
  // Of the pointing hand, from the target.
  virtual engine::Vector2 GetOffset() const { return {}; }
  virtual engine::RectTransform* GetClickTransform() const = 0;
  virtual ui::AnimatedButton* GetClickButton() const = 0;
};

// The targets of all screens that are there now; they leave with their screen.
class CommonGuideClick {
 public:
  static void Register(ICommonGuideClick& target) {
    UnRegister(target);
    targets.emplace_back(&target);
  }
  static void UnRegister(ICommonGuideClick& target) {
    std::erase_if(targets, [&](const auto& known) { return !known || known == &target; });
  }
  // Of several one that is to be seen; null when there is none for the step.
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
