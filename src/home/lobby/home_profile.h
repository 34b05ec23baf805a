#pragma once

#include "engine/scene/scene_object.h"

namespace racer::progression {
class PlayerHead;
}  // namespace racer::progression
namespace racer::engine {
class Text;
}
namespace racer::social {
struct EventUserInfoUpdate;
}

namespace racer::home {

// The player's own name and avatar in the lobby.
class HomeProfile : public engine::Component {
 public:
  void OnCreated() override;

 private:
  void ShowPlayer();
  void OnUserInfoUpdate(const social::EventUserInfoUpdate&) { ShowPlayer(); }

  engine::Ref<engine::Text> nameTxt;
  engine::Ref<progression::PlayerHead> playerHead;

  BOOST_DESCRIBE_CLASS(HomeProfile, (Component), (), (), (nameTxt, playerHead))
};

}  // namespace racer::home
