#pragma once

#include "net/push/push_msg_controller.h"

namespace racer::social {

// Tells the player why something that he asked of others cannot be. Screens only stop waiting.
class RefusalTips : public engine::Tracked {
 public:
  RefusalTips();

 private:
  void OnRefused(const net::EventPushRefused& refusal);
};

}  // namespace racer::social
