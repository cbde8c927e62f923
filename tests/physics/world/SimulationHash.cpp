/*
 * Folds the exact bits of a world's motion into one running number and writes such numbers as
 * text, so that runs can be compared.
 */
#include "tests/physics/world/SimulationHash.h"

#include <bit>
#include <cstdlib>

#include "engine/core/Files.h"
#include "physics/world/World.h"

using KeloPhysics::World;

void SimulationHash::Add(const World& world) {
    // Each value must have 32 bits for the cast. Their order counts too, so objects stored in
    // another order give another hash.
    const auto add = [this](auto... values) {
        ((m_Value = (m_Value ^ std::bit_cast<uint32_t>(values)) * 1099511628211u), ...);
    };
    for (const auto& node : world.solverNodesAL) add(node.pos.x, node.pos.y, node.vel.x, node.vel.y);
    for (const auto& edge : world.solverEdges) add(edge.sumFullImpulsesInFrame);
    for (const auto& body : world.bodyStates) {
        const auto& motion = body.motion;
        add(motion.com.x, motion.com.y, motion.linVel.x, motion.linVel.y, motion.angle, motion.angVel);
    }
}

void SimulationHash::Write(const std::string& name, const std::string& hashes) {
    if (const char* folder = std::getenv("ZORVANE_HASHES"))
        engine::WriteTextFile(engine::JoinPath(folder, name + ".txt"), hashes);
}

HashedRun::HashedRun(std::string name) : m_Name(std::move(name)) {
    World::instance()->worldListeners.push_back(this);
}

// The world instance must still exist here. The last line also covers the steps since the last
// full 60, which would otherwise be missing.
HashedRun::~HashedRun() {
    std::erase(World::instance()->worldListeners, static_cast<KeloPhysics::IWorldListener*>(this));
    SimulationHash::Write(m_Name, m_Lines + std::to_string(m_Hash.Value()) + "\n");
}

void HashedRun::AfterWorldFixedUpdate() {
    m_Hash.Add(*World::instance());
    if (++m_Steps % 60 == 0) m_Lines += std::to_string(m_Hash.Value()) + "\n";
}
