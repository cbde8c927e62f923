#pragma once

#include <cstddef>

// How much memory data from outside may ask for. What is larger counts as damaged.
namespace engine::Limits {

inline size_t fileBytes = 128 << 20;
inline size_t downloadBytes = 32 << 20;
inline size_t unpackedBytes = 64 << 20;
inline size_t jsonReplyBytes = 4 << 20;  // the tree can take fifty times as much as its text
inline int pictureSide = 2048;

inline constexpr int JsonNesting = 200;
inline constexpr const char* JsonTooDeep = "nested too deeply";  // the reader's error past that

}  // namespace engine::Limits
