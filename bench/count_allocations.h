// For the one source file of a benchmark: counts what the game's thread allocates; the driver has
// its own, and so has a server beside it.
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
