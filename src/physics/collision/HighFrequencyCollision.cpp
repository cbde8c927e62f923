#include "physics/collision/HighFrequencyCollision.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"
#include "physics/bodies/RigidbodyState.h"
#include "physics/solver/Solver.h"
#include "physics/solver/SolverSettings.h"

namespace KeloPhysics {

using Kelo::Physics::SolverSettings;
using Motion = CollisionInfo::Motion;

namespace {

// At which moments of the physics step the search for contacts is repeated.
struct Slicing {
    int count;   // how many integrations the solver will take in this step
    int stride;  // how many of them lie between two searches
};

// Between two searches, a pair should go no farther than maxContactPointDistance, the distance from which
// contacts act. A pair that is too fast for that gets a longer distance. Slow pairs need only one or two
// searches in a step; these fit only a step of four integrations.
Slicing ChooseSlicing(const ShapePair& pair, const SolverSettings& settings, float maxContactPointDistance,
                      CollisionInfo& info) {
    const int count = settings.integrateInSolverIterations ? settings.numIterations : 1;
    if (!settings.betterFastCollisionSlicing) return {count, 1};

    // The relative displacement in the whole step. Velocities are displacements per integration.
    const float distance = Distance(pair.handle0.fastLinearVel, pair.handle1.fastLinearVel) *
                           settings.frameDeltaTime / settings.deltaTimeForVelocity;
    const int needed = engine::ToInt(std::ceil(distance / (maxContactPointDistance * 0.99f)));
    if (count < needed)
        info.maxContactPointDistance_experiment = maxContactPointDistance * float(needed) / float(count);
    if (count <= needed || count != 4 || !settings.betterSlowCollisionSlicing) return {count, 1};

    const int coarse = engine::ToInt(std::ceil(distance / (maxContactPointDistance * 0.5f)));
    return {count, coarse < 2 ? 4 : coarse == 2 ? 2 : 1};
}

// The motions of two shapes' owners on their way through the step.
struct MovingPair {
    Motion motion0;
    Motion motion1;
    Vec2 com0;
    Vec2 com1;

    MovingPair(const ShapePair& pair, const SolverSettings& settings)
        : motion0(pair.motion0),
          motion1(pair.motion1),
          com0(pair.handle0.GetCom_InCollide()),
          com1(pair.handle1.GetCom_InCollide()) {
        Kelo::Physics::Solver::ClipVelocityOfSingleMotion_4HFCD(motion0, settings);
        Kelo::Physics::Solver::ClipVelocityOfSingleMotion_4HFCD(motion1, settings);
    }

    void Integrate(int times, const SolverSettings& settings) {
        using Kelo::Physics::Solver::IntegrateSingleMotion_NoClipVelocities_4HFCD;
        for (int i = 0; i < times; ++i) {
            IntegrateSingleMotion_NoClipVelocities_4HFCD(motion0, settings.deltaTimeForVelocity, settings);
            IntegrateSingleMotion_NoClipVelocities_4HFCD(motion1, settings.deltaTimeForVelocity, settings);
        }
    }
    Vec2 RelativeVelocity() const { return motion1.linVel - motion0.linVel; }
};

// Looks for contacts where both shapes are now. With welding, it looks where they will be one integration
// later, and then subtracts that offset from the result again.
void CollideOnce(const MovingPair& pair, bool isWelding, CollisionHandler handler, HandlerInput& input,
                 HandlerOutput& output) {
    const Vec2 ahead0 = isWelding ? pair.motion0.linVel : Vec2::zero;
    const Vec2 ahead1 = isWelding ? pair.motion1.linVel : Vec2::zero;
    input.wTa = RigidbodyState::CalcTransform2(pair.motion0, pair.com0);
    input.wTb = RigidbodyState::CalcTransform2(pair.motion1, pair.com1);
    input.wTa.position += ahead0;
    input.wTb.position += ahead1;
    output.closestFeatureIdx = 0;
    handler(input, output);
    for (int i = 0; i < output.numInfos; ++i) {
        CollisionInfo& info = output.GetInfo(i);
        info.distance -= Dot(info.normal, ahead1 - ahead0);
        info.contactPoint0 -= ahead0;
        info.contactPoint1 -= ahead1;
        info.CacheValues(pair.motion0, pair.motion1);
    }
}

// Converts the contacts to where both shapes were when the step began. If the shapes are already parting,
// this makes them overlap at the start, and that overlap has to be accepted: the solver would otherwise push
// them apart because of it.
void MoveToStart(const ShapePair& pair, Vec2 relativeVelocity, int numIntegrations,
                 float penetrationCorrectionPerFrame, HandlerOutput& output) {
    for (int i = 0; i < output.numInfos; ++i) {
        CollisionInfo& info = output.GetInfo(i);
        const float parting = Dot(info.normal, relativeVelocity);
        if (parting > Zv::Mathf::Epsilon)
            output.info0.ModifyReferenceDepth(
                i, -parting * float(numIntegrations) - penetrationCorrectionPerFrame);
        info.distance = info.DistanceAt(pair.motion0, pair.motion1);
    }
}

}  // namespace

void RunHighFrequencyCollision(const ShapePair& pair, CollisionHandler handler, HandlerInput& input,
                               HandlerOutput& output, const SolverSettings& settings,
                               float maxContactPointDistance, float penetrationCorrectionPerFrame) {
    const auto [count, stride] = ChooseSlicing(pair, settings, maxContactPointDistance, output.info0);
    MovingPair moving(pair, settings);

    // For a fast pair, the next search is one integration later. With welding, that search itself looks
    // another integration ahead, and the body may be behind the road by then. So contacts already count from
    // as far away as the pair goes in two integrations.
    const float reach = 2.0f * Distance(pair.handle0.fastLinearVel, pair.handle1.fastLinearVel);
    input.collisionTolerance = std::max(input.collisionTolerance, reach);
    input.maxDistForNewPoint = std::max(input.maxDistForNewPoint, reach);

    CollideOnce(moving, false, handler, input, output);
    HandlerOutput lastGood = output;
    int foundAt = 0;  // how many integrations led to the contacts that are kept
    Vec2 lastNormal = output.numInfos > 0 ? output.GetInfo(output.closestFeatureIdx).normal : Vec2::zero;
    for (int at = stride; at <= count; at += stride) {
        moving.Integrate(stride, settings);
        CollideOnce(moving, settings.enableWelding, handler, input, output);
        if (output.numInfos == 0) continue;

        const CollisionInfo& closest = output.GetInfo(output.closestFeatureIdx);
        const bool isParting = Dot(closest.normal, moving.RelativeVelocity()) > 0.0f;
        // Metres. A contact that overlaps by more was found too late, and the last one before it is used.
        const bool isDeep = closest.distance < (settings.enableWelding ? -0.05f : -1e-4f);
        if (!isDeep && !isParting) {
            lastGood = output;
            foundAt = at;
            lastNormal = closest.normal;
            continue;
        }
        // The shapes have touched and are parting. This contact counts, unless its normal has turned by more
        // than 135 degrees: then the body has passed through the road.
        if (settings.enableWelding && !isDeep && Dot(lastNormal, closest.normal) > -0.7071069f)
            foundAt = at;
        else
            output = lastGood;
        break;
    }

    const bool isOneAhead = foundAt > 0 && settings.enableWelding;
    MoveToStart(pair, moving.RelativeVelocity(), foundAt + isOneAhead, penetrationCorrectionPerFrame, output);
}

}  // namespace KeloPhysics
