#pragma once

#include <memory>
#include <vector>

#include "engine/math/Vector2.h"

namespace engine {
class SceneObject;
class SplineCurve;
struct Mesh;
struct Picture;
}  // namespace engine
class SandboxItem;

// The icon and the outline of a kind of vehicle, taken from its model.
struct VehiclePortrait {
    std::shared_ptr<const engine::Picture> icon;
    float iconHeight = 1.0f;                      // how much of the square the vehicle takes
    std::vector<engine::Vector2> outline;         // as it is seen in the level's plane
    std::shared_ptr<const engine::Mesh> drawing;  // likewise, of what crosses that

    // Of a template, or of a fresh copy. Made once for each name.
    static const VehiclePortrait& Of(const engine::SceneObject& model);
    // Fills in what the template left out.
    void Dress(SandboxItem& item, engine::SplineCurve* spline) const;
};
