#pragma once

#include <cstdint>
#include <optional>

#include "core/items/reward_data.h"

namespace racer::athletes {

// Where the player can get a thing to wear, if he does not have it.
class DressUpSource {
 public:
  enum class Kind {
    None,
    Task,  // it is the prize of a task
    Shop,
    Elsewhere  // another screen has it
  };
  struct Progress {
    std::int32_t TaskId = 0;
    std::int64_t CurProg = 0, Prog = 0;
    bool CanClaim = false;
  };

  explicit DressUpSource(std::int32_t itemId);

  // Things that nobody is to know of stay out of the wardrobe.
  bool IsDisplayed() const;
  Kind GetKind() const;
  Progress GetProgress() const;
  core::RewardData GetPrice() const;
  int GetDiscount() const;  // percent off in the shop
  int GetRedirectType() const;
  // Claims, buys, or leads there.
  void Go() const;

 private:
  std::int32_t itemId;
};

}  // namespace racer::athletes
