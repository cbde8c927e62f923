#pragma once

namespace Common::Math {

// A position or a size in whole numbers. Nothing uses this at present.
struct Vec2Int {
    int x = 0;
    int y = 0;

    friend constexpr bool operator==(Vec2Int, Vec2Int) = default;
};

}  // namespace Common::Math
