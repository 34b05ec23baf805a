#pragma once

#include "economy/collect/collect_target.h"
#include "engine/scene/scene_object.h"

namespace racer::economy {

// Receives the icons of items that have no counter on the screen.
class DefaultUpdater : public engine::Component, public ICollectUIUpdater {
 public:
  engine::Vector3 GetPosition() const override;
  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(DefaultUpdater, (Component), (), (), ())
};

}  // namespace racer::economy
