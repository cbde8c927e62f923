/*
 * Keeps the mesh, outline, box and collision shapes of a piece of ground in step with its height
 * and direction. SetHeightAdded and UpdateVerticalStretch snap the height to the grid, then pass
 * through AddHeight to RefreshAfterHeightChange, which refits the parts. Code that writes
 * m_HeightAdded directly, as Duplicate does, has to call that refresh itself. The refresh starts
 * from the box size that Created stored, so Created must have run before. The overlap tests read
 * m_PolygonShapes, which has to be rebuilt after a move or a flip.
 */
#include "level/terrain/TerrainIsland.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/Line.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/utils/UtilsLayers.h"
#include "foundation/utils/UtilsNumbers.h"
#include "level/SandboxItem.h"
#include "level/terrain/CarriedItems.h"
#include "level/terrain/TerrainIslands.h"
#include "level/terrain/TerrainRenderer.h"
#include "physics/glue/TerrainCollisionInfo.h"
#include "physics/math/UtilsGeometry.h"
#include "view/GameUIBase.h"

using engine::Vector3;
using KeloPhysics::PolygonShape;

FIELDS_OF(TerrainIslandSpawnPoint)
FIELDS_OF(TerrainIsland, m_TerrainIslandType, m_SpawnPoint, m_MeshRenderer, m_MeshName,
          m_OutlineSplineComputer, m_BoxCollider, m_CollisionInfo, m_Lights)

namespace {

// The indices of all points at the lowest height.
std::vector<size_t> LowestIndices(const std::vector<engine::SplinePoint>& points) {
    float lowest = std::numeric_limits<float>::max();
    for (const engine::SplinePoint& point : points) lowest = std::min(lowest, point.position.y);
    std::vector<size_t> found;
    // The tolerance catches points that differ slightly: of the heights 0, 0.005 and 3, the first
    // two count as lowest.
    for (size_t i = 0; i < points.size(); i++)
        if (points[i].position.y < lowest + 0.01f) found.push_back(i);
    return found;
}

}  // namespace

void TerrainIsland::Created() {
    m_SandboxItem = Object().Get<SandboxItem>();
    TerrainIslands::Register(*this);
    if (m_MeshRenderer && !m_MeshName.empty())
        m_MeshRenderer->m_Mesh = engine::LazyAsset<engine::Mesh>(m_MeshName);
    if (!m_BoxCollider) return;
    // The refresh calculates from these original values and not from the present ones, so repeated
    // changes of height don't add up.
    m_BoxColliderOriginalY = m_BoxCollider->m_Size.y;
    m_BoxColliderOriginalCenterY = m_BoxCollider->m_Center.y;
}

// DestroyTerrain has already taken the piece off the list, and then this finds nothing. It matters
// for a piece that is destroyed in another way, whose pointer would otherwise stay in the list.
void TerrainIsland::Destroyed() {
    std::erase(TerrainIslands::m_Terrains, this);
}

// The sides come from the flags of the banks, not from their positions. With the left bank at 0
// and the right one at 30, the left would pass at 31 and the right at -1; an equal x doesn't
// count. The answer is false for an island, and when a bank is missing.
bool TerrainIsland::WouldPassOtherBookend(float x) const {
    const TerrainIsland *left = TerrainIslands::GetLeftTerrain(), *right = TerrainIslands::GetRightTerrain();
    if (!left || !right) return false;
    if (this == left) return x > right->GetTransform().Position().x;
    return this == right && x < left->GetTransform().Position().x;
}

void TerrainIsland::AddHeight(float delta) {
    m_HeightAdded = engine::Clamp(m_HeightAdded + delta, 0.0f, TerrainIslands::MAX_HEIGHT());
    RefreshAfterHeightChange();
}

void TerrainIsland::SetHeightAdded(float height) {
    SnapHeightTo(height);
    // Has to follow the change of height, because the objects are placed relative to the new
    // position of their ground.
    CarriedItems::FollowGround();
}

// Clamps before rounding, and AddHeight clamps again, since rounding can lead past the limit. With
// a grid of 1 and a limit of 9.6, a height of 12 becomes 9.6, then 10, then 9.6 again. So the
// greatest height may lie off the grid.
void TerrainIsland::SnapHeightTo(float height) {
    const float target = engine::Clamp(height, 0.0f, TerrainIslands::MAX_HEIGHT());
    AddHeight(GameUIBase::RoundToNearestGridSquare(target) - m_HeightAdded);
}

void TerrainIsland::RefreshAfterHeightChange() {
    const Vector3 position = GetTransform().Position();
    // Replaces y and doesn't add to it, so a vertical offset that was given to the piece before is
    // lost.
    GetTransform().SetPosition({position.x, m_HeightAdded, position.z});
    if (m_MeshRenderer)
        if (auto* renderer = m_MeshRenderer->Object().Get<TerrainRenderer>())
            renderer->m_HeightAdded = m_HeightAdded;
    StretchOutline();
    // After the move, because the shapes are in world coordinates.
    UpdatePolygonShapes();
    if (!m_BoxCollider) return;
    // The size grows by the whole height and the centre sinks by half of it, so the top stays in
    // place relative to the origin. A size of 10 around -5 becomes, at height 4, a size of 14
    // around -7: the top is still at 0, and the bottom goes from -10 to -14.
    m_BoxCollider->m_Size.y = m_BoxColliderOriginalY + m_HeightAdded;
    m_BoxCollider->m_Center.y = m_BoxColliderOriginalCenterY - m_HeightAdded * 0.5f;
}

void TerrainIsland::StretchOutline() {
    if (!m_OutlineSplineComputer) return;
    std::vector<engine::SplinePoint>& points = m_OutlineSplineComputer->m_Points;
    // Looked up once and kept. At height 0 the bottom points lie at 0, where a new search could
    // also pick up other points at that level. The indices hold as long as no points are added or
    // removed.
    if (m_OutlineBottomVertIndicies.empty()) m_OutlineBottomVertIndicies = LowestIndices(points);
    for (const size_t i : m_OutlineBottomVertIndicies) points[i].position.y = -m_HeightAdded;
}

void TerrainIsland::UpdateVerticalStretch(float mouseWorldY) {
    SnapHeightTo(Utils::RoundToNearestMultipleOf(m_HeightAddedRelativeToMouse + mouseWorldY,
                                                 GameUIBase::m_Instance->m_GridSpacing));
}

// A second call would mirror the mesh back while m_Flipped stays true, so check the flag first for
// a piece that may be flipped. The collision shapes depend on the flag but aren't rebuilt here;
// the caller does that afterwards.
void TerrainIsland::Flip() {
    m_Flipped = true;
    if (m_MeshRenderer) {
        engine::Transform& mesh = m_MeshRenderer->GetTransform();
        const Vector3 scale = mesh.LocalScale(), position = mesh.LocalPosition();
        mesh.SetLocalScale({-scale.x, scale.y, scale.z});
        mesh.SetLocalPosition({-position.x, position.y, position.z});
    }
    if (m_BoxCollider) {
        engine::Transform& box = m_BoxCollider->GetTransform();
        const bool isTurned = !engine::Approximately(box.LocalRotation().ToEuler().y, 0.0f);
        box.SetLocalRotation(engine::Quaternion::FromEuler({0.0f, isTurned ? 0.0f : 180.0f, 0.0f}));
        const Vector3 position = box.LocalPosition();
        // The box ends up at a negative x from either side: both 3 and -3 become -3.
        box.SetLocalPosition({-std::fabs(position.x), position.y, position.z});
    }
}

TerrainIsland* TerrainIsland::Duplicate(const engine::SceneObject* prefab, Vector3 offset) const {
    TerrainIsland* copy = TerrainIslands::CreateTerrain(prefab, GetTransform().Position());
    if (!copy) return nullptr;
    copy->m_HeightAdded = m_HeightAdded;
    copy->RefreshAfterHeightChange();
    if (m_Flipped) copy->Flip();
    if (Object().Parent()) copy->Object().SetParent(Object().Parent());
    // The offset comes after the refresh, which would overwrite its y.
    copy->GetTransform().SetPosition(copy->GetTransform().Position() + offset);
    // The refresh built the shapes before the copy was flipped and moved, so they are built again.
    copy->UpdatePolygonShapes();
    return copy;
}

void TerrainIsland::UpdateOutline() {
    const bool isBuilding = GameStateManager::GetState() == GameState::BUILD;
    if (m_SandboxItem && m_OutlineSplineComputer) {
        // Moves the spline itself, so it has to come before the points are read from it.
        AlignOutline();
        engine::Line& outline = m_SandboxItem->ChalkOutline(Utils::FOREGROUND_LAYER);
        m_SandboxItem->UpdateOutlinePointsFromSpline(outline, *m_OutlineSplineComputer);
        if (isBuilding) outline.m_Points.pop_back();  // no lower edge: the ground fades into the paper
    }
    // Counts in unscaled time, so the speed of the game doesn't change how long the mesh is shown.
    // This expects one call per frame.
    m_DisplayVariantSeconds -= engine::Time::UnscaledFrameTime();
    ShowMesh(m_DisplayVariantSeconds > 0.0f || isBuilding);
}

// The grass hangs slightly over the edge of the ground. The build mode draws the outline around the grass,
// the editor around the solid ground.
void TerrainIsland::AlignOutline() {
    // Width of an island's solid ground, relative to its mesh.
    constexpr float IslandWithoutOverhang = 0.9643202f;
    const bool isEditing = GameStateManager::GetState() == GameState::SANDBOX;
    engine::Transform& outline = m_OutlineSplineComputer->GetTransform();
    if (!IsBookend()) return outline.SetLocalScale({isEditing ? IslandWithoutOverhang : 1.0f, 1.0f, 1.0f});
    // The outline is a child of the mesh, so it may be mirrored.
    const float meshScale = m_MeshRenderer ? m_MeshRenderer->GetTransform().LocalScale().x : 1.0f;
    // The sign applies within the mesh. An unflipped bank with scale 1 and a flipped one with
    // scale -1 both get -1, and the mirrored mesh turns the latter to the other side. A flipped
    // bank whose mesh isn't mirrored gets 1.
    const float inwards = (m_Flipped ? meshScale <= 0.0f : meshScale >= 0.0f) ? -1.0f : 1.0f;
    outline.SetLocalPosition({isEditing ? inwards * GameSettings::TerrainOverhang() : 0.0f, 0.0f});
}

void TerrainIsland::DisableOutline() {
    // UpdateOutline may have hidden the mesh, which would stay hidden without the outline.
    ShowMesh(true);
    if (m_SandboxItem) m_SandboxItem->DisableOutline();
}

void TerrainIsland::ShowMesh(bool shown) {
    if (m_MeshRenderer) m_MeshRenderer->Object().SetActive(shown);
}

void TerrainIsland::EnableLights() {
    for (engine::SceneObject* lamp : m_Lights) lamp->SetActive(true);
}

void TerrainIsland::DisableLights() {
    for (engine::SceneObject* lamp : m_Lights) lamp->SetActive(false);
}

void TerrainIsland::UpdatePolygonShapes() {
    // Without collision info the list stays as it is, at first empty, and then the piece overlaps
    // nothing.
    if (m_CollisionInfo) m_PolygonShapes = m_CollisionInfo->CreatePolygonShapes_ForBuildMode(m_Flipped);
}

bool TerrainIsland::OverlapsPolygonShape(const PolygonShape& shape) const {
    return Utils::PolygonShapeOverlapsShapes(shape, m_PolygonShapes);
}

bool TerrainIsland::OverlapsRect(const engine::Rect& rect) const {
    return Utils::RectOverlapsShapes(rect, m_PolygonShapes);
}
