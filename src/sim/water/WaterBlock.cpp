/*
 * Keeps the water of one gap at a valid level and shows it as a mesh with ripples, or as a ruler
 * during editing. A new level passes through SetHeight, which limits it, stores it in the ground
 * to the left and lets RefreshPosition move the objects. RebuildMesh then has to fit the mesh to
 * the new size, and it also replaces the ripple grid and its texture. During a simulation,
 * CreateSplash disturbs that grid, and Update advances it and copies it to the texture.
 */
#include "sim/water/WaterBlock.h"

#include <algorithm>
#include <cmath>

#include "bridge/Bridge.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "foundation/Prefabs.h"
#include "foundation/scene/RenderQ.h"
#include "foundation/utils/UtilsNumbers.h"
#include "level/SandboxItem.h"
#include "level/terrain/CarriedItems.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/water/WaterBlockMesh.h"
#include "sim/water/WaterBlocks.h"
#include "sim/water/WaterRuler.h"
#include "ui/GameUI.h"
#include "view/GameUIBase.h"

using engine::Color;
using engine::Vector3;

FIELDS_OF(WaterBlock, m_MeshRenderer, m_BoxCollider)

namespace {

// The number of columns depends on the width instead, see InitGrid.
constexpr int RippleRows = 24;  // nodes of the WaterGrid from front to back

}  // namespace

// Registers the block with WaterBlocks; Destroyed has to undo that.
void WaterBlock::Created() {
    LevelObject::Created();
    m_Height = WaterBlocks::DEFAULT_HEIGHT;
    WaterBlocks::Register(this);
}

void WaterBlock::Started() {
    if (const auto* queue = m_MeshRenderer->Object().Get<RenderQ>()) queue->ManualStart(m_MeshRenderer);
}

void WaterBlock::Update() {
    // There is no grid until RebuildMesh has run for the first time.
    if (!Bridge::IsSimulating() || !m_WaterGrid) return;
    // Has to be read before the grid advances, since that step may be the one in which the last
    // ripple ends.
    const bool wasCalm = m_WaterGrid->IsCalm();
    m_WaterGrid->Update(engine::Time::FrameTime());
    // Update the texture once more after the last ripple, so that the surface becomes flat.
    if (!wasCalm || !m_WaterGrid->IsCalm()) UpdateTexture();
}

void WaterBlock::Disabled() {
    DisableRuler();
}

void WaterBlock::Destroyed() {
    WaterBlocks::Unregister(this);
    // The ruler is created below an object of the UI, not below this one, so it has to be
    // destroyed separately.
    if (m_Ruler) m_Ruler->Object().Destroy();
}

// Example: the terrain remembers 6, but only 4 fits, and the water stood at 4 after the last edit.
// SetHeight(5) gives 4 again, so the terrain keeps its 6. SetHeight(3) is a real change and
// overwrites it.
void WaterBlock::SetHeight(float height) {
    const float before = m_Height;
    // The wish is kept as it was passed, before the limits apply.
    m_TargetHeight = height;
    m_Height = engine::Clamp(height, WaterBlocks::MIN_HEIGHT, GetMaxHeight());
    // The terrain may remember a higher level than currently fits. Only overwrite that if the level really
    // changes.
    const bool hasChanged = m_Height != before || (m_BeforeEdit && m_Height != m_BeforeEdit->height);
    if (m_LeftTerrain && hasChanged) m_LeftTerrain->m_RightEdgeWaterHeight = m_Height;
    RefreshPosition();
}

void WaterBlock::RefreshPosition() {
    // Clamped again, because the banks may have changed since the height was set.
    m_Height = engine::Clamp(m_Height, WaterBlocks::MIN_HEIGHT, GetMaxHeight());
    const Vector3 position = GetTransform().Position();
    // The object stands at half the height, so that water 6 m deep has its centre at y = 3.
    // UpdateHeight relies on this when it doubles a stored y.
    GetTransform().SetPosition({position.x, m_Height / 2.0f, position.z});
    engine::Transform& box = m_BoxCollider->GetTransform();
    box.SetLocalScale({m_Width, m_Height, box.LocalScale().z});
    // With a width of 6, the mesh goes 2 m to the left of the centre, and its first segment covers
    // the metres from -3 to -1. The surface is at y = 4 within the mesh, so a height of 6 lifts
    // the mesh by 2.
    engine::Transform& mesh = m_MeshRenderer->GetTransform();
    // The first segment of the mesh is 2 m wide and centred at x = 0.
    mesh.SetPosition({position.x - std::ceil(m_Width) / 2.0f + 1.0f,
                      m_Height - WaterBlockMesh::DEFAULT_HEIGHT, mesh.Position().z});
}

// Ends an edit: the wish for a height is dropped, and the present state becomes the one that later
// changes are compared with.
void WaterBlock::StoreState() {
    m_TargetHeight.reset();
    m_BeforeEdit = {m_LeftTerrain, m_RightTerrain, m_Height,
                    m_LeftTerrain ? m_LeftTerrain->m_RightEdgeWaterHeight : 0.0f};
}

// Sets only the number. The objects follow with the next RefreshPosition, which also applies the
// limits.
void WaterBlock::RestoreHeight() {
    if (WasInGap()) m_Height = m_BeforeEdit->height;
}

float WaterBlock::GetMaxHeight() const {
    // Without both banks the present height is the limit, so the water keeps its level and
    // SetHeight can't raise it.
    if (!m_LeftTerrain || !m_RightTerrain) return m_Height;
    // The lower bank decides, or the water would stand too high beside it.
    return std::min(GetMaxHeightBeside(*m_LeftTerrain), GetMaxHeightBeside(*m_RightTerrain));
}

float WaterBlock::GetMaxHeightBeside(const TerrainIsland& bank) {
    return TerrainIslands::DEFAULT_HEIGHT + bank.m_HeightAdded - WaterBlocks::MAX_DISTANCE_BELOW_TERRAIN;
}

// The offset from the start of the drag is added to the mouse, so the surface doesn't jump to the
// pointer.
void WaterBlock::UpdateHeight(float mouseWorldY) {
    const float target = m_HeightRelativeToMouse + mouseWorldY;
    const float onGrid = Utils::RoundToNearestMultipleOf(target, GameUIBase::m_Instance->m_GridSpacing);
    // Water between two lines of the grid can be dragged back to its old height.
    const float start = 2.0f * CarriedItems::BeforeEdit(*m_SandboxItem)->position.y;
    // The old height wins only if it is closer than the grid. With a spacing of 1 and an old
    // height of 3.4, a target of 3.3 gives 3.4, but a target of 3.1 gives 3.
    const float height = std::fabs(target - start) < std::fabs(target - onGrid) ? start : onGrid;
    if (!engine::Approximately(height, m_Height)) SetHeight(height);
}

// A switched-off collider contains nothing, so the point then counts as dry.
bool WaterBlock::PositionInWater(Vector3 pos) const {
    return m_BoxCollider->IsActiveAndEnabled() && m_BoxCollider->WorldBounds().Contains(pos);
}

void WaterBlock::SetColor(Color color) {
    m_MeshRenderer->OwnMaterial().m_Color = color;
}

void WaterBlock::SetWaveHeight(float height) {
    m_MeshRenderer->OwnMaterial().values.Set("_Height", height);
}

// Does nothing while the size is the same. Otherwise InitGrid starts with a new grid, so ripples
// that are under way are lost.
void WaterBlock::RebuildMesh() {
    if (engine::Approximately(m_Height, m_LastBuiltHeight) &&
        engine::Approximately(m_Width, m_LastBuiltWidth))
        return;
    m_MeshRenderer->m_Mesh = WaterBlockMesh::Create(m_Width, m_Height);
    engine::Transform& mesh = m_MeshRenderer->GetTransform();
    // Only y is adjusted here; x comes from RefreshPosition.
    mesh.SetPosition({mesh.Position().x, m_Height - WaterBlockMesh::DEFAULT_HEIGHT, mesh.Position().z});
    m_LastBuiltWidth = m_Width;
    m_LastBuiltHeight = m_Height;
    InitGrid();
}

void WaterBlock::InitGrid() {
    // One column for each metre begun, and at least one: a width of 4.3 gives 5 columns.
    const int columns = std::max(engine::ToInt(std::ceil(m_Width)), 1);
    m_WaterGrid = WaterGrid::CreateGridOfSize(columns, RippleRows);
    m_RippleTexture = std::make_shared<engine::Texture>(columns, RippleRows);
    m_RippleTexture->wrap = engine::Texture::Wrap::Mirror;
    // Gray stands for still water, so the new texture matches a grid without waves.
    SetTextureToMidGray();
    m_MeshRenderer->OwnMaterial().m_Texture = m_RippleTexture;
}

// Maps heights from -1 to 1 onto white to black. A height of 0 gives (0 + 1) / 2 = 0.5, the same
// gray as in SetTextureToMidGray. The texture has to be as large as the grid, which InitGrid
// ensures.
void WaterBlock::UpdateTexture() {
    if (!m_WaterGrid) return;
    for (int y = 0; y < m_WaterGrid->height; y++)
        for (int x = 0; x < m_WaterGrid->width; x++)
            m_RippleTexture->SetPixel(
                x, y,
                Lerp(Color::White(), Color::Black(), (m_WaterGrid->GetHeightAtPos(x, y) + 1.0f) / 2.0f));
    m_RippleTexture->MarkDirty();
}

void WaterBlock::SetTextureToMidGray() {
    if (!m_RippleTexture) return;
    for (int y = 0; y < m_RippleTexture->Height(); y++)
        for (int x = 0; x < m_RippleTexture->Width(); x++)
            m_RippleTexture->SetPixel(x, y, {0.5f, 0.5f, 0.5f});
    m_RippleTexture->MarkDirty();
}

void WaterBlock::StartSimulation() {
    if (m_WaterGrid) m_WaterGrid->ClearForce();
    // Update leaves the texture alone while the grid stays calm, so old ripples would remain
    // visible without this.
    SetTextureToMidGray();
}

// `x` is a world coordinate. The wave starts in the middle between front and back, at row 12 of
// 24. Nothing happens if there is no grid or it accepts no waves.
void WaterBlock::CreateSplash(float x, float force) {
    if (!m_WaterGrid || !m_WaterGrid->CanCreateWaves()) return;
    m_WaterGrid->CreateWaveAtPosition({x - m_MeshRenderer->GetTransform().Position().x, RippleRows * 0.5f},
                                      force);
}

// Creates the ruler when it is first needed. If there is no prefab, the water simply stays
// visible.
void WaterBlock::UpdateRuler() {
    if (!m_Ruler) InstantiateRuler();
    if (!m_Ruler) return;
    if (!IsEditing()) return m_Ruler->Disable();
    // The ruler replaces the water. DisableRuler shows the mesh again, also when the block gets
    // disabled.
    m_MeshRenderer->SetEnabled(false);
    m_Ruler->Enable();
    m_Ruler->UpdateManual({GetTransform().Position().x, m_Height}, m_Width, m_Height,
                          m_SandboxItem->GetOutlineColor());
}

void WaterBlock::DisableRuler() {
    if (m_MeshRenderer) m_MeshRenderer->SetEnabled(true);
    if (m_Ruler) m_Ruler->Disable();
}

// Without a prefab m_Ruler stays null, and the next UpdateRuler tries again.
void WaterBlock::InstantiateRuler() {
    if (const engine::SceneObject* prefab = Prefabs::Instance().m_WaterRuler)
        m_Ruler = engine::SceneObject::Copy(*prefab, GameUI::m_Instance->m_WaterRulerText).Get<WaterRuler>();
}
