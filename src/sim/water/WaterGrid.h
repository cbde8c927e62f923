#pragma once

#include <vector>

#include "engine/math/Vector2.h"

// One point of the surface. It swings up and down until its force is used up.
struct WaterNode {
    static constexpr float rippleSpeed = 9.5f;     // radians a second
    static constexpr float rippleDamping = 0.25f;  // force lost in a second

    engine::Vector2 origin;
    float force = 0.0f;
    float accumulator = 0.0f;  // phase of the swing, in radians

    void ApplyForce(float amount);
    void Update(float dt);
    float GetPointHeight() const;
};

// A circular wave that spreads over the surface and pushes each node once.
struct WaterWave {
    static constexpr float waveSpeed = 4.0f;
    static constexpr float waveLifeTime = 1.0f;

    engine::Vector2 origin;
    float forceMultiplier = 1.0f;
    float size = 0.01f;        // the radius
    float accumulator = 0.0f;  // the age
    std::vector<bool> affectedNodes;

    float GetForce() const { return forceMultiplier * (1.0f - accumulator / waveLifeTime); }
};

// The ripples on one WaterBlock. They are only visible, and don't influence the run.
struct WaterGrid {
    std::vector<WaterNode> nodes;  // row by row
    std::vector<WaterWave> waves;  // the oldest first
    int width = 0;
    int height = 0;

    static WaterGrid CreateGridOfSize(int width, int height);
    void Update(float dt);
    bool IsCalm() const;
    bool CanCreateWaves() const;  // at most five waves run at a time
    void CreateWaveAtPosition(engine::Vector2 pos, float force);
    float GetHeightAtPos(int x, int y) const;
    void ClearForce();
};
