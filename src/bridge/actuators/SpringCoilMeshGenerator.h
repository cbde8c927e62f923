#pragma once

#include <memory>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Mesh;
class SkinnedMeshRenderer;
}  // namespace engine

// A coil of wire, built flat and stretched into a helix by a bone at each of its ends.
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
    // Stretching must not flatten the wire.
    void AdjustStretchedScale();
    void UpdateSkinnedRendererLocalBounds();
    void Init() {}
};
