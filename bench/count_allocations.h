// Counts the allocations of the game's thread, but not those of the driver or a local server.
// Include it in a benchmark's only source file.
#pragma once

#include <cstdlib>
#include <new>

namespace racer::bench {
inline thread_local std::size_t created = 0;
}

[[gnu::noinline]] void* operator new(std::size_t size) {
  ++racer::bench::created;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
