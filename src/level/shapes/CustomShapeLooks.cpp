#include <algorithm>
#include <cmath>

#include "bridge/joints/BridgeJoint.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/render/Line.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/GameSettings.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/MeshExtrusion.h"
#include "physics/math/shapes/TriangulatorBridges.h"
#include "view/GameUIBase.h"

using engine::Vector3;

// The part of CustomShape for its looks: mesh, color, handles and outline.

namespace {

void SetLocalZ(engine::Transform& part, float z) {
    part.SetLocalPosition({part.LocalPosition().XY(), z});
}

}  // namespace

void CustomShape::RebuildMesh() {
    if (MakeMeshFromPolygonCollider()) ExtrudeMesh(GameSettings::BridgeWidth());
    MovePinsToFrontOfMesh();
    m_Dirty = false;
}

// For an outline that crosses itself, the triangulator returns no triangles or some that face the wrong way.
bool CustomShape::MakeMeshFromPolygonCollider() {
    const std::vector<engine::Vector2>& points = m_PolygonCollider2D->m_Points;
    const std::vector<int> triangles = TriangulatorBridges(points).Triangulate();
    auto face = std::make_shared<engine::Mesh>();
    for (const engine::Vector2 point : points) face->vertices.emplace_back(point, 0.0f);
    face->uvs = points;
    face->triangles.assign(triangles.begin(), triangles.end());
    face->RecalculateNormals();
    face->RecalculateBounds();
    const auto facesAway = [](Vector3 normal) { return normal.z > 0.0f; };
    if (triangles.empty() || std::ranges::any_of(face->normals, facesAway)) return false;
    m_MeshRenderer->m_Mesh = face;
    return true;
}

void CustomShape::ExtrudeMesh(float distance) {
    auto solid = std::make_shared<engine::Mesh>();
    MeshExtrusion::ExtrudeMesh(*m_MeshRenderer->m_Mesh, *solid, distance);
    solid->RecalculateBounds();
    SetLocalZ(m_MeshRenderer->GetTransform(), -0.5f * distance);
    m_MeshRenderer->m_Mesh = solid;
}

void CustomShape::MovePinsToFrontOfMesh() {
    for (const CustomShapePin* pin : m_Pins)
        SetLocalZ(pin->GetTransform(), m_MeshRenderer->GetTransform().LocalPosition().z);
}

void CustomShape::SetColor(engine::Color color) {
    m_Color = color;
    // Levels in the oldest format have no colors, so the alpha may be 0.
    m_MeshRenderer->OwnMaterial().m_Color = color.WithAlpha(1.0f);
}

void CustomShape::ShowVerts() {
    m_VertsParent->SetActive(true);
}
void CustomShape::HideVerts() {
    m_VertsParent->SetActive(false);
}
void CustomShape::ShowPins() {
    m_PinsParent->SetActive(true);
}
void CustomShape::HidePins() {
    m_PinsParent->SetActive(false);
}
void CustomShape::ShowAnchors() {
    m_AnchorsParent->SetActive(true);
}
void CustomShape::HideAnchors() {
    m_AnchorsParent->SetActive(false);
}

// The z coordinate of a pin comes from the level's file, whatever the shape's thickness. So the visible parts
// are placed on the front and the back of the shape.
void CustomShape::ShowPinMeshes(bool show) {
    const engine::Box solid = m_MeshRenderer->WorldBounds();
    for (const CustomShapePin* pin : m_Pins) {
        const auto showAt = [&](engine::SceneObject& mesh, float z) {
            mesh.SetActive(show);
            mesh.transform.SetPosition({pin->Position().XY(), z});
        };
        showAt(*pin->m_FrontMesh, solid.Min().z);
        showAt(*pin->m_BackMesh, solid.Max().z);
        SetVisible(&pin->m_SpriteRenderer->Object(), !show);
    }
}

void CustomShape::ShowAnchorMeshes(bool show) {
    for (const CustomShapeAnchor* anchor : m_Anchors) {
        if (const BridgeJoint* joint = anchor->FindBridgeJoint()) SetVisible(joint->m_Cap, show);
        SetVisible(&anchor->m_SpriteRenderer->Object(), !show);
    }
}

// In the build mode, draws the shape in a lighter version of its own color. OUTLINE_LAYER is drawn above the
// paper, which would tint the color, and below the bridge.
void CustomShape::ShowDrawing(bool show) {
    if (!m_DrawingRenderer) return;
    m_DrawingRenderer->Object().SetActive(show);
    for (const CustomShapePin* pin : m_Pins)
        pin->m_FrontMesh->layer = show ? Utils::OUTLINE_LAYER : Utils::SCENEGEO_LAYER;
    if (!show) return;
    m_DrawingRenderer->m_Mesh = m_MeshRenderer->m_Mesh;
    constexpr float Paleness = 0.45f;  // darkens the color; the material's emission then makes it pale
    m_DrawingRenderer->OwnMaterial().m_Color =
        engine::Lerp(m_OriginalColor, engine::Color::Black(), Paleness).WithAlpha(1.0f);
}

void CustomShape::ShowStaticPins() {
    SetStaticPinsActive(true);
}
void CustomShape::HideStaticPins() {
    SetStaticPinsActive(false);
}

// Only hides the pins of fixed shapes. A single pin is the axle of a turning shape, and stays visible.
void CustomShape::SetStaticPinsActive(bool active) {
    if (m_Pins.size() < 2) return;
    for (const CustomShapePin* pin : m_Pins) pin->Object().SetActive(active);
}

void CustomShape::ShowMeshes(bool shown) {
    m_MeshRenderer->SetEnabled(shown);
    // A fixed shape may stand on the river bed, which is drawn deeper than it is. Shapes on
    // SCENEGEOSTATIC_LAYER are extended down to it (see Sky::m_Grounded).
    m_MeshRenderer->Object().layer = IsStatic() ? Utils::SCENEGEOSTATIC_LAYER : Utils::SCENEGEO_LAYER;
    ShowPinMeshes(shown);
    ShowAnchorMeshes(shown);
}

void CustomShape::UpdateOutline() {
    ShowMeshes(!IsEditing());
    ShowDrawing(IsBuilding());
    engine::Line& outline = m_SandboxItem->ChalkOutline(Utils::OUTLINE_LAYER);
    m_SandboxItem->UpdateOutlinePointsFromPolygonCollider2D(outline, *m_PolygonCollider2D);
    if (!IsEditing()) {  // move the line in front of the mesh, which would hide half of it
        const float front = -std::fabs(m_MeshRenderer->GetTransform().Position().z) - 0.05f;
        for (Vector3& point : outline.m_Points) point.z = front;
    }
    SetOutlineTexture(outline,
                      IsBuilding() ? GetOutlineTextureForBuildMode() : GameUIBase::m_Instance->m_ChalkLine);
}

void CustomShape::DisableOutline() {
    m_SandboxItem->DisableOutline();
    ShowMeshes(true);
    ShowDrawing(false);
}

// The style of the line tells the player whether the shape collides with roads, joints, both or neither.
std::shared_ptr<const engine::Texture> CustomShape::GetOutlineTextureForBuildMode() const {
    const GameUIBase& ui = *GameUIBase::m_Instance;
    const bool stopsJoints = m_CollidesWithNodes || m_CollidesWithSplitNodes;
    if (m_CollidesWithRoad) return stopsJoints ? ui.m_ChalkLine : ui.m_LineDashDotted;
    return stopsJoints ? ui.m_LineDotted : ui.m_LineDashed;
}
