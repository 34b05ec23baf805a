#pragma once

#include <cstdint>
#include <string>

#include "fmt/core.h"

namespace racer::social {

struct AvatarUtil {
  // Returns the built-in avatar of an athlete. `avatarId` is the ID of a model or skin.
  static std::string GetAthleteAvatarPath(std::int32_t avatarId) {
    return fmt::format("avatar_animal_{}", avatarId);
  }
};

}  // namespace racer::social
