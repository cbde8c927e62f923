#pragma once

#include <cstdio>
#include <cstdlib>

// ASSERT says what a function takes for granted of its own program: an index in range, a call in its order.
// Where it doesn't hold, the checked and the debug build name the place and stop, which fails the test that
// runs. The optimised build doesn't even ask, so a condition never changes anything. What comes from files,
// players or the web is never asserted but checked, in every build.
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
