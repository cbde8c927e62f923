#pragma once

#include <cstddef>

// Limits for data from outside, because they could ask for any amount of memory. Larger data count as
// damaged.
namespace engine::Limits {

inline size_t fileBytes = 128 << 20;
inline size_t downloadBytes = 32 << 20;
inline size_t unpackedBytes = 64 << 20;
inline int jsonReplyValues = 1 << 20;  // each takes over a hundred bytes, even if it is a single digit
inline int pictureSide = 2048;

inline constexpr int JsonNesting = 200;
inline constexpr const char* JsonTooDeep = "nested too deeply";  // the error message for deeper nesting

}  // namespace engine::Limits
