/*
 * Lets a bridge collapse twice in one process and checks that both runs agree bit for bit. Each
 * run builds the same scene, steps it for 300 frames and writes one hash of the world's state for
 * each frame. Between the runs the heap is stirred up, so that results which depend on addresses
 * would differ. The hashes can also be written to a file, to compare them with those of another
 * build.
 */
#include <gtest/gtest.h>

#include <bit>
#include <cstdlib>

#include "engine/Files.h"
#include "physics/NodeHandle.h"
#include "tests/physics/WorldScene.h"

using Kelo::Math::Vec2;
using KeloPhysics::EdgeMaterial;
using KeloPhysics::Node;

namespace {

// The order of the values counts, since each one is mixed in before the multiplication. Unsigned
// overflow wraps around, so the result is well defined.
class Hash {
  public:
    // Takes the bits and not the value: 0.0 and -0.0 compare equal but hash differently, so even
    // that difference is noticed.
    void Add(float value) { Add(std::bit_cast<uint32_t>(value)); }
    void Add(Vec2 v) { Add(v.x), Add(v.y); }
    void Add(uint32_t bits) { m_Value = (m_Value ^ bits) * 1099511628211u; }
    uint64_t Value() const { return m_Value; }

  private:
    // Must not be 0, or leading zero words would leave no trace.
    uint64_t m_Value = 14695981039346656037u;
};

// Only road edges collide, so the blocks land on the deck and not on the steel.
std::shared_ptr<const EdgeMaterial> MakeMaterial(float strength, bool isRoad) {
    auto material = std::make_shared<EdgeMaterial>();
    material->strength = strength;
    material->massPerMeter = 1.0f;
    material->enableCollision = isRoad;
    material->collisionRadius = isRoad ? 0.1f : 0.0f;
    return material;
}

// A truss of 200 members between two fixed ends, too weak for the blocks that fall on it.
void BuildBridge(WorldScene& scene) {
    constexpr int Panels = 50;
    const auto road = MakeMaterial(600.0f, true), steel = MakeMaterial(600.0f, false);
    std::vector<Node*> deck, top;
    // The first and the last node have mass 0, which fixes them.
    for (int i = 0; i <= Panels; i++)
        deck.push_back(&scene.AddNode({i * 1.5f, 0.0f}, i % Panels == 0 ? 0.0f : 0.01f, 0.12f));
    for (int i = 0; i < Panels; i++) top.push_back(&scene.AddNode({i * 1.5f + 0.75f, 1.3f}, 0.01f, 0.12f));
    for (int i = 0; i < Panels; i++) {
        scene.AddEdge(*deck[i], *deck[i + 1], road);
        scene.AddEdge(*deck[i], *top[i], steel);
        scene.AddEdge(*top[i], *deck[i + 1], steel);
        if (i > 0) scene.AddEdge(*top[i - 1], *top[i], steel);
    }
    // 50 panels give 50 * 3 + 49 = 199 members, and this one makes 200.
    scene.AddEdge(*deck[0], *top[1], steel);
    // Each block starts 1 higher than the one before, so they hit the deck one after another.
    for (int i = 0; i < 5; i++) scene.AddBox({12.0f + 12.0f * i, 4.0f + i}, {2.0f, 1.0f}, 20.0f);
    scene.AddBox({37.5f, -10.0f}, {120.0f, 2.0f}, 0.0f, KeloPhysics::Layer::Terrain);
}

struct Result {
    std::string hashes;  // a line for each frame
    int broken = 0;
};

Result Simulate() {
    Result result;
    WorldScene scene;
    BuildBridge(scene);
    scene.Step();
    const size_t whole = scene.world.edgeHandles.size();
    EXPECT_EQ(whole, 200u);
    for (int frame = 0; frame < 300; frame++) {
        scene.Step();
        scene.EndFrame();
        // A new hash for each frame, so the first line that differs tells when two runs part.
        Hash hash;
        for (const auto& node : scene.world.solverNodesAL) hash.Add(node.pos), hash.Add(node.vel);
        for (const auto& edge : scene.world.solverEdges) hash.Add(edge.sumFullImpulsesInFrame);
        for (const auto& body : scene.world.bodyStates) {
            hash.Add(body.motion.com), hash.Add(body.motion.linVel);
            hash.Add(body.motion.angle), hash.Add(body.motion.angVel);
        }
        result.hashes += std::to_string(hash.Value()) + "\n";
    }
    result.broken = static_cast<int>(whole - scene.world.edgeHandles.size());
    return result;
}

}  // namespace

// The other build has to write the same file: the test command compares them.
TEST(Determinism, ACollapsingBridgeFallsTheSameWayEveryTime) {
    const Result first = Simulate();
    std::vector<std::unique_ptr<char[]>> otherAllocations;
    for (size_t i = 1; i < 2000; i++) otherAllocations.push_back(std::make_unique<char[]>(i * 7 % 500 + 1));
    // Frees every third block to leave gaps of various sizes. The rest stays allocated during the
    // second run.
    for (size_t i = 0; i < otherAllocations.size(); i += 3) otherAllocations[i].reset();
    const Result second = Simulate();
    EXPECT_EQ(first.hashes, second.hashes);
    // A bridge that held would make the comparison far too easy.
    EXPECT_GE(first.broken, 20);
    if (const char* folder = std::getenv("ZORVANE_HASHES"))
        engine::WriteTextFile(engine::JoinPath(folder, "collapsing_bridge.txt"), first.hashes);
}
