/*
 * Converts shapes to records and back, for whole levels and for single JSON files. Reading checks
 * a record, creates the shape with its pose, and then applies the other values, the outline and
 * the handles, in that order. MakeProxy and ApplyProxyToCustomShape are counterparts, so a new
 * saved field belongs in both. Pins are saved as world positions but anchors only as guids, so the
 * bridge's joints have to exist before shapes are read.
 */
#include <stdexcept>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "engine/picking/PolygonCollider2D.h"
#include "foundation/GameStateManager.h"
#include "foundation/Prefabs.h"
#include "foundation/Serialize.h"
#include "foundation/utils/Utils.h"
#include "level/SandboxItem.h"
#include "level/shapes/CustomShapes.h"
#include "records/RecordArchive.h"

using engine::Vector3;

// The part of CustomShapes that turns shapes into records and back.

namespace {

bool IsValidShape(const CustomShapeProxy& proxy) {
    const size_t corners = proxy.m_PointsLocalSpace.size();
    // These vectors only bundle single numbers for IsSane. The w of the rotation isn't among them
    // and is left to HasOnlyFiniteNumbers, which gets the whole record.
    const Vector3 physics(proxy.m_Mass, proxy.m_PinMotorStrength, proxy.m_PinTargetVelocity);
    const Vector3 axis(proxy.m_Rot.x, proxy.m_Rot.y, proxy.m_Rot.z);
    return corners >= 3 && corners <= CustomShape::MAX_VERTS && IsSane(proxy.m_PointsLocalSpace) &&
           IsSane(proxy.m_Pos) && IsSane(proxy.m_Scale) && IsSane(physics) && IsSane(axis) &&
           RecordArchive::HasOnlyFiniteNumbers(proxy);
}

// The pins are world positions, so the shape needs its outline, position, rotation and scale
// before this call. Pins outside the outline are dropped.
void ApplyPins(CustomShape& shape, const std::vector<Vector3>& pins) {
    shape.DestroyPins();
    for (const Vector3 pin : pins)
        if (shape.OverlapsPoint(pin)) shape.AddPin(pin);
}

void ApplyAnchors(CustomShape& shape, const std::vector<std::string>& guids) {
    shape.DestroyAnchors();
    for (const std::string& guid : guids) {
        const BridgeJoint* joint = BridgeJoints::FindByGuid(guid);
        // The outline is tested here because AttachAnchor accepts joints outside it. Guids without
        // a joint are dropped.
        if (joint && shape.OverlapsPoint(joint->Position())) CustomShapes::AttachAnchor(shape, guid);
    }
}

std::string PathOfExport(std::string_view filename) {
    const auto name = Utils::SafeFileName(filename);
    // Export and Import catch this and log it.
    if (!name) throw std::runtime_error("not the name of a file");
    return engine::PersistentPath(*name);
}

}  // namespace

CustomShapeProxy CustomShapes::MakeProxy(const CustomShape& shape) {
    CustomShapeProxy proxy;
    proxy.m_Pos = shape.GetTransform().Position();
    proxy.m_Rot = shape.RotationWithoutDrift();
    proxy.m_Scale = shape.GetTransform().LocalScale();
    // Mirroring shows in the sign of the scale: an x of -1 is saved as flipped, an x of 1 isn't.
    proxy.m_Flipped = proxy.m_Scale.x < 0.0f;
    proxy.m_CollidesWithRoad = shape.m_CollidesWithRoad;
    proxy.m_CollidesWithNodes = shape.m_CollidesWithNodes;
    proxy.m_CollidesWithSplitNodes = shape.m_CollidesWithSplitNodes;
    proxy.m_RotationDegrees = shape.m_RotationDegrees;
    // In the build mode, m_Color is the same for all shapes (see OverrideColor).
    proxy.m_Color = GameStateManager::GetState() == GameState::BUILD ? shape.m_OriginalColor : shape.m_Color;
    proxy.m_Mass = shape.m_Mass;
    proxy.m_Bounciness = shape.m_Bounciness;
    proxy.m_PinMotorStrength = shape.m_PinMotorStrength;
    proxy.m_PinTargetVelocity = shape.m_PinTargetVelocity;
    proxy.m_UndoGuid = shape.m_SandboxItem->m_UndoGuid;
    // Taken from the collider, so moved corners are saved only after RebuildCollider.
    proxy.m_PointsLocalSpace = shape.m_PolygonCollider2D->m_Points;
    for (const CustomShapePin* pin : shape.m_Pins)
        proxy.m_StaticPins.push_back(CustomShapeHandle::WithoutDrift(pin->Position(), pin->m_PlacedAt));
    for (const CustomShapeAnchor* anchor : shape.m_Anchors)
        proxy.m_DynamicAnchorGuids.push_back(anchor->m_BridgeJointGuid);
    return proxy;
}

CustomShape* CustomShapes::CreateCustomShapeFromProxy(const CustomShapeProxy& proxy) {
    // Checked before anything is created, so a rejected record leaves no half-made shape in the
    // level.
    if (!AcceptRecord(IsValidShape(proxy), "custom shape")) return nullptr;
    CustomShape* shape = CreateCustomShape(Prefabs::Instance().m_CustomShape, proxy.m_Pos, proxy.m_Rot);
    if (shape) ApplyProxyToCustomShape(*shape, proxy);
    return shape;
}

void CustomShapes::ApplyProxyToCustomShape(CustomShape& shape, const CustomShapeProxy& proxy) {
    shape.GetTransform().SetPosition(proxy.m_Pos);
    shape.m_RotationDegrees = proxy.m_RotationDegrees;
    shape.m_CollidesWithRoad = proxy.m_CollidesWithRoad;
    shape.m_CollidesWithNodes = proxy.m_CollidesWithNodes;
    shape.m_CollidesWithSplitNodes = proxy.m_CollidesWithSplitNodes;
    shape.m_Color = proxy.m_Color;
    shape.m_Mass = proxy.m_Mass;
    shape.m_Bounciness = proxy.m_Bounciness;
    shape.m_PinMotorStrength = proxy.m_PinMotorStrength;
    shape.m_PinTargetVelocity = proxy.m_PinTargetVelocity;
    // Comes after m_Color is set, because it applies that color to the mesh and makes it the
    // original one.
    shape.InitializeFromPointsList(proxy.m_PointsLocalSpace);
    shape.m_SpawnPos = proxy.m_Pos;
    // Only stores the rotation for Restore. A caller that applies a record to an existing shape
    // has to turn it itself.
    shape.m_SpawnRot = proxy.m_Rot;
    // A scale of (0, 0, 0) would shrink the shape to a point, so the present scale is kept
    // instead.
    if (proxy.m_Scale.Length() > 0.0f) shape.GetTransform().SetLocalScale(proxy.m_Scale);
    shape.Flip(proxy.m_Flipped);
    // Pins and anchors come after the scale and the flip: they are tested against the outline in
    // the world, and their size is corrected by the shape's scale.
    ApplyPins(shape, proxy.m_StaticPins);
    ApplyAnchors(shape, proxy.m_DynamicAnchorGuids);
    // Initializing the outline doesn't refresh the stored polygon shapes, so this is done at the
    // end, when the transform is final.
    shape.UpdatePolygonShapes();
}

void CustomShapes::AttachAnchor(CustomShape& shape, const std::string& guid) {
    const BridgeJoint* joint = BridgeJoints::FindByGuid(guid);
    // A damaged file may attach a joint twice, but a joint can have only one handle.
    if (!joint || AnchorUsedByShape(guid)) return;
    // Created where the joint already is, so attaching doesn't shift the joint.
    auto* anchor = CreateAnchor(joint->Position(), shape.m_AnchorsParent, shape.GetTransform().LocalScale());
    if (!anchor) return;
    anchor->SetBridgeJointGuid(guid);
    anchor->AttachBridgeJoint();
    shape.m_Anchors.emplace_back(anchor);
}

// The handles keep their guids and stay in m_Anchors; only the parent of the joints changes. Guids
// without a joint are skipped.
void CustomShapes::UnParentDynamicAnchors(const std::vector<std::string>& guids) {
    for (const std::string& guid : guids)
        if (const BridgeJoint* joint = BridgeJoints::FindByGuid(guid)) joint->Object().SetParent(nullptr);
}

void CustomShapes::Deserialize(const std::vector<CustomShapeProxy>& proxies) {
    // The result is ignored, so a rejected record doesn't keep the following shapes from loading.
    for (const CustomShapeProxy& proxy : proxies) CreateCustomShapeFromProxy(proxy);
}

// Nothing calls Export and Import at present.
void CustomShapes::Export(const CustomShape& shape, std::string_view filename) {
    try {
        Common::File::Serialize::WriteToJsonFile(PathOfExport(filename), MakeProxy(shape), false, true);
    } catch (const std::exception& exception) {
        engine::LogWarning(std::string("Caught exception in CustomShapes::Export ") + exception.what());
    }
}

// Adds a new shape at the saved position. Its anchors return only if the level has joints with the
// same guids that no active shape uses yet, so a copy imported beside its active original gets
// none of the original's anchors.
void CustomShapes::Import(std::string_view filename) {
    try {
        const std::string path = PathOfExport(filename);
        if (!Utils::FileExists(path)) return engine::LogWarning("Cannot find " + path + " to import");
        CreateCustomShapeFromProxy(Common::File::Serialize::ReadFromJsonFile<CustomShapeProxy>(path));
    } catch (const std::exception& exception) {
        engine::LogWarning(std::string("Caught Exception in CustomShapes::Import ") + exception.what());
    }
}
