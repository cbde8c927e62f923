/*
 * Builds a pillar of any allowed height from three fixed meshes, and keeps its collider, colours
 * and outline in step. Created measures the meshes and stores their colours, on which the later
 * methods rely. A change of m_Height takes effect through RefreshMeshes and RefreshCollider, and
 * the outline is then drawn from the collider's bounds.
 */
#include "level/objects/Pillar.h"

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"
#include "level/objects/Pillars.h"

FIELDS_OF(Pillar, m_AllMeshes, m_MeshRendererTop, m_MeshRendererMiddle, m_MeshRendererBottom, m_BoxCollider)

namespace {

void SetLocalY(engine::Transform& part, float y) {
    part.SetLocalPosition({part.LocalPosition().x, y, part.LocalPosition().z});
}

}  // namespace

void Pillar::Created() {
    LevelObject::Created();
    m_DefaultMiddleHeight = m_MeshRendererMiddle->m_Mesh->bounds.Size().y;
    m_CapHeight = m_MeshRendererBottom->m_Mesh->bounds.Size().y;
    // RemoveOverrideColor writes these colours back, so they have to be read before the first
    // OverrideColor.
    m_TopOriginalColor = m_MeshRendererTop->OwnMaterial().m_Color;
    m_MiddleOriginalColor = m_MeshRendererMiddle->OwnMaterial().m_Color;
    m_BottomOriginalColor = m_MeshRendererBottom->OwnMaterial().m_Color;
}

void Pillar::Started() {
    Pillars::Register(this);
}

void Pillar::Destroyed() {
    Pillars::Unregister(this);
}

void Pillar::SetHeight(float height) {
    // A height of 0.2 becomes 1, for example.
    m_Height = engine::Clamp(height, Pillars::MIN_HEIGHT, Pillars::MAX_HEIGHT());
    RefreshMeshes();
    RefreshCollider();
}

// The three meshes fit together at the default height, all with their origin at the pillar's foot. For
// another height, the top moves and the shaft is stretched.
void Pillar::RefreshMeshes() {
    SetLocalY(m_MeshRendererTop->GetTransform(), m_Height - DEFAULT_HEIGHT);
    // The caps keep their size, so the shaft takes up the whole difference. If the shaft were 3
    // high, the caps would share 1, and a height of 6 would give (6 - 1) / 3 = 1.67, a shaft of 5.
    const float stretch = (m_Height - (DEFAULT_HEIGHT - m_DefaultMiddleHeight)) / m_DefaultMiddleHeight;
    engine::Transform& shaft = m_MeshRendererMiddle->GetTransform();
    shaft.SetLocalScale({1.0f, stretch, 1.0f});
    // Scaling from the foot also lifts the shaft's lower end, which this shift brings back to the
    // top of the bottom cap. With a cap of 0.5 and a stretch of 1.67, the end rises to 0.83 and is
    // moved down by 0.33.
    SetLocalY(shaft, m_CapHeight - stretch * m_CapHeight);
    // The same factor as for the mesh, to keep the pattern from being stretched with the shaft.
    m_MeshRendererMiddle->OwnMaterial().m_TextureScale = {1.0f, stretch};
}

void Pillar::RefreshCollider() {
    m_BoxCollider->m_Size.y = m_Height;
    // The box reaches from the foot to the top, so its centre is at half the height.
    m_BoxCollider->m_Center.y = m_Height * 0.5f;
}

void Pillar::OverrideColor(engine::Color topColor, engine::Color middleColor) {
    m_MeshRendererTop->OwnMaterial().m_Color = topColor;
    m_MeshRendererMiddle->OwnMaterial().m_Color = middleColor;
    m_MeshRendererBottom->OwnMaterial().m_Color = topColor;
}

void Pillar::RemoveOverrideColor() {
    m_MeshRendererTop->OwnMaterial().m_Color = m_TopOriginalColor;
    m_MeshRendererMiddle->OwnMaterial().m_Color = m_MiddleOriginalColor;
    m_MeshRendererBottom->OwnMaterial().m_Color = m_BottomOriginalColor;
}

Pillar* Pillar::Duplicate(const engine::SceneObject* prefab, engine::Vector3 offset) const {
    PillarProxy record = Pillars::MakeProxy(*this);
    record.m_Pos += offset;
    Pillar* copy = Pillars::CreatePillar(prefab, record.m_Pos, {});
    if (!copy) return nullptr;
    copy->GetTransform().SetLocalScale(GetTransform().LocalScale());  // not part of the record
    // Applies only position and height. The undo id in the record isn't given to the copy.
    Pillars::ApplyProxyToPillar(*copy, record);
    return copy;
}

void Pillar::UpdateOutline() {
    // Outside the editor this also shows the meshes again.
    if (!IsEditing()) return DisableOutline();
    m_AllMeshes->SetActive(false);
    m_SandboxItem->UpdateOutlineFromBounds(m_SandboxItem->ChalkOutline(Utils::OUTLINE_LAYER),
                                           m_BoxCollider->WorldBounds());
}

void Pillar::DisableOutline() {
    m_SandboxItem->DisableOutline();
    m_AllMeshes->SetActive(true);
}
