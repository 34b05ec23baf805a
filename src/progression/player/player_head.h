#pragma once

#include <string>

#include "engine/ui/image.h"

namespace racer::progression {

// A player's avatar.
class PlayerHead : public engine::Component {
 public:
  // Accepts "local://" followed by an icon name, or the URL of an image.
  void SetPlayerHead(const std::string& faceUrl);

  void OnCreated() override;

 private:
  engine::Ref<engine::Image> playerHead;
  engine::Ref<engine::Sprite> unknownHead;  // shown while an image loads

  BOOST_DESCRIBE_CLASS(PlayerHead, (Component), (), (), (playerHead))
};

}  // namespace racer::progression
