#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/content/Fields.h"
#include "physics/math/Layer.h"
#include "physics/math/shapes/Shape.h"

namespace KeloPhysics {

struct EdgeMaterial;

// Impulses move only what is Dynamic. Kinematic things stay, or travel with a velocity of their own.
enum class MotionType { Kinematic = 0, Dynamic = 1 };

// Shapes of one group never touch each other. Each body that can move has a group of its own, above these.
enum class CollisionGroup : int16_t { Fixed = 0, Bridge = 1, Vehicles = 2 };

// Which shapes take part in the continuous collision detection for fast bodies (HighFrequencyCollision). The
// values are bits: a pair is tested if one of its shapes has the bit of bodies and the other that of roads.
enum class RecollisionType : uint8_t { None = 0, DistanceOnly = 1, Full_Rigidbody = 2, Full_RoadSegment = 4 };

}  // namespace KeloPhysics

namespace Kelo::Physics {

// What a node, its shape and an edge are made from.
struct NodeDefinition {
    FIELDS(NodeDefinition)
    bool isKinematic = false;
    float mass = 1.0f;
};

struct NodeShapeDefinition {
    FIELDS(NodeShapeDefinition)
    bool enableCollision = false;
    KeloPhysics::Layer layer{};
    float collisionRadius = 0.0f;
    std::shared_ptr<const KeloPhysics::SurfaceMaterial> physicsMaterial;
    float surfaceVelocity = 0.0f;  // metres per second, see Shape::tmpSurfaceVelocity
    KeloPhysics::CollisionGroup collisionGroup = KeloPhysics::CollisionGroup::Bridge;
};

struct EdgeDefinition {
    float lengthOverride = -1.0f;  // below 0, the length is the distance between its nodes
    std::shared_ptr<const KeloPhysics::EdgeMaterial> material;
    // Nothing reads these three fields.
    float stiffness = 1.0f;
    float damping = 1.0f;
    bool forceDamping = false;

    void InitDefaults();  // resets all but the material
};

// What the shape of a node or an edge is made from.
struct ShapeDefinition {
    bool enableCollision = false;
    KeloPhysics::Shape::Type type = KeloPhysics::Shape::Type::Circle;
    float radius = 0.0f;
    std::vector<Kelo::Math::Vec2> vertices;
    std::shared_ptr<const KeloPhysics::SurfaceMaterial> physicsMaterial;
    int16_t collisionGroup = 0;
    KeloPhysics::Layer layer{};
    KeloPhysics::RecollisionType recollisionType{};
    float tmpSurfaceVelocity = 0.0f;
    float lengthX = 0.0f;  // the whole length of a segment; circles ignore it

    ShapeDefinition() = default;
    ShapeDefinition(const NodeShapeDefinition& node);
};

}  // namespace Kelo::Physics
