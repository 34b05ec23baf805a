#pragma once

#include <cstdint>

#include "engine/base/object.h"

namespace racer::engine {

// Checks whether the result of a load is still needed when it arrives. The owner has a counter for
// each thing that it loads. A new ticket invalidates earlier tickets of the same counter. To
// invalidate them without a new load, increment the counter.
//
//   Task<> Avatar::Load(std::string address) {
//     const LoadTicket ticket(*this, pictureLoads);
//     const Ref<Sprite> picture = co_await LoadPicture(address);
//     if (!ticket) co_return;  // the avatar is gone, or shows another player by now
//     image->SetSprite(picture);
//   }
class LoadTicket {
 public:
  LoadTicket(Tracked& owner, std::uint32_t& counter)
      : owner(&owner), counter(&counter), number(++counter) {}
  explicit operator bool() const { return owner && *counter == number; }

 private:
  Ref<Tracked> owner;
  const std::uint32_t* counter;  // a member of the owner
  std::uint32_t number;
};

}  // namespace racer::engine
