/*
 * Follows the springs of the physics world and plays a sound when one changes its length quickly.
 * The edge callbacks keep the list of springs; after each fixed update, the rate of each spring is
 * computed from its two end nodes and compared with the thresholds. The list holds plain pointers
 * to edges, so an entry must be removed before its edge goes away.
 */
#include "view/audio/SpringAudioListener.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "foundation/NumberFormat.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/world/World.h"
#include "view/audio/SimAudio.h"

FIELDS_OF_DERIVED(SpringAudioListener, Kelo::Physics::Scene::ListenerBase,
                  ExpandVelocityThresholdToTriggerSound, CompressVelocityThresholdToTriggerSound,
                  soundCooldownTime, expandBig, expandSmall, compressBig, compressSmall, debugLogSounds)

// While this listener is disabled it isn't told which springs are removed, so forget all of them.
void SpringAudioListener::Disabled() {
    ListenerBase::Disabled();
    springDatas.Clear();
}

void SpringAudioListener::OnEdgeAdded(EdgeHandle& e) {
    if (e.material && e.material->isSpring) springDatas.Add({&e});
}

// Don't ask the edge's material here: it may have changed since the spring was added.
void SpringAudioListener::OnEdgeRemoved(EdgeHandle& e) {
    for (int i = 0; i < springDatas.Count(); i++) {
        if (springDatas[i].edge != &e) continue;
        // This may change the order of the list, which has no meaning here.
        springDatas.RemoveAtAndSwap(i);
        return;
    }
}

void SpringAudioListener::AfterWorldFixedUpdate() {
    if (springDatas.Count() == 0) return;
    // The solver stores velocities as the distance travelled in this many seconds.
    const float step = springDatas[0].edge->world->settings.deltaTimeForVelocityEdge;
    // With a step of almost 0 the rates become 0 instead of infinite, which triggers nothing at
    // the default thresholds.
    const float perSecond = step > 1e-6f ? 1.0f / step : 0.0f;
    for (SpringData& spring : springDatas) {
        const auto &from = spring.edge->node0->solverNode(), &to = spring.edge->node1->solverNode();
        // Only the relative velocity along the spring counts, so moving or turning as a whole
        // makes no sound. With ends at (0, 0) and (2, 0), the first at rest and the second moving
        // at (3.5, 1), the rate is 3.5.
        MaybePlaySound(spring, Dot((to.vel - from.vel) * perSecond, (to.pos - from.pos).normalized()));
    }
}

void SpringAudioListener::MaybePlaySound(SpringData& spring, float rate) const {
    constexpr float BigExpansion = 4.0f, BigCompression = -4.5f;  // metres per second
    float& sinceExpansion = spring.timeSinceExpansionLastTriggered;
    float& sinceCompression = spring.timeSinceCompressionLastTriggered;
    // Both timers advance even when nothing plays. They are separate, so a compression can sound
    // right after an expansion.
    sinceExpansion += engine::Time::FixedStep;
    sinceCompression += engine::Time::FixedStep;
    if (rate > ExpandVelocityThresholdToTriggerSound && sinceExpansion >= soundCooldownTime) {
        sinceExpansion = 0.0f;
        // By default a rate of 3.5 plays expandSmall and 5 plays expandBig. With a threshold of 4
        // or more, expandSmall would never play.
        Play(rate > BigExpansion ? expandBig : expandSmall, *spring.edge, rate, "Spring Expansion at ");
    } else if (rate < CompressVelocityThresholdToTriggerSound && sinceCompression >= soundCooldownTime) {
        sinceCompression = 0.0f;
        Play(rate < BigCompression ? compressBig : compressSmall, *spring.edge, rate,
             "Spring Compression at ");
    }
}

void SpringAudioListener::Play(const std::string& id, const EdgeHandle& edge, float rate,
                               const char* what) const {
    const Kelo::Math::Vec2 middle = (edge.node0->pos() + edge.node1->pos()) * 0.5f;
    // The pitch stays at 1, whatever the speed of the run.
    SimAudio::Play(id, {middle.x, middle.y}, false);
    if (debugLogSounds) engine::LogInfo(what + middle.ToString() + ", speed: " + FormatDecimals(rate, 2));
}
