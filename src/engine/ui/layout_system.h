#pragma once

#include <vector>

#include "engine/loop/system.h"
#include "engine/ui/layout.h"

namespace racer::engine {

// Lays out what has changed. Called once per frame, when the canvases have been fitted to the
// screen.
class LayoutSystem : public SystemOf<LayoutSystem> {
 public:
  void OnPhase(Phase) override {}
  void LayOutChanges();
  void Mark(const RectTransform& rect);
  void Add(LayoutRule& rule) { rules.push_back(&rule); }
  void Remove(LayoutRule& rule) { std::erase(rules, &rule); }

 private:
  std::vector<LayoutRule*> rules;
  std::vector<Ref<RectTransform>> marks;
};

}  // namespace racer::engine
