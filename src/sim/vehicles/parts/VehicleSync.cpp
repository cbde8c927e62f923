/*
 * Makes the parts of a vehicle's model follow its physics bodies, and prepares a model for that by
 * splitting each part in two. The split leaves the original target as the visual part and puts a
 * clone of it, together with its colliders, on a new trigger object. Sync then moves either kind,
 * and its caller chooses between the exact and the interpolated pose.
 */
#include "sim/vehicles/parts/VehicleSync.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/Collider.h"
#include "foundation/scene/TransformExtension.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/math/Transform3.h"

using engine::SceneObject;
using Kelo::Math::Transform3;

FIELDS_OF(VehicleSyncSource, m_VehicleSyncPart)
FIELDS_OF(VehicleSyncTarget, m_VehicleSyncPart, m_type)

void VehicleSyncTarget::Sync(bool interpolate, bool rotate180) {
    // Without a source the part stays where it is.
    if (!m_Source) return;
    const auto* body = m_Source->Object().Get<KeloPhysics::Rigidbody>();
    // The source's own transform is the fallback, for a source without a body or with one that
    // isn't in the world.
    Transform3 pose = Transform3::Of(m_Source->GetTransform());
    if (body && body->isAddedToWorld())
        pose = interpolate ? body->interpolatedTransform() : body->discreteTransform();
    // Multiplying by HalfTurn on the right turns the part around its own vertical axis, also when
    // the body is tilted. The position stays the same.
    GetTransform().SetPositionAndRotation(pose.position,
                                          rotate180 ? pose.rotation * HalfTurn : pose.rotation);
}

// Stores the pose relative to the parent. RestoreDefaultTransform returns to the latest stored
// pose, so this has to run first.
void VehicleSyncTarget::SaveDefaultTransform() {
    m_DefaultLocalPosition = GetTransform().LocalPosition();
    m_DefaultLocalRotation = GetTransform().LocalRotation();
}

void VehicleSyncTarget::RestoreDefaultTransform() {
    GetTransform().SetLocalPosition(m_DefaultLocalPosition);
    GetTransform().SetLocalRotation(m_DefaultLocalRotation);
}

namespace VehicleSyncUtil {
namespace {

// Creates an empty object with the pose, size and layer of the original.
SceneObject& MakeTrigger(SceneObject& original, const char* suffix, SceneObject& parent) {
    SceneObject& trigger = SceneObject::Make(original.name + suffix, &parent);
    const engine::Vector3 size = original.transform.Scale(), above = parent.transform.Scale();
    trigger.transform.SetPositionAndRotation(original.transform.Position(), original.transform.Rotation());
    // The parent's scale multiplies the local one, so it is divided out: a size of 2 below a
    // parent of scale 0.5 needs 4. No axis of the parent's scale may be 0.
    trigger.transform.SetLocalScale({size.x / above.x, size.y / above.y, size.z / above.z});
    trigger.layer = original.layer;
    return trigger;
}

// Clones the colliders of a target to its trigger and removes the originals, so that none is left
// on the visual part.
void MoveColliders(VehicleSyncTarget& target, SceneObject& trigger) {
    for (engine::Collider* collider : target.Object().GetAllBelow<engine::Collider>()) {
        SceneObject& owner = collider->Object();
        // Targets can be nested. A collider belongs to the nearest target above it, and the others
        // leave it alone.
        if (owner.GetInParents<VehicleSyncTarget>() != &target) continue;
        // A collider on the target itself goes straight to the trigger, which has the same pose.
        // One further below gets an object of its own, which keeps its offset from the target.
        CloneComponent(
            &owner == &target.Object() ? trigger : MakeTrigger(owner, "[Collider: auto-generated]", trigger),
            *collider);
        collider->DestroyNow();
    }
}

}  // namespace

SceneObject& SplitVehicleSyncTargetsIntoVisualAndPhysics(SceneObject& vehicleRoot) {
    // Collected before the loop, because the clones are targets below the same root and would be
    // split again otherwise.
    const auto targets = vehicleRoot.GetAllBelow<VehicleSyncTarget>();
    SceneObject& triggers = SceneObject::Make("[Runtime Triggers]");
    // The parent has to be in place before the triggers get their world poses, or they would move
    // along with it.
    AlignAndSetAsChildOf(triggers, vehicleRoot);
    for (VehicleSyncTarget* target : targets) {
        SceneObject& trigger = MakeTrigger(target->Object(), "[Target: auto-generated]", triggers);
        static_cast<VehicleSyncTarget&>(CloneComponent(trigger, *target)).m_type =
            VehicleSyncTarget::Kind::GameplayTrigger;
        target->m_type = VehicleSyncTarget::Kind::VisualMesh;
        MoveColliders(*target, trigger);
    }
    return triggers;
}

void AlignAndSetAsChildOf(SceneObject& object, SceneObject& parent) {
    object.SetParent(&parent, SceneObject::KeepPose::InParent);
    Common::Extension::SetLocalTransformToIdentity(object.transform);
}

// Takes the type from the original at run time, so a reference to a base class such as Collider
// still gives a clone of the actual type.
engine::Component& CloneComponent(SceneObject& destination, engine::Component& original) {
    const engine::TypeInfo& type = original.Type();
    engine::Component& clone = destination.Add(type);
    CopyFields(type, type.toOwner(clone), type.toOwner(original), {});
    return clone;
}

}  // namespace VehicleSyncUtil
