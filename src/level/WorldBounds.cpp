/*
 * Keeps the building area as a box around the middle between the banks, answers queries against it
 * and drives its red outline. Whether the outline shows depends on one point in time: Show, Hide
 * and ShowBriefly set it, and Calculate and UpdateOutline compare it with the clock.
 */
#include "level/WorldBounds.h"

#include <limits>

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/Blueprint.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "view/GameUIBase.h"

void WorldBounds::Init(float width, float minY, float maxY) {
    // Without an interface there is no outline, but the bounds still work. A later Init reuses an
    // outline that exists.
    if (const GameUIBase* ui = GameUIBase::m_Instance; ui && !m_Outline) {
        m_Outline =
            Blueprint::CreateVectorLine(ui->m_ChalkLine, ui->m_ChalkOutlineWidth, Utils::FOREGROUND_LAYER);
        m_Outline->m_Color = {1.0f, 0.0f, 0.0f};
    }
    Calculate(width, minY, maxY);
}

void WorldBounds::Calculate(float width, float minY, float maxY) {
    const float middle = GetCenterPointBetweenBookends().x;
    // Only x is centered; the heights are taken as they are. A middle of 10 and a width of 40 give
    // -10 to 30.
    m_Bounds = engine::Box::FromCorners({middle - width * 0.5f, minY}, {width * 0.5f + middle, maxY});
    if (!m_Outline) return;
    Blueprint::SetRectangle(*m_Outline, m_Bounds, 0.0f);
    m_Outline->SetEnabled(engine::Time::UnscaledNow() < m_DisplayBoundsUntilTime);
}

void WorldBounds::CenterBetweenBookends() {
    Calculate(GameSettings::WorldWidth(), GameSettings::WorldMinY(), GameSettings::WorldMaxY());
}

engine::Vector2 WorldBounds::GetCenterPointBetweenBookends() {
    const TerrainIsland* left = TerrainIslands::GetLeftTerrain();
    const TerrainIsland* right = TerrainIslands::GetRightTerrain();
    if (!left || !right) return {};
    return (left->GetTransform().Position().XY() + right->GetTransform().Position().XY()) * 0.5f;
}

bool WorldBounds::Contains(engine::Vector2 pos) {
    return m_Bounds.Contains({pos, 0.0f});
}

bool WorldBounds::Overlaps(const engine::Box& b) {
    return m_Bounds.Intersects(b);
}

engine::Vector3 WorldBounds::Clamp(engine::Vector3 pos) {
    const engine::Vector3 low = m_Bounds.Min(), high = m_Bounds.Max();
    return {engine::Clamp(pos.x, low.x, high.x), engine::Clamp(pos.y, low.y, high.y), pos.z};
}

void WorldBounds::Show() {
    // The largest float keeps the comparison with the clock true until Hide or ShowBriefly
    // replaces it.
    m_DisplayBoundsUntilTime = std::numeric_limits<float>::max();
    if (m_Outline) m_Outline->SetEnabled(true);
}

void WorldBounds::Hide() {
    // Without this reset, the next UpdateOutline would switch the outline on again.
    m_DisplayBoundsUntilTime = 0.0f;
    DisableOutline();
}

void WorldBounds::ShowBriefly() {
    // Sets only the time. The next UpdateOutline or Calculate switches the outline on, and one
    // after that second switches it off.
    m_DisplayBoundsUntilTime = engine::Time::UnscaledNow() + 1.0f;
}

void WorldBounds::UpdateOutline() {
    if (!m_Outline) return;
    m_Outline->SetEnabled(engine::Time::UnscaledNow() < m_DisplayBoundsUntilTime);
    UpdateWidth();
}

// Needs m_Outline and the interface to exist; UpdateOutline checks the former before it calls
// this.
void WorldBounds::UpdateWidth() {
    const float minWidth = GameStateManager::GetState() == GameState::SANDBOX ? 2.5f : 0.0f;  // pixels
    Blueprint::SetWidth(*m_Outline, Blueprint::WidthAtZoom(GameUIBase::m_Instance->m_ChalkOutlineWidth),
                        minWidth);
}

void WorldBounds::DisableOutline() {
    if (m_Outline) m_Outline->SetEnabled(false);
}
