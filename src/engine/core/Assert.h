#pragma once

#include <cstdio>
#include <cstdlib>

// States what a function expects of the program itself, such as an index within its range or a certain order
// of calls. If the condition is false, the checked and the debug build print its place and stop, so the
// running test fails. The optimized build doesn't evaluate the condition, which therefore must not have side
// effects. Data from files, players or the web are never asserted; they are checked in every build.
#ifdef WITH_ASSERTIONS
#define ASSERT(...) ((__VA_ARGS__) ? void() : engine::StopAt(__FILE__, __LINE__, #__VA_ARGS__))
#else
#define ASSERT(...) static_cast<void>(sizeof(!(__VA_ARGS__)))
#endif

namespace engine {

#ifdef WITH_ASSERTIONS
inline constexpr bool AreAssertionsOn = true;
#else
inline constexpr bool AreAssertionsOn = false;
#endif

[[noreturn]] inline void StopAt(const char* file, int line, const char* condition) {
    std::fprintf(stderr, "%s:%d: this doesn't hold: %s\n", file, line, condition);
    std::abort();
}

}  // namespace engine
