#pragma once
// Counts every allocation of each thread of the program that includes it, in one of its sources.
#include <cstdint>
#include <cstdlib>
#include <new>

static thread_local std::int64_t allocations = 0;
[[gnu::noinline]] void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
