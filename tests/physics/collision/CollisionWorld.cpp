/*
 * Runs a shortened physics step on plain lists. Body states are copied into the solver's motions,
 * possible pairs are found and matched with remembered contacts, and the contacts are computed and
 * solved before the motions are copied back. A body has the same index in `bodies`, `bodyStates`
 * and the motions; motions of road segments come after those of the bodies. Contacts outlive a
 * step only through the cache, so the order of the calls around it matters.
 */
#include "tests/physics/collision/CollisionWorld.h"

#include "engine/math/Numbers.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/math/shapes/InertiaComputer.h"
#include "physics/solver/Solver.h"

using namespace KeloPhysics;
using namespace Kelo::Physics;

CollisionWorld::CollisionWorld() {
    settings.frameDeltaTime = 1.0f / 60.0f;
    settings.CacheValuesForFrame(m_TimeElapsed);
    // Both searches share one tolerance. With a smaller one in the broad phase, pairs would be
    // missing that the contact search still wants to see.
    collide.collisionTolerance = broadphase.collisionTolerance = settings.collisionTolerance;
    collide.maxContactPointDistance = settings.maxContactPointDistance;
}

void CollisionWorld::Body::SetVelocity(Vec2 unitsPerSecond) {
    // Motions store the way covered in `deltaTimeForVelocity`, not in a second, hence the factor.
    // The shape handle has a velocity of its own that has to agree, so the body must already have
    // its handle.
    motion().linVel = unitsPerSecond * m_World.settings.deltaTimeForVelocity;
    handle().fastLinearVel = motion().linVel;
}

CollisionWorld::Body& CollisionWorld::AddBody(PolygonShape shape, Vec2 position, float mass, float degrees) {
    const auto index = int(bodies.size());
    // The body is allocated on its own so that its address stays the same when `bodies` grows; the
    // shape handle below points to it and to its shape.
    Body& body = *bodies.emplace_back(std::make_unique<Body>(*this, std::move(shape), index));
    RigidbodyState& state = bodyStates.emplace_back();
    state.motion.com = position;
    state.motion.angle = degrees * engine::DegreesToRadians;
    // Without mass the inverse mass and inertia keep their defaults, which also avoids dividing by
    // zero.
    if (mass > 0.0f) {
        const InertiaInfo info = InertiaComputer::ComputeInfoFromPolygon(body.shape);
        state.motion.invMass = 1.0f / mass;
        state.motion.invInertia = 1.0f / (mass * info.inertiaFactorAroundCom);
    }
    // Must come after the position and angle are set and before the handle copies `t2`.
    state.CacheTransform2();

    ShapeHandle handle;
    handle.entity = &body;
    handle.shape = &body.shape;
    handle.t2 = state.t2;
    handle.motionIdx = int16_t(index);
    // Group 0 is that of all fixed things. Bodies of the same group don't collide.
    handle.collisionGroup = int16_t(mass > 0.0f ? 10 + index : 0);
    handle.recollisionType = RecollisionType::DistanceOnly;
    body.shapeHandleIndex = collide.AddShapeHandle(handle);
    return body;
}

NodePtr CollisionWorld::AddNode(Vec2 position, float mass) {
    const NodePtr node = NodeHandle::Create(MotionType::Dynamic, mass, position);
    AddNodeRecord(node);
    return node;
}

EdgePtr CollisionWorld::AddRoad(Vec2 from, Vec2 to, float mass0, float mass1) {
    ShapeDefinition define;
    define.type = Shape::Type::Segment;
    define.radius = 0.1f;
    define.lengthX = Distance(from, to);
    define.collisionGroup = int16_t(CollisionGroup::Bridge);
    define.recollisionType = RecollisionType::Full_RoadSegment;
    // This end is created first, so `to` is recorded before `from` although it is the edge's
    // second node. Keep that in mind when indexing the node list.
    const auto end = AddNode(to, mass1);
    const auto edge = std::make_shared<EdgeHandle>(AddNode(from, mass0), end);
    edge->SetShape(CreateShapeAndHandle(define));
    // Defaults go in before the length, so that they can't replace it. The length equals the
    // distance between the ends, so the road starts unstretched.
    edge->solverEdge().InitDefaults();
    edge->solverEdge().length = define.lengthX;
    AddEdgeRecord(edge);
    AddSegmentRecord(edge);
    edge->shapeHandleIndex = collide.AddShapeHandle(*edge->shapeHandle);
    return edge;
}

void CollisionWorld::CacheEdges() {
    std::vector<EdgePtr> dirty;
    TakeDirtyEdges(dirty);
    for (const EdgePtr& edge : dirty) {
        edge->CacheVirtualMassAndSolverStiffness();
        edge->CacheCollisionDataForEdge(settings.nodeToMotionVelocityMultiplier);
        // Relies on the edge still having its shape handle, which AddRoad gives it.
        edge->shapeHandleIndex.Get().CacheTransform2(settings.nodeToMotionVelocityMultiplier);
    }
}

void CollisionWorld::FindContacts() {
    CacheEdges();
    const auto numBodies = int(bodyStates.size());
    // Cuts the list down to the bodies, dropping the segment motions of the previous search.
    // GatherSegmentMotions puts them back further down.
    solverMotionsAL.SetSize(numBodies);
    for (int i = 0; i < numBodies; ++i) solverMotionsAL[i] = bodyStates[i].motion;

    pairs.Clear();
    triggerPairs.Clear();
    // Any size of the world would do here that has room for all shapes.
    broadphase.FindPotentialPairs(collide.shapeHandles.Data(), collide.shapeHandles.Count(), collide.filter,
                                  {{}, {815.34f, 815.34f}}, pairs, triggerPairs,
                                  settings.frameDeltaTime / settings.deltaTimeForVelocity);
    // Sorted before the caches are matched, because the contact search gets pairs and caches as
    // two lists side by side.
    PersistentCollisionCache::SortPairs(pairs);
    // Removing a shape can give its index to another one, which would then inherit foreign
    // contacts. The set is emptied afterwards, or the new contacts of those indices would be
    // thrown away again in the next step.
    cache.InvalidateCaches(collide.invalidateShapeIndices);
    collide.invalidateShapeIndices.clear();
    cache.UpdateCachesForPairs(pairs);
    // Has to be done before the pointers to nodes and motions are taken below, as adding motions
    // may move the list in memory.
    GatherSegmentMotions({pairs.begin(), pairs.end()});
    collide.DetectCollisions(
        {collide.shapeHandles.Data(), &pairs, &cache.caches, solverNodesAL.Data(), solverMotionsAL.Data()},
        contacts, settings);
}

void CollisionWorld::Step() {
    settings.CacheValuesForFrame(m_TimeElapsed += settings.frameDeltaTime);
    FindContacts();
    const auto numBodies = int(bodyStates.size());
    Solver::Solve({.nodes = {solverNodesAL.begin(), solverNodesAL.end()},
                   .edges = solverEdges,
                   .motions = {solverMotionsAL.begin(), solverMotionsAL.end()},
                   .numBodies = numBodies,
                   .segments = segmentMotionRefs,
                   .dynamicAnchors = {},
                   .joints = {},
                   .collisions = {contacts.collisionInfos.begin(), contacts.collisionInfos.end()},
                   .settings = settings});
    cache.UpdateCachesFromCollisionInfos_Rigidbodies(contacts.collisionInfos, contacts.collisionEvents,
                                                     settings.deltaTimeForVelocity);
    // Only the bodies are copied back; beyond `numBodies` are the segments, whose place comes from
    // their nodes.
    for (int i = 0; i < numBodies; ++i) bodyStates[i].motion = solverMotionsAL[i];
    // Comes last, so that the next broad phase sees the shapes where the solver has put them.
    for (ShapeHandle& handle : collide.shapeHandles)
        handle.CacheTransform2(settings.nodeToMotionVelocityMultiplier);
}
