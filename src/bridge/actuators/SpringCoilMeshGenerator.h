#pragma once

#include <memory>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Mesh;
class SkinnedMeshRenderer;
}  // namespace engine

// Generates the mesh of a spring's coil. The mesh itself is a flat ring of several loops; a bone at each end
// pulls it apart into a helix, so it can follow a moving spring without being generated again.
class SpringCoilMeshGenerator : public engine::Component {
    FIELDS(SpringCoilMeshGenerator)

    engine::Ref<engine::SkinnedMeshRenderer> renderer;
    engine::Ref<engine::SceneObject> rootJointA;
    engine::Ref<engine::SceneObject> leafJointB;
    float singleCoilLength = 0.15f;
    float numLoopsToGenerate = 1.0f;
    int numVertsInCrossSection = 5;
    float numCrossSectionsInLoop = 8.77f;
    float loopRadius = 0.1f;
    float crossSectionRadius = 0.025f;
    bool hardEdges = true;
    float crossSectionAngleOffset = 0.0f;
    float coilTwistsPerRevolution = 0.83f;
    float separationFromNodeCenter = 0.1f;

    std::shared_ptr<engine::Mesh> GenerateCoilMesh() const;
    void AssignMesh(std::shared_ptr<engine::Mesh> mesh);
    void SetPositionFromTo(engine::Vector3 from, engine::Vector3 to, engine::Vector3 forwardHint,
                           engine::Vector3 offset);
    // Scales the bones so that the wire keeps its thickness when the coil is pulled apart.
    void AdjustStretchedScale();
    void UpdateSkinnedRendererLocalBounds();
    void Init() {}
};
