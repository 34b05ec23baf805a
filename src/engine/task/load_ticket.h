#pragma once

#include <cstdint>

#include "engine/base/object.h"

namespace racer::engine {

// Tells whoever arrives late whether he is still wanted. The owner keeps a counter for each thing
// that it loads; a new ticket voids the earlier ones, and so does ++counter.
//
//   Task<> Avatar::Load(std::string address) {
//     const LoadTicket ticket(*this, pictureLoads);
//     const Ref<Sprite> picture = co_await LoadPicture(address);
//     if (!ticket) co_return;  // the avatar is gone, or shows somebody else by now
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
