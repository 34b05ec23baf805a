#pragma once

#include <cstdint>
#include <string>

#include "fmt/core.h"

namespace racer::social {

struct AvatarUtil {
  // The built-in picture of an athlete, by its model or skin.
  static std::string GetAthleteAvatarPath(std::int32_t avatarId) {
    return fmt::format("avatar_animal_{}", avatarId);
  }
};

}  // namespace racer::social
