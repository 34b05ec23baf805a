#pragma once

#include "economy/collect/resource_ui_updater.h"
#include "net/config/player_records.h"

namespace racer::progression {

class PlayerLevelSlider;

// The player's level in the lobby. The bar fills when experience flies to it.
class PlayerLevelUpdater : public economy::ResourceUIUpdater {
 public:
  // Celebrates the levels that the player has reached since the last call, unless experience is
  // still flying. The first call for a player only stores the level.
  void CheckUpgrade();
  // Whether no experience is flying or about to fly.
  bool IsUpToDate() const;
  // Whether a level unlocks this part of the game that the player has reached, but that has not
  // been celebrated yet.
  static bool IsSurprise(net::ModuleType moduleType);

  void OnCreated() override { Setup(core::ResType::PlayerExp); }

 protected:
  void OnOnUpdateTween(std::int64_t value) override;
  void OnUpdateTweenFinish() override;
  void HandleForceSyncUI() override;

 private:
  engine::Ref<PlayerLevelSlider> slider;
  engine::Tween rewardDelay;  // runs while rewards may still follow
  bool hasBegun = false;      // the initial experience is shown

  BOOST_DESCRIBE_CLASS(PlayerLevelUpdater, (ResourceUIUpdater), (), (), (slider))
};

}  // namespace racer::progression
