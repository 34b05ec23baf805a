#pragma once

#include <string>

#include "engine/ui/image.h"

namespace racer::progression {

// A player's picture.
class PlayerHead : public engine::Component {
 public:
  // "local://" and the name of an icon, or the address of a picture.
  void SetPlayerHead(const std::string& faceUrl);

  void OnCreated() override;

 private:
  engine::Ref<engine::Image> playerHead;
  engine::Ref<engine::Sprite> unknownHead;  // while a picture loads

  BOOST_DESCRIBE_CLASS(PlayerHead, (Component), (), (), (playerHead))
};

}  // namespace racer::progression
