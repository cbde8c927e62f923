/*
 * Builds a matrix from an object's pose and uses such a matrix to carry boxes into the world.
 */
#include "engine/math/WorldMatrix.h"

#include <cmath>

#include "engine/scene/Transform.h"

namespace engine {

WorldMatrix WorldMatrix::Of(const Transform& pose) {
    const Vector3 scale = pose.Scale();
    // Each column is the image of a local axis, so scaling acts along the object's own axes,
    // before the rotation.
    const Vector3 columns[] = {pose.Right() * scale.x, pose.Up() * scale.y, pose.Forward() * scale.z,
                               pose.Position()};
    WorldMatrix matrix;
    for (int i = 0; i < 4; i++) {
        matrix.rows[0][i] = columns[i].x;
        matrix.rows[1][i] = columns[i].y;
        matrix.rows[2][i] = columns[i].z;
    }
    return matrix;
}

Box WorldMatrix::BoundsOf(const Box& local) const {
    const auto along = [&](const float(&row)[4], float& center, float& extent) {
        center = row[0] * local.center.x + row[1] * local.center.y + row[2] * local.center.z + row[3];
        // Absolute values keep turned axes from cancelling out: with a row (0.71, -0.71, 0) and
        // extents of 1, this gives 1.42 instead of 0.
        extent = std::fabs(row[0]) * local.extents.x + std::fabs(row[1]) * local.extents.y +
                 std::fabs(row[2]) * local.extents.z;
    };
    Box box;
    along(rows[0], box.center.x, box.extents.x);
    along(rows[1], box.center.y, box.extents.y);
    along(rows[2], box.center.z, box.extents.z);
    return box;
}

}  // namespace engine
