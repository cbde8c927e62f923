/*
 * Ties a joint's scene object to the handle that the simulation works with. Creation brings old
 * settings up to date, then binds a handle that is either waiting or newly made from the
 * definitions and the object's position. From then on, positions are read through the handle, and
 * the renderers' material follows from it. Destruction goes the other way: edges first, then the
 * handle, then the binding.
 */
#include "physics/bodies/Node.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "foundation/Registry.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/Edge.h"
#include "physics/glue/WorldSyncUtil.h"
#include "physics/math/shapes/SurfaceMaterial.h"
#include "physics/world/VerletEditor.h"
#include "physics/world/World.h"

namespace KeloPhysics {

using Kelo::Math::Vec2;
using Kelo::Physics::NodeHandle;
using Kelo::Physics::NodePtr;
namespace WorldSyncUtil = Kelo::Physics::Scene::WorldSyncUtil;

FIELDS_OF_DERIVED(Node, LoggingWorldObject, define, shapeDefine, willSplit, sVersion, mass, isKinematic,
                  enableCollision, layer, collisionRadius, physicsMaterial, surfaceVelocity, collisionGroup)

void Node::Created() {
    LoggingWorldObject::Created();
    // This comes before the radius and the handle, because both are made from the definitions that
    // it may fill in.
    Version();
    shapeDefine.collisionRadius = CalcEffectiveRadius();
    // The model is a disc that lies flat. This turns its face to the viewer.
    GetTransform().SetRotation(engine::Quaternion::AngleAxis(90.0f, {1.0f, 0.0f, 0.0f}));
    // The exchange empties the static slot, so a waiting handle is bound to one node only and the
    // next node makes its own.
    const NodePtr waiting = std::exchange(NodeComponent_ConstructionHandle, nullptr);
    WorldSyncUtil::BindNode(waiting ? waiting : CreateHandle(), *this);
    UpdateRendererMaterial();
}

void Node::Enabled() {
    LoggingWorldObject::Enabled();
    Common::Base2::Registry<Node>::Add(this);
}

void Node::Disabled() {
    LoggingWorldObject::Disabled();
    Common::Base2::Registry<Node>::Remove(this);
}

void Node::Destroyed() {
    LoggingWorldObject::Destroyed();
    // The loop walks a copy, so it stays valid if an edge leaves the list while it is being
    // destroyed.
    const std::vector<Edge*> attached = edges;
    for (Edge* edge : attached) edge->Object().Destroy();
    if (!handle) return;
    // A pointer of its own keeps the handle alive until UnbindNode is done, even if the member is
    // cleared on the way.
    const NodePtr oldHandle = handle;
    if (oldHandle->isAddedToWorld())
        static_cast<World*>(oldHandle->world)->RemoveAndDestroyNode(oldHandle);
    else
        NodeHandle::DestroyNode(oldHandle);
    WorldSyncUtil::UnbindNode(*oldHandle, *this);
}

NodePtr Node::CreateHandle() const {
    return NodeHandle::Create(define, shapeDefine, Vec2(GetTransform().Position()));
}

// The new handle gets the current definitions and the object's position. It starts outside any
// world and without velocity.
void Node::ReInit() {
    if (handle) WorldSyncUtil::UnbindNode(*handle, *this);
    WorldSyncUtil::BindNode(CreateHandle(), *this);
    UpdateRendererMaterial();
}

void Node::UpdateRendererMaterial() {
    const std::vector<engine::MeshRenderer*> renderers =
        Object().GetAllBelow<engine::MeshRenderer>(engine::InactiveToo);
    const VerletEditor* editor = renderers.empty() ? nullptr : VerletEditor::instance();
    if (!editor) return;
    // The handle decides if there is one, since SetKinematic may have changed it after it was made
    // from the definition.
    const bool isFixed = handle ? handle->isKinematic() : define.isKinematic;
    const auto& material = willSplit
                               ? (isFixed ? editor->splitFixedNodeMaterial : editor->splitDynamicNodeMaterial)
                               : (isFixed ? editor->fixedNodeMaterial : editor->dynamicNodeMaterial);
    for (engine::MeshRenderer* renderer : renderers) renderer->m_Material = material;
}

void Node::ReInitPosition() {
    ASSERT(handle);
    // Setting both positions keeps the node from being drawn on a way from its old place to the
    // new one.
    handle->solverNode().pos = handle->oldPos() = Vec2(GetTransform().Position());
    handle->solverNode().vel = Vec2::zero;
}

bool Node::isAddedToWorld() const {
    return handle && handle->isAddedToWorld();
}

Vec2 Node::pos() const {
    ASSERT(handle);
    return handle->pos();
}

Vec2 Node::smoothPos() const {
    ASSERT(handle);
    // Outside a world there are no steps to interpolate between.
    if (!handle->world) return handle->pos();
    const World& world = static_cast<const World&>(*handle->world);
    return world.SmoothNodePosition(handle->worldIdx, world.currentFractionOfFixedFrame());
}

float Node::CalcEffectiveRadius() const {
    if (shapeDefine.collisionRadius > 0.0f) return shapeDefine.collisionRadius;
    const engine::Vector3 scale = GetTransform().Scale();
    // The largest extent counts: a scale of (0.6, 0.2, 0.6) gives a radius of 0.3.
    return std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)}) * 0.5f;
}

int Node::CompareTo(const Node& other) const {
    return Vec2(GetTransform().Position()).CompareTo(Vec2(other.GetTransform().Position()));
}

// Converts the settings of older versions. The version number is that of the scene's file, so it stays as it
// is in a scene that was built in code.
void Node::Version() {
    const bool isStored = !Object().GetScene().Path().empty();
    if (sVersion <= 4) {
        define.mass = mass;
        define.isKinematic = isKinematic;
        if (isStored) sVersion = 5;
    }
    // Settings of version 4 or older pass through both blocks, even where the number itself is not
    // raised.
    if (sVersion <= 5) {
        shapeDefine = {enableCollision, layer,           collisionRadius,
                       physicsMaterial, surfaceVelocity, collisionGroup};
        if (isStored) sVersion = 6;
    }
}

}  // namespace KeloPhysics
