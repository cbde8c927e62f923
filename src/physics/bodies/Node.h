#pragma once

#include <vector>

#include "physics/debug/LoggingWorldObject.h"
#include "physics/world/Definitions.h"
#include "physics/world/WorldObjectImpl.h"

namespace KeloPhysics {

class Edge;

// A joint of the bridge as a scene object. The simulation knows only its handle, which a node makes when it
// is created. Where the simulation itself has added a joint (where an edge broke, say), the handle comes
// first, and the node is made for it.
class Node : public LoggingWorldObject {
    FIELDS(Node)
    // The next node that is created takes this handle instead of making one.
    static inline Kelo::Physics::NodePtr NodeComponent_ConstructionHandle;

    Kelo::Physics::NodeDefinition define;
    Kelo::Physics::NodeShapeDefinition shapeDefine;
    bool willSplit = false;  // the joint has several parts, which hydraulics may move apart
    Kelo::Physics::NodePtr handle;
    std::vector<Edge*> edges;  // the enabled edges at this node, in the order in which they were enabled
    // The nodes of all parts of the joint, this one included; empty until the joint is split.
    std::vector<engine::Ref<Node>> newSplitParts_forHydraulicsOnly;
    bool isInitialized = false;  // set when the node first joins the world, which splits it if it has parts
    bool doNotDestroy = false;   // set while the world takes the handle out: the scene object then stays

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

    // Replaces the handle by a new one.
    void ReInit();
    // Moves the handle to the position of the object, without any velocity.
    void ReInitPosition();
    // Shows whether the node is fixed and whether it will split.
    void UpdateRendererMaterial();

    bool isAddedToWorld() const;
    Kelo::Math::Vec2 pos() const;
    Kelo::Math::Vec2 smoothPos() const;  // where to draw the node between two steps
    float CalcEffectiveRadius() const;   // the collision radius; if none is set, half the size of the object
    // Lower nodes come first, and those of one height from left to right.
    int CompareTo(const Node& other) const;

    // Scenes of older versions kept the settings in these fields.
    uint8_t sVersion = 6;
    float mass = 1.0f;
    bool isKinematic = false;
    bool enableCollision = false;
    Layer layer{};
    float collisionRadius = 0.0f;
    std::shared_ptr<const SurfaceMaterial> physicsMaterial;
    float surfaceVelocity = 0.0f;
    CollisionGroup collisionGroup = CollisionGroup::Bridge;

  private:
    void Version();
    Kelo::Physics::NodePtr CreateHandle() const;
};

}  // namespace KeloPhysics
