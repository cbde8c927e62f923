#pragma once

#include <vector>

#include "physics/debug/LoggingWorldObject.h"
#include "physics/world/Definitions.h"
#include "physics/world/WorldObjectImpl.h"

namespace KeloPhysics {

class Edge;

// The scene's side of a joint: makes its handle, or gets one from the simulation, and shows it.
class Node : public LoggingWorldObject {
    FIELDS(Node)
    // A handle that waits for the next node that is made.
    static inline Kelo::Physics::NodePtr NodeComponent_ConstructionHandle;

    Kelo::Physics::NodeDefinition define;
    Kelo::Physics::NodeShapeDefinition shapeDefine;
    bool willSplit = false;  // several parts stand here, which hydraulics may move apart
    Kelo::Physics::NodePtr handle;
    std::vector<Edge*> edges;  // those that are enabled, in the order in which they came
    std::vector<engine::Ref<Node>> newSplitParts_forHydraulicsOnly;
    bool isInitialized = false;  // its parts stand, and it will never split again
    bool doNotDestroy = false;   // its object survives the next removal of the handle

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

    // A new handle at the object's place.
    void ReInit();
    // Puts the handle there, at rest.
    void ReInitPosition();
    // Looks as it is: free or fixed, and whether it will split.
    void UpdateRendererMaterial();

    bool isAddedToWorld() const;
    Kelo::Math::Vec2 pos() const;
    Kelo::Math::Vec2 smoothPos() const;  // where to draw it between two steps
    float CalcEffectiveRadius() const;
    // By height, then from left to right.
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
