#pragma once

#include "engine/loop/system.h"
#include "engine/tween/tween_node.h"

namespace racer::engine {

// Moves all tweens that are not parts of a sequence, once a frame.
class TweenSystem final : public SystemOf<TweenSystem> {
 public:
  void Add(std::shared_ptr<TweenNode> tween) { tweens.push_back(std::move(tween)); }
  const std::vector<std::shared_ptr<TweenNode>>& GetAll() const { return tweens; }

  void OnPhase(Phase phase) override;
  void OnStop() override;

 private:
  void ForgetEnded();

  std::vector<std::shared_ptr<TweenNode>> tweens;  // by age
};

}  // namespace racer::engine
