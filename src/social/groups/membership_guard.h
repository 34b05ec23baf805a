#pragma once

#include <functional>
#include <string>

#include "engine/base/object.h"
#include "social/groups/local_group.h"

namespace racer::social {

// Closes a screen about one of the player's groups when the player is no longer in it, and tells
// the player why.
class MembershipGuard : public engine::Tracked {
 public:
  void Begin(std::string group, std::function<void()> onLeft);

 private:
  void OnJoinedGroupDeleted(const LocalGroup& group);

  std::string groupId;
  std::function<void()> onLeft;
};

}  // namespace racer::social
