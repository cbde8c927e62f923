/*
 * Simulates ripples in two stages. Waves are rings that widen with each Update and push the nodes
 * they reach, and each pushed node then swings by itself along a sine until damping has used up
 * its force. GetHeightAtPos reads the swing of one node, and ClearForce stops everything at once.
 */
#include "sim/water/WaterGrid.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"

void WaterNode::ApplyForce(float amount) {
    // A node at rest starts at phase 0, so it rises smoothly from the level surface. One that
    // still swings keeps its phase, as a reset would make it jump.
    if (engine::Approximately(force, 0.0f)) accumulator = 0.0f;
    constexpr float MaxForce = 0.85f;
    // The cap also limits the time: 0.85 at a loss of 0.25 a second is gone after 3.4 seconds.
    force = engine::Clamp(force + amount, 0.0f, MaxForce);
}

void WaterNode::Update(float dt) {
    force = std::max(force - rippleDamping * dt, 0.0f);
    accumulator += rippleSpeed * dt;
}

float WaterNode::GetPointHeight() const {
    return force > 0.0f ? engine::Sin(accumulator) * force : 0.0f;
}

WaterGrid WaterGrid::CreateGridOfSize(int width, int height) {
    WaterGrid grid{{}, {}, width, height};
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
            grid.nodes.push_back({{static_cast<float>(x), static_cast<float>(y)}});
    return grid;
}

void WaterGrid::Update(float dt) {
    constexpr float RingWidth = 0.1f, SpentForce = 0.01f;
    auto spent = waves.end();
    for (auto wave = waves.begin(); wave != waves.end(); ++wave) {
        wave->size += dt * WaterWave::waveSpeed;
        wave->accumulator += dt;
        for (size_t i = 0; i < nodes.size(); i++) {
            const float fromRing = std::fabs(Distance(nodes[i].origin, wave->origin) - wave->size);
            // At a dt of 0.02 the ring moves 0.08, less than the band of 0.2 around it, so it
            // doesn't jump over nodes. The bands of successive steps overlap, and the flag
            // prevents a second push.
            if (wave->affectedNodes[i] || !(fromRing < RingWidth)) continue;
            nodes[i].ApplyForce(wave->GetForce());
            wave->affectedNodes[i] = true;
        }
        if (wave->GetForce() < SpentForce) spent = wave;
    }
    for (WaterNode& node : nodes) node.Update(dt);
    // Erasing waits until the loop is over, as it invalidates iterators. One wave at most goes in
    // each step.
    if (spent != waves.end()) waves.erase(spent);
}

bool WaterGrid::IsCalm() const {
    // The exact comparison works because Update clamps the force to exactly 0.
    return waves.empty() &&
           std::ranges::all_of(nodes, [](const WaterNode& node) { return node.force == 0.0f; });
}

bool WaterGrid::CanCreateWaves() const {
    return waves.size() < 5;
}

void WaterGrid::CreateWaveAtPosition(engine::Vector2 pos, float force) {
    WaterWave& wave = waves.emplace_back();
    wave.origin = pos;
    wave.forceMultiplier = force;
    // There is one flag for each node, with the same index, so the number of nodes mustn't change
    // while a wave runs.
    wave.affectedNodes.resize(nodes.size());
}

float WaterGrid::GetHeightAtPos(int x, int y) const {
    // Nodes are stored row by row: with a width of 10, x 3 and y 2 give index 23. The position
    // must lie inside the grid.
    return nodes[static_cast<size_t>(x + y * width)].GetPointHeight();
}

void WaterGrid::ClearForce() {
    for (WaterNode& node : nodes) node.force = 0.0f;
    waves.clear();
}
