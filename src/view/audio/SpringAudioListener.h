#pragma once

#include <string>
#include <vector>

#include "foundation/FastList.h"
#include "physics/glue/listeners/ListenerBase.h"
#include "physics/world/IEdgeBreakListener.h"
#include "physics/world/IEdgeListener.h"
#include "physics/world/IWorldListener.h"

// A spring of the running bridge, and how long ago it made its sounds.
struct SpringData {
    static constexpr float Never = 1.7014117e38f;  // half of the largest float, so it can still grow

    Kelo::Physics::EdgeHandle* edge = nullptr;
    float timeSinceExpansionLastTriggered = Never;
    float timeSinceCompressionLastTriggered = Never;
};

// Plays a sound when a spring of the bridge is stretched or compressed quickly.
class SpringAudioListener : public Kelo::Physics::Scene::ListenerBase,
                            public Kelo::Physics::IEdgeListener,
                            public Kelo::Physics::IEdgeBreakListener,
                            public KeloPhysics::IWorldListener {
    FIELDS(SpringAudioListener)
    using EdgeHandle = Kelo::Physics::EdgeHandle;
    using NodeHandle = Kelo::Physics::NodeHandle;

    // How fast a spring gets longer, in metres per second; negative when it gets shorter.
    float ExpandVelocityThresholdToTriggerSound = 3.0f;
    float CompressVelocityThresholdToTriggerSound = -2.5f;
    float soundCooldownTime = 0.5f;  // seconds, for each spring and direction
    // Ids of the sounds; the big ones are for faster movements.
    std::string expandBig = "[None]", expandSmall = "[None]", compressBig = "[None]",
                compressSmall = "[None]";
    bool debugLogSounds = false;

    FastList<SpringData> springDatas;

    void Disabled() override;

    void OnEdgeAdded(EdgeHandle& e) override;
    void OnEdgeRemoved(EdgeHandle& e) override;
    void OnEdgeDetachedFromNode(EdgeHandle&, NodeHandle&) override {}
    void OnEdgeAttachedToNode(EdgeHandle&, NodeHandle&) override {}
    bool OnEdgeBroken(EdgeHandle&) override { return true; }

    void BeforeStep() override {}
    void AfterWorldCleared() override { springDatas.Clear(); }
    void AfterWorldFrameUpdate() override {}
    void AfterWorldFixedUpdate() override;

  private:
    void MaybePlaySound(SpringData& spring, float rate) const;
    void Play(const std::string& id, const EdgeHandle& edge, float rate, const char* what) const;
};
