#pragma once

#include "economy/collect/resource_ui_updater.h"

namespace racer::progression {

class PlayerLevelSlider;

// The player's level in the lobby. Experience flies to it, and the bar fills.
class PlayerLevelUpdater : public economy::ResourceUIUpdater {
 public:
  // Celebrates the levels that the player has reached since the last call, unless experience is
  // still on its way. The first call after the login only remembers his level.
  void CheckUpgrade();
  // Whether no experience is on its way.
  bool IsUpToDate() const;

  void OnCreated() override { Setup(core::ResType::PlayerExp); }

 protected:
  void OnOnUpdateTween(std::int64_t value) override;
  void OnUpdateTweenFinish() override;
  void HandleForceSyncUI() override;

 private:
  engine::Ref<PlayerLevelSlider> slider;
  engine::Tween gains;    // they may still be told
  bool hasBegun = false;  // it shows what the player had when he came

  BOOST_DESCRIBE_CLASS(PlayerLevelUpdater, (ResourceUIUpdater), (), (), (slider))
};

}  // namespace racer::progression
