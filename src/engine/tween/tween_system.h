#pragma once

#include "engine/loop/system.h"
#include "engine/tween/tween_node.h"

namespace racer::engine {

// Advances all tweens once per frame, except parts of sequences.
class TweenSystem final : public SystemOf<TweenSystem> {
 public:
  void Add(std::shared_ptr<TweenNode> tween) { tweens.push_back(std::move(tween)); }
  const std::vector<std::shared_ptr<TweenNode>>& GetAll() const { return tweens; }

  void OnPhase(Phase phase) override;
  void OnStop() override;

 private:
  void RemoveEnded();

  std::vector<std::shared_ptr<TweenNode>> tweens;  // oldest first
};

}  // namespace racer::engine
