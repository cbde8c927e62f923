#include <gtest/gtest.h>

#include "physics/bodies/NodeHandle.h"
#include "tests/physics/world/SimulationHash.h"
#include "tests/physics/world/WorldScene.h"

using Kelo::Math::Vec2;
using KeloPhysics::EdgeMaterial;
using KeloPhysics::Node;

namespace {

std::shared_ptr<const EdgeMaterial> MakeMaterial(float strength, bool isRoad) {
    auto material = std::make_shared<EdgeMaterial>();
    material->strength = strength;
    material->massPerMeter = 1.0f;
    material->enableCollision = isRoad;
    material->collisionRadius = isRoad ? 0.1f : 0.0f;
    return material;
}

// Builds a truss of 200 edges between two fixed ends, and blocks that fall on it and break it. `isBackwards`
// adds the same parts in the opposite order, which must not change the result.
void BuildBridge(WorldScene& scene, bool isBackwards) {
    constexpr int Panels = 50;
    const auto road = MakeMaterial(600.0f, true), steel = MakeMaterial(600.0f, false);
    // Joints are numbered from left to right: even ones on the deck, odd ones above it.
    std::vector<Node*> joints(2 * Panels + 1);
    struct Member {
        int from;
        int to;
        bool isRoad;
    };
    std::vector<Member> members{{0, 3, false}};
    for (int i = 0; i < 2 * Panels; i++) members.push_back({i, i + 1, false});
    for (int i = 0; i < 2 * Panels - 1; i++) members.push_back({i, i + 2, i % 2 == 0});

    const auto place = [isBackwards](size_t i, size_t count) { return isBackwards ? count - 1 - i : i; };
    for (size_t k = 0; k < joints.size(); k++) {
        const size_t i = place(k, joints.size());
        joints[i] = &scene.AddNode({i * 0.75f, i % 2 ? 1.3f : 0.0f}, i % (2 * Panels) ? 0.01f : 0.0f, 0.12f);
    }
    for (size_t k = 0; k < members.size(); k++) {
        const Member& member = members[place(k, members.size())];
        Node* ends[] = {joints[member.from], joints[member.to]};
        scene.AddEdge(*ends[isBackwards], *ends[!isBackwards], member.isRoad ? road : steel);
    }
    for (int i = 0; i < 5; i++) scene.AddBox({12.0f + 12.0f * i, 4.0f + i}, {2.0f, 1.0f}, 20.0f);
    scene.AddBox({37.5f, -10.0f}, {120.0f, 2.0f}, 0.0f, KeloPhysics::Layer::Terrain);
}

struct Result {
    std::string hashes;  // a line for each frame
    int broken = 0;
};

Result Simulate(bool isWarmStarted, bool isBackwards, bool isInPlainOrder = false) {
    Result result;
    WorldScene scene;
    scene.world.settings.bodyContact.useContactWarmstarting = isWarmStarted;
    scene.world.settings.bridgeContact.useContactWarmstarting = isWarmStarted;
    // Post projection without any passes changes nothing, but it prevents solving edges at the same time.
    scene.world.settings.usePostProjection = isInPlainOrder;
    scene.world.settings.posSubIterations = 0;
    BuildBridge(scene, isBackwards);
    scene.Step();
    const size_t whole = scene.world.edgeHandles.size();
    EXPECT_EQ(whole, 200u);
    for (int frame = 0; frame < 300; frame++) {
        scene.Step();
        scene.EndFrame();
        SimulationHash hash;
        hash.Add(scene.world);
        result.hashes += std::to_string(hash.Value()) + "\n";
    }
    result.broken = static_cast<int>(whole - scene.world.edgeHandles.size());
    return result;
}

}  // namespace

using Determinism = testing::TestWithParam<bool>;
INSTANTIATE_TEST_SUITE_P(WarmStart, Determinism, testing::Bool());

// The hashes are also written to a file, which has to be the same for every build.
TEST_P(Determinism, ACollapsingBridgeFallsTheSameWayEveryTime) {
    const Result first = Simulate(GetParam(), false);
    // Other allocations in between give all objects other addresses, which must not matter either.
    std::vector<std::unique_ptr<char[]>> otherAllocations;
    for (size_t i = 1; i < 2000; i++) otherAllocations.push_back(std::make_unique<char[]>(i * 7 % 500 + 1));
    for (size_t i = 0; i < otherAllocations.size(); i += 3) otherAllocations[i].reset();
    const Result second = Simulate(GetParam(), true);
    EXPECT_EQ(first.hashes, second.hashes);
    EXPECT_EQ(first.hashes, Simulate(GetParam(), false, true).hashes);
    EXPECT_GE(first.broken, 20);
    SimulationHash::Write(GetParam() ? "collapse_warm" : "collapse", first.hashes);
}
