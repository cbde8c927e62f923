#include "sim/water/WaterBlocks.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"
#include "engine/picking/BoxCollider.h"
#include "engine/picking/Picking.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/terrain/CarriedItems.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"

using engine::Vector3;

namespace {

float XOf(const TerrainIsland& terrain) {
    return terrain.GetTransform().Position().x;
}

float JustRightOf(const TerrainIsland& island) {
    return XOf(island) + GameSettings::MiddleTerrainWidth() * 0.5f + 0.001f;
}

// Returns the terrain that a ray has hit. If islands overlap, the ray hits the one that was created first.
// Undo creates islands again, so that could be another one each time. The rightmost one is always the same.
TerrainIsland* TerrainAt(const engine::RayHit& hit) {
    TerrainIsland* terrain = hit.collider->Object().GetInParents<TerrainIsland>();
    if (!terrain) return nullptr;
    const Vector3 inside(hit.point.x + 0.001f, TerrainIslands::DEFAULT_HEIGHT * 0.5f);
    TerrainIsland* rightmost = WaterBlocks::GetFurthestRightTerrainThatContainsPoint(inside);
    return rightmost ? rightmost : terrain;
}

struct Gap {
    TerrainIsland *left, *right;
    float start, end;
};

// Finds the gaps from left to right at half the height of the terrain: skips islands, and measures gaps with
// a ray.
const std::vector<Gap>& FindGapsBetween(TerrainIsland& leftBank, const TerrainIsland& rightBank) {
    constexpr int MaxProbes = 101;  // more than sensible levels need
    TerrainIsland* left = &leftBank;
    float x = XOf(leftBank);
    static std::vector<Gap> gaps;  // static, like the lists below, so that no frame allocates memory
    gaps.clear();
    for (int i = 0; i < MaxProbes; i++) {
        const Vector3 probe(x, TerrainIslands::DEFAULT_HEIGHT * 0.5f);
        if (TerrainIsland* island = WaterBlocks::GetFurthestRightTerrainThatContainsPoint(probe)) {
            left = island;
            x = JustRightOf(*island);
            continue;
        }
        engine::RayHit hit;
        if (!engine::Picking::CastRay({probe, {1.0f, 0.0f}}, hit, Utils::TERRAIN_LAYER_MASK)) break;
        TerrainIsland* right = TerrainAt(hit);
        if (!right) break;
        if (std::fabs(x - hit.point.x) > WaterBlocks::MIN_WIDTH)
            gaps.push_back({left, right, x, hit.point.x});
        left = right;
        x = JustRightOf(*right);
        if (x > XOf(rightBank) || engine::Approximately(x, XOf(rightBank))) break;
    }
    return gaps;
}

bool IsGone(const TerrainIsland* terrain) {
    return !terrain || !terrain->Object().IsActiveInTree();
}

// Why a block belongs into a gap, the best reason first. Say there is water between two banks. An island that
// is dropped into it makes two gaps. The left one keeps the water, because it has the same ground to its
// left, and the right one gets a free block. If the island is set against the left bank instead, there is
// still one gap. It keeps the water, because it has the same ground to its right. Ground that is dragged
// across a gap closes it, and the gap that opens again behind it has its old water.
enum class GapMatch { SameLeft, SameRight, OpensAgain, Free, None };

GapMatch MatchGap(const WaterBlock& block, const Gap& gap) {
    if (!block.m_BeforeEdit) return GapMatch::Free;
    if (block.m_BeforeEdit->left == gap.left)
        return block.WasInGap() ? GapMatch::SameLeft : GapMatch::OpensAgain;
    if (block.WasInGap() && block.m_BeforeEdit->right == gap.right) return GapMatch::SameRight;
    return IsGone(block.m_BeforeEdit->left) ? GapMatch::Free : GapMatch::None;
}

// The ground to the left of the gap stores the height of the water.
void AssignBlock(const Gap& gap, WaterBlock& block, GapMatch match) {
    float& height = gap.left->m_RightEdgeWaterHeight;
    if (match == GapMatch::SameRight) height = block.m_BeforeEdit->rightEdgeWaterHeight;
    const bool isJustLoaded = !block.m_BeforeEdit && block.Object().IsActive();  // in the order of the gaps
    if (match != GapMatch::Free || isJustLoaded) return;
    height = WaterBlocks::DEFAULT_HEIGHT;
    block.m_LockPosition = false;
    block.m_BeforeEdit.emplace();
}

// Returns the block that belongs into each gap, or null where a new one is needed.
const std::vector<WaterBlock*>& FindBlocksFor(const std::vector<Gap>& gaps) {
    static std::vector<WaterBlock*> found, unused;
    found.assign(gaps.size(), nullptr);
    unused = WaterBlocks::m_WaterBlocks;
    for (const GapMatch match :
         {GapMatch::SameLeft, GapMatch::SameRight, GapMatch::OpensAgain, GapMatch::Free})
        for (size_t i = 0; i < gaps.size(); i++) {
            const auto block = std::ranges::find_if(
                unused, [&](const WaterBlock* candidate) { return MatchGap(*candidate, gaps[i]) == match; });
            if (found[i] || block == unused.end()) continue;
            found[i] = *block;
            unused.erase(block);
            AssignBlock(gaps[i], *found[i], match);
        }
    return found;
}

// Puts water into all gaps, and the blocks into the order of the gaps. Returns how many there are.
size_t FillGaps(const std::vector<Gap>& gaps) {
    auto& blocks = WaterBlocks::m_WaterBlocks;
    const std::vector<WaterBlock*>& found = FindBlocksFor(gaps);
    size_t filled = 0;
    for (size_t i = 0; i < gaps.size(); i++) {
        const auto& [left, right, start, end] = gaps[i];
        const auto at = found[i] ? std::ranges::find(blocks, found[i]) - blocks.begin() : std::ssize(blocks);
        WaterBlock* block = WaterBlocks::CreateDynamicWaterBlock(static_cast<size_t>(at), *left, start, end);
        if (!block) continue;
        block->m_LeftTerrain = left;
        block->m_RightTerrain = right;
        std::rotate(blocks.begin() + static_cast<ptrdiff_t>(filled), blocks.begin() + at,
                    blocks.begin() + at + 1);
        filled++;
    }
    return filled;
}

void MoveBoats() {
    for (const ZedAxisVehicle* boat : ZedAxisVehicles::m_Vehicles) {
        const SandboxItem& item = *boat->m_SandboxItem;
        const CarriedItems::ItemState* before = CarriedItems::BeforeEdit(item);
        if (!before || !before->isAfloat || SandboxSelectionSet::IsSelected(&item)) continue;
        const Vector3 position = before->position;
        const WaterBlock* water = WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(position.x);
        boat->GetTransform().SetPosition({position.x, water ? water->m_Height : position.y, position.z});
    }
}

}  // namespace

// While something is dragged, or moved by a button that is held, the water always follows from what it was
// before, and from the heights that this edit has requested. Otherwise it would depend on the steps between.
void WaterBlocks::UpdateManual() {
    const bool isMoving = SandboxInput::IsDragging() || SandboxUndo::HasPendingEdit();
    if (isMoving) {
        std::ranges::for_each(m_WaterBlocks, &WaterBlock::RestoreHeight);
        for (TerrainIsland* ground : TerrainIslands::m_Terrains)
            ground->m_RightEdgeWaterHeight = ground->m_WaterHeightBeforeEdit;
    }
    TerrainIsland* left = TerrainIslands::GetLeftTerrain();
    const TerrainIsland* right = TerrainIslands::GetRightTerrain();
    const bool hasGaps =
        left && right && !engine::Approximately(TerrainIslands::DistanceBetweenBookends(), 0.0f);
    for (size_t i = hasGaps ? FillGaps(FindGapsBetween(*left, *right)) : 0; i < m_WaterBlocks.size(); i++) {
        WaterBlock& unused = *m_WaterBlocks[i];
        unused.Object().SetActive(false);
        // Ground that was dragged past may have been its neighbour meanwhile.
        if (unused.m_BeforeEdit) unused.m_LeftTerrain = unused.m_BeforeEdit->left;
        unused.m_RightTerrain = nullptr;
    }
    ForEachActive(&WaterBlock::RefreshPosition);
    for (WaterBlock* block : m_WaterBlocks)
        if (block->m_TargetHeight && block->Object().IsActive()) block->SetHeight(*block->m_TargetHeight);
    MoveBoats();
    if (!isMoving) {
        std::ranges::for_each(m_WaterBlocks, &WaterBlock::StoreState);
        for (TerrainIsland* ground : TerrainIslands::m_Terrains)
            ground->m_WaterHeightBeforeEdit = ground->m_RightEdgeWaterHeight;
    }
    // The gaps of a loaded level can differ from its stored blocks, so their meshes may have to be rebuilt.
    // The level editor doesn't show them.
    if (GameStateManager::GetState() != GameState::SANDBOX) ForEachActive(&WaterBlock::RebuildMesh);
}

WaterBlock* WaterBlocks::CreateDynamicWaterBlock(size_t index, TerrainIsland& edgeStartTerrain, float startX,
                                                 float endX) {
    const bool isNew = index >= m_WaterBlocks.size();
    WaterBlock* block = isNew ? CreateWaterBlock(Prefabs::Instance().m_WaterBlock) : m_WaterBlocks[index];
    if (!block) return nullptr;
    block->Object().SetActive(true);
    float& height = edgeStartTerrain.m_RightEdgeWaterHeight;
    if (isNew) {
        height = DEFAULT_HEIGHT;
        block->m_BeforeEdit.emplace();
    }
    if (IsSane(height) && !engine::Approximately(height, 0.0f)) block->m_Height = height;
    block->m_Width = std::min(std::fabs(endX - startX), GameSettings::WorldWidth());
    block->GetTransform().SetPosition({(startX + endX) / 2.0f, block->m_Height / 2.0f});
    return block;
}

// Removes the block from the list now, or another gap might reuse it before it is destroyed.
void WaterBlocks::DestroyWaterBlock(WaterBlock* waterBlock) {
    Destroy(waterBlock);
    Unregister(waterBlock);
}

void WaterBlocks::DisableAll() {
    for (const WaterBlock* block : m_WaterBlocks) block->Object().SetActive(false);
}

TerrainIsland* WaterBlocks::GetFurthestRightTerrainThatContainsPoint(Vector3 pos) {
    TerrainIsland* furthest = nullptr;
    for (TerrainIsland* terrain : TerrainIslands::m_Terrains) {
        if (terrain->IsBookend() || !terrain->Object().IsActiveInTree()) continue;
        if (terrain->m_BoxCollider->WorldBounds().Contains(pos) &&
            (!furthest || XOf(*terrain) > XOf(*furthest)))
            furthest = terrain;
    }
    return furthest;
}

WaterBlock* WaterBlocks::PositionInWater(Vector3 pos) {
    return FindActive([&](const WaterBlock& block) { return block.PositionInWater(pos); });
}

WaterBlock* WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(float x) {
    return PositionInWater({x, 0.05f});  // just above the bottom, where even the shallowest water is
}

float WaterBlocks::GetWaterHeightForTerrainRightEdge(const TerrainIsland* terrain) {
    const WaterBlock* beside =
        FindActive([&](const WaterBlock& block) { return block.m_LeftTerrain == terrain; });
    return beside ? beside->m_Height : 0.0f;
}

void WaterBlocks::StartSimulation() {
    for (WaterBlock* block : m_WaterBlocks) block->StartSimulation();
}

void WaterBlocks::ResetRipples() {
    for (WaterBlock* block : m_WaterBlocks) block->SetTextureToMidGray();
}

void WaterBlocks::CreateWave(float x, float force) {
    for (WaterBlock* block : m_WaterBlocks) block->CreateSplash(x, force);
}

void WaterBlocks::SetColor(engine::Color color) {
    for (WaterBlock* block : m_WaterBlocks) block->SetColor(color);
}

void WaterBlocks::SetWaveHeight(float height) {
    for (WaterBlock* block : m_WaterBlocks) block->SetWaveHeight(height);
}

void WaterBlocks::Hide(bool hidden) {
    for (const WaterBlock* block : m_WaterBlocks) block->m_MeshRenderer->SetEnabled(!hidden);
}

void WaterBlocks::RebuildMesh() {
    for (WaterBlock* block : m_WaterBlocks) block->RebuildMesh();
}

void WaterBlocks::UpdateRulers() {
    ForEachActive(&WaterBlock::UpdateRuler);
}

void WaterBlocks::DisableRulers() {
    for (WaterBlock* block : m_WaterBlocks) block->DisableRuler();
}

WaterBlockProxy WaterBlocks::MakeProxy(const WaterBlock& waterBlock) {
    return {waterBlock.GetTransform().Position(), waterBlock.m_Width, waterBlock.m_Height,
            waterBlock.m_LockPosition, waterBlock.m_SandboxItem->m_UndoGuid};
}

WaterBlock* WaterBlocks::CreateWaterBlockFromProxy(const WaterBlockProxy& proxy) {
    const bool isIntact = IsSane(proxy.m_Pos) && std::isfinite(proxy.m_Width) && IsSane(proxy.m_Height);
    if (!AcceptRecord(isIntact, "block of water")) return nullptr;
    WaterBlock* block = CreateWaterBlock(Prefabs::Instance().m_WaterBlock);
    if (block) ApplyProxyToWaterBlock(*block, proxy);
    return block;
}

void WaterBlocks::ApplyProxyToWaterBlock(WaterBlock& waterBlock, const WaterBlockProxy& proxy) {
    waterBlock.GetTransform().SetPosition(proxy.m_Pos);
    waterBlock.m_Height = proxy.m_Height;
    waterBlock.m_Width = engine::Clamp(proxy.m_Width, 0.0f, GameSettings::WorldWidth());
    waterBlock.m_LockPosition = proxy.m_LockPosition;
    waterBlock.m_BeforeEdit.reset();
    waterBlock.m_TargetHeight.reset();
    waterBlock.RefreshPosition();
    waterBlock.RebuildMesh();
}

void WaterBlocks::Deserialize(const std::vector<WaterBlockProxy>& proxies) {
    DestroyAll();
    const float world = GameSettings::WorldWidth();
    SizeQuota widths("blocks of water", 2.0f, 2.0f * world);
    for (const WaterBlockProxy& proxy : proxies)
        if (widths.TryUse(std::min(proxy.m_Width, world))) CreateWaterBlockFromProxy(proxy);
}

WaterBlocks::HiddenWater WaterBlocks::SerializeHidden() {
    HiddenWater records;
    for (const WaterBlock* block : m_WaterBlocks)
        if (!block->Object().IsActive() && !IsGone(block->m_LeftTerrain))
            records.emplace_back(MakeProxy(*block), block->m_LeftTerrain->m_SandboxItem->m_UndoGuid);
    return records;
}

void WaterBlocks::DeserializeHidden(const HiddenWater& records) {
    for (const auto& [proxy, groundId] : records) {
        const SandboxItem* ground = SandboxItems::FindByGuid(groundId);
        WaterBlock* block = ground ? CreateWaterBlockFromProxy(proxy) : nullptr;
        if (!block) continue;
        block->m_SandboxItem->m_UndoGuid = proxy.m_UndoGuid;
        block->m_LeftTerrain = ground->Object().Get<TerrainIsland>();
        block->Object().SetActive(false);
        block->StoreState();
    }
}
