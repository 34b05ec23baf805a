#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <typeinfo>

namespace racer::engine {

// A dynamic_cast that caches its result for each class, for interfaces that are looked up on many
// objects in each frame. Main thread only.
template <class To, class From>
To* CachedCast(From* object) {
  struct Answer {
    const std::type_info* type = nullptr;
    std::ptrdiff_t offset = 0;
  };
  constexpr std::ptrdiff_t NotOne = std::numeric_limits<std::ptrdiff_t>::min();
  static std::array<Answer, 256> answers;

  const std::type_info* type = &typeid(*object);
  Answer& answer = answers[reinterpret_cast<std::uintptr_t>(type) / 16 % answers.size()];
  // Caches the offset of the base `To`, which is the same in all objects of a class.
  std::byte* whole = static_cast<std::byte*>(static_cast<void*>(object));
  if (answer.type != type) {
    To* found = dynamic_cast<To*>(object);
    answer = {type, found ? static_cast<std::byte*>(static_cast<void*>(found)) - whole : NotOne};
  }
  if (answer.offset == NotOne) return nullptr;
  return static_cast<To*>(static_cast<void*>(whole + answer.offset));
}

}  // namespace racer::engine
