/*
 * Checks what becomes of the pieces of a bridge when they are joined, break or come apart: the
 * layers they collide in, the mass edges lend to their joints, the turning of debris and the
 * release of split joints. Layers and masses are read after a step, because that is when they are
 * worked out, while the last two tests call the code in question directly.
 */
#include <gtest/gtest.h>

#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/CollisionLayerManager.h"
#include "physics/glue/DampenDebrisMovementManager.h"
#include "physics/world/VerletEditor.h"
#include "tests/physics/world/WorldScene.h"

using Kelo::Math::Vec2;
using Kelo::Physics::EdgePtr;
using Kelo::Physics::NodeHandle;
using Kelo::Physics::NodePtr;
using KeloPhysics::Edge;
using KeloPhysics::EdgeMaterial;
using KeloPhysics::Layer;
using KeloPhysics::Node;
using KeloPhysics::VerletEditor;
using KeloPhysics::World;

namespace {

std::shared_ptr<EdgeMaterial> MakeMaterial() {
    auto material = std::make_shared<EdgeMaterial>();
    material->strength = 1e9f;
    return material;
}

std::shared_ptr<EdgeMaterial> MakeRoad() {
    auto material = MakeMaterial();
    material->enableCollision = true;
    material->collisionRadius = 0.1f;
    return material;
}

Layer LayerOf(const Kelo::Physics::WorldObjectImpl& owner) {
    return owner.shapeHandleIndex.Get().layer;
}

}  // namespace

TEST(CollisionLayerManager, GivesEachPieceTheLayerOfWhatItHasBecome) {
    WorldScene scene;
    const auto road = MakeRoad(), steel = MakeMaterial(), debris = MakeRoad();
    debris->isDebris = true;
    Node& anchor = scene.AddNode({0.0f, 0.0f}, 0.0f, 0.1f);
    anchor.handle->isAnchor = true;
    Node& onRoad = scene.AddNode({1.0f, 0.0f}, 1.0f, 0.1f);
    Node& onSteel = scene.AddNode({1.0f, 1.0f}, 1.0f, 0.1f);
    Node& loose = scene.AddNode({2.0f, 2.0f}, 1.0f, 0.1f);
    Node& split = scene.AddNode({2.0f, 0.0f}, 1.0f, 0.1f);
    // The mark also changes the layer of the edge that ends here, `atSplit`, but not that of
    // `onRoad` at its other end.
    split.willSplit = true;
    Edge& whole = scene.AddEdge(anchor, onRoad, road);
    Edge& atSplit = scene.AddEdge(onRoad, split, road);
    // `onRoad` now has edges of both kinds and still counts as a road node, while `onSteel` has
    // only steel.
    scene.AddEdge(onRoad, onSteel, steel);
    Edge& broken = scene.AddEdge(loose, scene.AddNode({3.0f, 2.0f}, 0.0f), debris);
    // No edge has really broken here, so the layer of debris is set by hand.
    broken.layer = Layer::DebrisRoadEdge;
    scene.Step();
    EXPECT_EQ(LayerOf(*onRoad.handle), Layer::Bridge);  // in their first step, pieces don't collide
    scene.Step();
    EXPECT_EQ(LayerOf(*anchor.handle), Layer::AnchorNode);
    EXPECT_EQ(LayerOf(*onRoad.handle), Layer::RoadNode);
    EXPECT_EQ(LayerOf(*onSteel.handle), Layer::NonRoadNode);
    EXPECT_EQ(LayerOf(*loose.handle), Layer::DebrisRoadNode);
    EXPECT_EQ(LayerOf(*split.handle), Layer::SplitRoadNode);
    EXPECT_EQ(LayerOf(*whole.handle), Layer::RoadEdge);
    EXPECT_EQ(LayerOf(*atSplit.handle), Layer::RoadEdgeConnectedToSplitNode);
    EXPECT_EQ(LayerOf(*broken.handle), Layer::DebrisRoadEdge);
}

// Each edge gives half of its mass to each of its ends: (10 + 2 * 5) / 2 and 0.3 / 2.
TEST(EdgeMassManager, TakesBackWhatTheEdgeGave) {
    WorldScene scene;
    scene.world.settings.gravity = {};
    auto material = MakeMaterial();
    material->baseMass = 10.0f;
    material->massPerMeter = 5.0f;
    auto light = MakeMaterial();
    light->massPerMeter = 0.3f;
    Node& joint = scene.AddNode({0.0f, 0.0f}, 1e-7f);
    Edge& first = scene.AddEdge(scene.AddNode({2.0f, 0.0f}, 0.0f), joint, material);
    Edge& second = scene.AddEdge(scene.AddNode({0.0f, 1.0f}, 0.0f), joint, light);
    scene.Step();
    EXPECT_NEAR(joint.handle->mass(), 10.15f, 1e-5f);
    // The edge has another length and material now, as a piston has that broke. The joint must lose what it
    // once got.
    first.handle->solverEdge().length = 3.0f;
    first.handle->OverrideMaterial(light);
    // Worked out anew, the edge's half would be 3 * 0.3 / 2 = 0.45 and leave 9.7. It has to take
    // back the 10 it gave, and the exact check below allows no rounding error.
    first.SetEnabled(false);
    scene.Step();
    EXPECT_EQ(joint.handle->mass(), 0.15f + 1e-7f);
    // Just the joint's own 1e-7 remains, which is too little to count as dynamic.
    second.SetEnabled(false);
    scene.Step();
    EXPECT_FALSE(joint.handle->isDynamic());

    scene.world.useAlternativeStrengthSettings = true;
    // The alternative setting leaves out the base mass: 2 metres * 3 / 2 = 3, where the normal
    // settings would give 10.
    material->alternativeMassSettings = {true, 3.0f};
    scene.AddEdge(scene.AddNode({0.0f, 2.0f}, 0.0f), joint, material);
    scene.Step();
    EXPECT_NEAR(joint.handle->mass(), 3.0f, 1e-5f);
}

// A drag of 1 stops the turning at once. What remains is the speed of the centre of mass.
TEST(DampenDebrisMovementManager, SlowsOnlyHowDebrisTurns) {
    WorldScene scene;
    scene.world.settings.gravity = {};
    auto debris = MakeMaterial();
    debris->isDebris = true;
    Edge& edge = scene.AddEdge(scene.AddNode({0.0f, 0.0f}, 1.0f), scene.AddNode({0.0f, 1.0f}, 3.0f), debris);
    scene.Step();
    Kelo::Physics::Scene::DampenDebrisMovementManager& manager =
        scene.root.Add<Kelo::Physics::Scene::DampenDebrisMovementManager>();
    manager.angularDrag = 1.0f;
    // The centre of mass moves at (1 * 0.04 + 3 * 0) / 4 = 0.01 in x. Both nodes have the same
    // speed in y, along the edge, so that must not change at all.
    edge.handle->node0->solverNode().vel = {0.04f, 0.01f};
    edge.handle->node1->solverNode().vel = {0.0f, 0.01f};
    manager.AfterWorldFixedUpdate();
    for (const NodePtr& node : {edge.handle->node0, edge.handle->node1}) {
        EXPECT_NEAR(node->solverNode().vel.x, 0.01f, 1e-7f);
        EXPECT_EQ(node->solverNode().vel.y, 0.01f);
    }
}

// A pin holds two parts of a split joint together. Next to a spring it is removed at once, otherwise it is
// weakened first.
TEST(VerletEditor, LetsGoOfThePartsOfAJoint) {
    for (const bool hasSpring : {false, true}) {
        WorldScene scene;
        auto spring = MakeMaterial();
        spring->isSpring = hasSpring;
        Node& anchor = scene.AddNode({0.0f, 0.0f}, 0.0f);
        Node& part = scene.AddNode({0.0f, 0.0f}, 0.0f);
        scene.AddEdge(part, scene.AddNode({1.0f, 0.0f}), spring);
        scene.Step();
        anchor.handle->isSplittableAnchor = true;
        const EdgePtr pin = World::CreateEdge_Inner(anchor.handle, part.handle, {});
        // The pin has to be in the lists of both nodes as well as in the world.
        anchor.handle->pins = part.handle->pins = {pin};
        scene.world.AddEdge(pin, false);

        std::vector<EdgePtr> removed;
        EXPECT_EQ(VerletEditor::FindAllNodesPinnedToCluster({part.handle}).size(), 2u);
        // Both parts are in one group, so there is nothing to let go of and the pin stays.
        EXPECT_TRUE(VerletEditor::SeparateSplitNodeParts({{anchor.handle, part.handle}}, scene.world, removed)
                        .empty());
        part.handle->SetKinematic(true);
        // With `part` alone in its group, the pin leads out of it. It is either removed here or
        // returned to be weakened, and then it stays in the world.
        const auto toSoften = VerletEditor::SeparateSplitNodeParts({{part.handle}}, scene.world, removed);
        EXPECT_EQ(toSoften.size(), hasSpring ? 0u : 1u);
        EXPECT_EQ(removed.size(), hasSpring ? 1u : 0u);
        EXPECT_EQ(pin->isAddedToWorld(), !hasSpring);
        EXPECT_TRUE(anchor.handle->isKinematic());
        EXPECT_FALSE(part.handle->isKinematic());
        // The nodes forget the pin in both cases, even while it is still in the world.
        EXPECT_TRUE(anchor.handle->pins.empty());
        EXPECT_TRUE(part.handle->pins.empty());
    }
}
