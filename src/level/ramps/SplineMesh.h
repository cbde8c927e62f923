#pragma once

#include <memory>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {
class Mesh;
class SplineCurve;
}  // namespace engine

// A bar that runs along the whole deck, such as a curb. `bottom` and `top` are distances from the curve,
// `front` and `back` are z coordinates.
struct SplineMeshBar {
    FIELDS(SplineMeshBar)
    float bottom = 0.0f, top = 0.0f;
    float front = 0.0f, back = 0.0f;
    engine::Color color = engine::Color::White();
    engine::Color otherColor = engine::Color::White();  // for every second segment
};

// Builds the mesh of a ramp's deck: bars that follow a curve.
class SplineMesh : public engine::Component {
    FIELDS(SplineMesh)
    int m_NumSegments = 10;
    std::vector<SplineMeshBar> m_Bars;

    std::shared_ptr<engine::Mesh> Build(const engine::SplineCurve& curve) const;  // in local coordinates
};
