// Counts the calls of operator new by thread, so that a benchmark can exclude the driver and the
// local server. Include it in the benchmark's source file.
#pragma once

#include <cstdlib>
#include <new>

namespace racer::bench {
inline thread_local std::size_t threadAllocations = 0;
}

[[gnu::noinline]] void* operator new(std::size_t size) {
  ++racer::bench::threadAllocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
