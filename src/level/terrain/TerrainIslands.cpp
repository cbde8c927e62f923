/*
 * Manages the list of terrain pieces, finds the two banks and answers questions about overlaps. A
 * piece enters the list through Register, which TerrainIsland::Created calls, and leaves it
 * through DestroyTerrain or its own Destroyed. For saving, MakeProxy turns a piece into a record;
 * for loading, Deserialize passes the records to CreateTerrainFromProxy, and ApplyProxyToTerrain
 * fits the new piece to its record. The overlap tests use shapes stored in the pieces, so
 * UpdatePolygonShapes has to run after pieces have moved.
 */
#include "level/terrain/TerrainIslands.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/math/Numbers.h"
#include "engine/render/Drawable.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameSettings.h"
#include "level/SandboxItem.h"
#include "level/objects/LevelObjects.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslandSimulate.h"
#include "level/themes/Theme.h"

using engine::SceneObject;
using engine::Vector3;
using KeloPhysics::PolygonShape;

namespace {

bool IsActive(const TerrainIsland* terrain) {
    return terrain->Object().IsActiveInTree();
}

// The flag decides which bank is meant, wherever it stands. If several match, the one registered
// first wins; inactive pieces are passed over.
TerrainIsland* FindBookend(bool flipped) {
    for (TerrainIsland* terrain : TerrainIslands::m_Terrains)
        if (IsActive(terrain) && terrain->IsBookend() && terrain->m_Flipped == flipped) return terrain;
    return nullptr;
}

}  // namespace

float TerrainIslands::MAX_HEIGHT() {
    constexpr float RoomAbove = 50.0f;
    return GameSettings::WorldMaxY() - RoomAbove;
}

float TerrainIslands::MAX_BOOKEND_SEPARATION() {
    return GameSettings::WorldWidth() - 100.0f;  // 50 metres for each bank
}

// Doesn't add the piece to the list, as that happens in TerrainIsland::Created. Callers have to
// expect null.
TerrainIsland* TerrainIslands::CreateTerrain(const SceneObject* prefab, Vector3 position,
                                             engine::Quaternion rotation) {
    return Instantiate<TerrainIsland>(prefab, position, rotation);
}

void TerrainIslands::Register(TerrainIsland& terrain) {
    // A piece listed twice would also be saved twice.
    if (std::find(m_Terrains.begin(), m_Terrains.end(), &terrain) == m_Terrains.end())
        m_Terrains.push_back(&terrain);
}

void TerrainIslands::DestroyTerrain(TerrainIsland& terrain) {
    terrain.Object().Discard();
    // Done here and not left to Destroyed, so that the list is right on return. DestroyAll relies
    // on this: it loops until the list is empty.
    std::erase(m_Terrains, &terrain);
}

void TerrainIslands::DestroyAll() {
    while (!m_Terrains.empty()) DestroyTerrain(*m_Terrains.front());
    TerrainIslandSimulate::Clear();
}

void TerrainIslands::DestroyBookends() {
    if (TerrainIsland* left = GetLeftTerrain()) DestroyTerrain(*left);
    if (TerrainIsland* right = GetRightTerrain()) DestroyTerrain(*right);
}

TerrainIsland* TerrainIslands::GetLeftTerrain() {
    return FindBookend(false);
}

TerrainIsland* TerrainIslands::GetRightTerrain() {
    return FindBookend(true);
}

float TerrainIslands::DistanceBetweenBookends() {
    const TerrainIsland *left = GetLeftTerrain(), *right = GetRightTerrain();
    // With a bank missing, the distance is the largest float, which exceeds whatever limit a
    // caller compares it with.
    if (!left || !right) return std::numeric_limits<float>::max();
    return std::fabs(right->GetTransform().Position().x - left->GetTransform().Position().x);
}

Vector3 TerrainIslands::GetAveragePositionOfBookendSpawnPoints() {
    const TerrainIsland *left = GetLeftTerrain(), *right = GetRightTerrain();
    // Callers can't tell this default from a real position, so they have to know that both banks
    // and their spawn points exist.
    if (!left || !right || !left->m_SpawnPoint || !right->m_SpawnPoint) return {};
    return (left->m_SpawnPoint->GetTransform().Position() + right->m_SpawnPoint->GetTransform().Position()) *
           0.5f;
}

int TerrainIslands::GetNumMiddleIslands() {
    const auto isIsland = [](const TerrainIsland* terrain) {
        return IsActive(terrain) && !terrain->IsBookend();
    };
    return static_cast<int>(std::ranges::count_if(m_Terrains, isIsland));
}

bool TerrainIslands::OverlapsPolygonShape(const PolygonShape& shape) {
    return std::ranges::any_of(
        m_Terrains, [&](const TerrainIsland* terrain) { return terrain->OverlapsPolygonShape(shape); });
}

bool TerrainIslands::OverlapsDeeperThan(float depth, std::span<const PolygonShape> shapes) {
    // Takes each shape by value, because the copy is raised by `depth` and the caller's shape must
    // stay. What still overlaps was deeper: with a depth of 0.5, a shape that dips 0.3 into level
    // ground comes free, and one that dips 0.8 doesn't. Depth is measured straight up, so raising
    // a shape beside a steep wall may not free it.
    return std::ranges::any_of(shapes, [&](PolygonShape shape) {
        for (Kelo::Math::Vec2& vertex : shape.verts) vertex.y += depth;
        return OverlapsPolygonShape(shape);
    });
}

const std::vector<TerrainIsland*>& TerrainIslands::GetTerrainsThatOverlapPolygonShape(
    const PolygonShape& shape) {
    // The next call overwrites the result, and FindAtX makes such a call too, so copy the list to
    // keep it longer.
    static std::vector<TerrainIsland*> overlapping;
    overlapping.clear();
    // Islands come before banks, and within each group the order of the list holds. FindAtX takes
    // the first entry and so prefers an island where it overlaps a bank.
    for (const bool bookends : {false, true})
        for (TerrainIsland* terrain : m_Terrains)
            if (terrain->IsBookend() == bookends && terrain->OverlapsPolygonShape(shape))
                overlapping.push_back(terrain);
    return overlapping;
}

TerrainIsland* TerrainIslands::FindAtX(float x) {
    constexpr float AboveBed = 0.5f;  // all terrain reaches down to the river bed at y = 0
    const auto& terrains = GetTerrainsThatOverlapPolygonShape(PolygonShape::FromCircle({x, AboveBed}, 0.01f));
    return terrains.empty() ? nullptr : terrains.front();
}

void TerrainIslands::UpdatePolygonShapes() {
    for (TerrainIsland* terrain : m_Terrains) terrain->UpdatePolygonShapes();
}

void TerrainIslands::UpdateOutlines() {
    for (TerrainIsland* terrain : m_Terrains)
        if (IsActive(terrain)) terrain->UpdateOutline();
}

void TerrainIslands::DisableOutlines() {
    for (TerrainIsland* terrain : m_Terrains)
        if (IsActive(terrain)) terrain->DisableOutline();
}

void TerrainIslands::EnableLights() {
    for (TerrainIsland* terrain : m_Terrains) terrain->EnableLights();
}

void TerrainIslands::DisableLights() {
    for (TerrainIsland* terrain : m_Terrains) terrain->DisableLights();
}

// Switches the drawables and not the objects, so hidden pieces still count as active when banks
// are looked up or a run starts. Showing them again enables each drawable below a piece, even one
// that was disabled for another reason.
void TerrainIslands::Hide(bool hidden) {
    for (const TerrainIsland* terrain : m_Terrains)
        for (engine::Drawable* drawable :
             terrain->Object().GetAllBelow<engine::Drawable>(engine::InactiveToo))
            drawable->SetEnabled(!hidden);
}

void TerrainIslands::AddToSimulation() {
    // Without this, a second call would add the surfaces twice.
    TerrainIslandSimulate::Clear();
    for (const TerrainIsland* terrain : m_Terrains)
        if (IsActive(terrain)) TerrainIslandSimulate::AddToSimulation(*terrain);
}

// The variant is stored as well as the name, and CreateTerrainFromProxy picks the prefab by type
// and variant.
TerrainIslandProxy TerrainIslands::MakeProxy(const TerrainIsland& terrain) {
    const std::string& name = terrain.Object().name;
    return {.m_Pos = terrain.GetTransform().Position(),
            .m_PrefabName = name,
            .m_HeightAdded = terrain.m_HeightAdded,
            .m_RightEdgeWaterHeight = terrain.m_RightEdgeWaterHeight,
            .m_TerrainIslandType = terrain.m_TerrainIslandType,
            .m_VariantIndex = Theme::GetTerrainPrefabIndex(terrain.m_TerrainIslandType, name),
            .m_Flipped = terrain.m_Flipped,
            .m_LockPosition = terrain.m_LockPosition,
            .m_UndoGuid = terrain.m_SandboxItem ? terrain.m_SandboxItem->m_UndoGuid : ""};
}

std::vector<TerrainIslandProxy> TerrainIslands::Serialize() {
    std::vector<TerrainIslandProxy> proxies;
    // Keeps the order of the list, which matters after loading: CarriedItems prefers the newest
    // piece, and FindBookend the oldest.
    for (const TerrainIsland* terrain : m_Terrains) proxies.push_back(MakeProxy(*terrain));
    return proxies;
}

void TerrainIslands::Deserialize(const std::vector<TerrainIslandProxy>& proxies) {
    // The old banks have to go first, because FindBookend would find them before the new ones.
    // Islands that still exist are left alone.
    DestroyBookends();
    // A damaged file can claim any number of pieces. No level needs this many raised ones.
    SizeQuota raisedPieces("raised pieces of terrain", 0.0f, 250.0f);
    // Flat pieces use up none of the quota. A piece that exceeds it is skipped, and the loop goes
    // on with the next.
    for (const TerrainIslandProxy& proxy : proxies)
        if (raisedPieces.TryUse(proxy.m_HeightAdded > 0.0f ? 1.0f : 0.0f)) CreateTerrainFromProxy(proxy);
}

TerrainIsland* TerrainIslands::CreateTerrainFromProxy(const TerrainIslandProxy& proxy) {
    // Checked before the object is made, so a rejected record leaves no half-finished piece
    // behind.
    const bool isIntact =
        IsSane(proxy.m_Pos) && IsSane(proxy.m_HeightAdded) && IsSane(proxy.m_RightEdgeWaterHeight);
    if (!AcceptRecord(isIntact, "piece of terrain")) return nullptr;
    TerrainIsland* terrain = CreateTerrain(
        Theme::GetBestTerrainIslandPrefabMatch(proxy.m_TerrainIslandType, proxy.m_VariantIndex), proxy.m_Pos);
    if (terrain) ApplyProxyToTerrain(*terrain, proxy);
    return terrain;
}

// Also works on a piece that exists already, which is why it sets the position again. A flipped
// piece stays flipped even if the record says otherwise, since Flip can't be undone.
void TerrainIslands::ApplyProxyToTerrain(TerrainIsland& terrain, const TerrainIslandProxy& proxy) {
    terrain.GetTransform().SetPosition(proxy.m_Pos);
    terrain.m_HeightAdded = engine::Clamp(proxy.m_HeightAdded, 0.0f, MAX_HEIGHT());
    // Both get the same value, so that the loaded water height is also the one from which the next
    // edit starts.
    terrain.m_RightEdgeWaterHeight = terrain.m_WaterHeightBeforeEdit = proxy.m_RightEdgeWaterHeight;
    if (proxy.m_Flipped && !terrain.m_Flipped) terrain.Flip();
    // Comes after the flip, because it builds the collision shapes for the present direction. It
    // also sets y to the height added: a record with y = 7 and a height of 4 ends up at 4.
    terrain.RefreshAfterHeightChange();
    terrain.m_LockPosition = proxy.m_LockPosition;
}
