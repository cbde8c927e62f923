/*
 * Turns the description of a node's collision into that of a shape, and resets the description of
 * an edge.
 */
#include "physics/world/Definitions.h"

#include "engine/content/FieldValues.h"
#include "physics/joints/Hydraulics.h"
#include "physics/math/shapes/SurfaceMaterial.h"

namespace Kelo::Physics {

FIELDS_OF(NodeDefinition, isKinematic, mass)
FIELDS_OF(NodeShapeDefinition, enableCollision, layer, collisionRadius, physicsMaterial, surfaceVelocity,
          collisionGroup)
FIELDS_OF(HydraulicsDefinition, targetLengthFractionDelta, acceleration, maxSpeed)

void EdgeDefinition::InitDefaults() {
    // A fresh object supplies the values, so the initialisers in the header stay the only place
    // that holds the defaults.
    const EdgeDefinition defaults;
    lengthOverride = defaults.lengthOverride;
    stiffness = defaults.stiffness;
    damping = defaults.damping;
    forceDamping = defaults.forceDamping;
}

// Nodes collide as circles: `vertices` stays empty and `lengthX` stays 0, as neither is set here.
ShapeDefinition::ShapeDefinition(const NodeShapeDefinition& node)
    : enableCollision(node.enableCollision),
      type(KeloPhysics::Shape::Type::Circle),
      radius(node.collisionRadius),
      physicsMaterial(node.physicsMaterial),
      collisionGroup(static_cast<int16_t>(node.collisionGroup)),
      layer(node.layer),
      recollisionType(KeloPhysics::RecollisionType::DistanceOnly),
      tmpSurfaceVelocity(node.surfaceVelocity) {}

}  // namespace Kelo::Physics
