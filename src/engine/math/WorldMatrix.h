#pragma once

#include "engine/math/Box.h"

namespace engine {

class Transform;

// Transforms points from an object's local space to world space. These are the upper three rows of a 4x4
// matrix; the last one is always 0 0 0 1.
struct WorldMatrix {
    float rows[3][4];

    static WorldMatrix Of(const Transform& pose);
    Vector3 Position() const { return {rows[0][3], rows[1][3], rows[2][3]}; }
    Vector3 PointToWorld(Vector3 point) const {
        const auto along = [&](const float(&row)[4]) {
            return row[0] * point.x + row[1] * point.y + row[2] * point.z + row[3];
        };
        return {along(rows[0]), along(rows[1]), along(rows[2])};
    }
    Box BoundsOf(const Box& local) const;  // the smallest axis-aligned box in the world that contains `local`
};

}  // namespace engine
