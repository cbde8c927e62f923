/*
 * Keeps the lines around an item in step with its shape and state. Points are filled in by the
 * UpdateOutline... methods that take a line, which empty it through ResetOutline first. Width,
 * color and layer are worked out anew by UpdateOutline, on creation and on each UpdateManual
 * outside the pause menu. m_Outlines and m_OutlineLineWidths run in parallel: an index means the
 * same line in both, so they must grow and be cleared together.
 */
#include <algorithm>

#include "bridge/tools/selection/GroupSelect.h"
#include "engine/math/SplineCurve.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "level/Blueprint.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "ui/GameUI.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "view/GameUIBase.h"

using engine::Line;
using engine::Vector3;

// The part of SandboxItem that draws the object's outline.

namespace {

// Every other state, the simulation included, gets the build mode's widths and colors.
bool IsEditing() {
    return GameStateManager::GetState() == GameState::SANDBOX;
}

// While building, outlines of custom shapes are thicker and darker. Their dots and dashes show what the shape
// collides with, so they have to be easy to tell apart.
bool IsBold(const SandboxItem& item) {
    return item.m_Type == SandboxItemType::CUSTOM_SHAPE && !IsEditing();
}

}  // namespace

// Both lists get their entry before UpdateOutline runs, because UpdateWidth reads them by the same
// index. There is one layer per item, so the layer of the outline created last applies to all its
// lines.
Line* SandboxItem::CreateOutline(std::shared_ptr<const engine::Texture> texture, float lineWidth, int layer) {
    Line* line = Blueprint::CreateVectorLine(std::move(texture), lineWidth, layer);
    m_OriginalOutlineLayer = layer;
    m_Outlines.emplace_back(line);
    m_OutlineLineWidths.push_back(lineWidth);
    UpdateOutline();  // sets width and color before the first frame is drawn
    return line;
}

// Creates the missing lines up to `index`: asking for 2 on an item without outlines makes three.
// For a line that exists already, `layer` has no effect.
Line& SandboxItem::ChalkOutline(int layer, size_t index) {
    const GameUIBase& ui = *GameUIBase::m_Instance;
    while (m_Outlines.size() <= index) CreateOutline(ui.m_ChalkLine, ui.m_ChalkOutlineWidth, layer);
    return *m_Outlines[index];
}

// An item that is switched off keeps its lines hidden, even though its points are filled in again.
void SandboxItem::ResetOutline(Line& line) const {
    line.SetEnabled(Object().IsActiveInTree());
    line.m_Points.clear();
}

void SandboxItem::UpdateOutlineFromBounds(Line& line, const engine::Box& bounds) {
    ResetOutline(line);
    Blueprint::SetRectangle(line, bounds, GetOutlineZ());
}

void SandboxItem::UpdateOutlinePointsFromSpline(Line& line, const engine::SplineCurve& spline, float yOffset,
                                                float yThreshold) {
    ResetOutline(line);
    const float z = GetOutlineZ();
    for (size_t i = 0; i < spline.CornerCount(); i++) {
        Vector3 local = spline.Corner(i);
        // The shift happens in the spline's own space, so it turns and scales with the object.
        // With a threshold of 0 and an offset of 0.5, a corner at y = 1 goes to 1.5, while one at
        // y = 0 stays.
        if (local.y > yThreshold) local.y += yOffset;
        line.m_Points.emplace_back(spline.GetTransform().PointToWorld(local).XY(), z);
    }
}

// Takes the points as they are, including z. GetOutlineZ isn't applied, so the caller decides the
// depth.
void SandboxItem::UpdateOutlinePoints(Line& line, std::span<const Vector3> pointsInWorld) {
    ResetOutline(line);
    line.m_Points.assign(pointsInWorld.begin(), pointsInWorld.end());
}

void SandboxItem::UpdateOutlinePointsFromPolygonCollider2D(Line& line,
                                                           const engine::PolygonCollider2D& collider) {
    const std::vector<engine::Vector2>& ring = collider.m_Points;
    // Returns before the reset, so the line keeps its former points. The check also protects the
    // loop, which would otherwise run once and take a remainder by zero.
    if (ring.empty()) return;
    ResetOutline(line);
    // Goes one step past the end to close the ring: four corners give five points, the last equal
    // to the first.
    for (size_t i = 0; i <= ring.size(); i++)
        line.m_Points.emplace_back(collider.GetTransform().PointToWorld(ring[i % ring.size()]).XY(), 0.0f);
}

// Holds until the points are next updated, since ResetOutline sets the visibility again from the
// item's own state. The same goes for DisableOutline.
void SandboxItem::EnableOutline() {
    for (Line* line : m_Outlines)
        if (line) line->SetEnabled(true);
}

void SandboxItem::DisableOutline() {
    for (Line* line : m_Outlines)
        if (line) line->SetEnabled(false);
}

void SandboxItem::DestroyOutline() {
    for (Line* line : m_Outlines)
        if (line) line->Object().DestroyNow();
    // Clearing both lists drops the pointers to the destroyed lines and lets ChalkOutline start
    // again from index 0.
    m_Outlines.clear();
    m_OutlineLineWidths.clear();
}

// Decides which outlines cover others; a lower z is closer to the camera.
float SandboxItem::GetOutlineZ() const {
    // Outside the editor selection and hover don't count, and only rocks come forward. In the
    // editor an item that is both selected and hovered gets -1, in front of one that is only
    // hovered.
    if (!IsEditing()) return m_Type == SandboxItemType::ROCK ? -3.0f : 0.0f;
    if (SandboxSelectionSet::IsSelected(this)) return -1.0f;
    return SandboxItems::m_Hover == this ? -0.5f : 0.0f;
}

float SandboxItem::GetDefaultBuildModeWidth() const {
    return BelongsOnGround() ? GameSettings::PickupsOutlineWidth() : DEFAULT_BUILD_MODE_OUTLINE_WIDTH;
}

void SandboxItem::UpdateManual() {
    // While the pause menu is open, the outlines keep their last look.
    if (!GameUI::m_Instance->m_PauseMenu->Object().IsActiveInTree()) UpdateOutline();
}

void SandboxItem::UpdateOutline() {
    if (m_Outlines.empty()) return;
    UpdateWidth();
    UpdateColor();
    UpdateOcclusion();
}

void SandboxItem::UpdateWidth() {
    const float minWidth = IsBold(*this) ? 2.5f : 1.0f;  // pixels
    for (size_t i = 0; i < m_Outlines.size(); i++) {
        Line& line = *m_Outlines[i];
        // Dashed lines are recognized by their texture. The first check keeps a line without a
        // texture from matching when m_LineDashed is empty too.
        const bool isDashed = line.m_Texture && line.m_Texture == GameUIBase::m_Instance->m_LineDashed;
        const float building =
            isDashed ? DEFAULT_BUILD_MODE_DASHED_OUTLINE_WIDTH : GetDefaultBuildModeWidth();
        // In the editor the width depends on zoom alone; in other states it is multiplied by the
        // build mode's factor. SetWidth also gets the minimum in pixels, meant for views from far
        // away.
        const float factor = IsEditing() ? 1.0f : building;
        Blueprint::SetWidth(line, factor * Blueprint::WidthAtZoom(m_OutlineLineWidths[i]), minWidth);
    }
}

engine::Color SandboxItem::GetOutlineColor(bool selected, bool hover) {
    const GameUIBase& ui = *GameUIBase::m_Instance;
    if (selected) return ui.m_OutlineSelectedColor;
    if (hover) return ui.m_OutlineHoverColor;
    // Chalk for the blueprint of the editor, ink for the light paper of the build mode.
    return IsEditing() ? ui.m_OutlineColor : ui.m_BuildModeOutlineColor;
}

engine::Color SandboxItem::GetOutlineColor() const {
    const bool selected = IsEditing() && SandboxSelectionSet::IsSelected(this);
    // While a selection rectangle is drawn, the items it touches get the hover color as a preview.
    // GetRect is only asked while GroupSelect is active.
    const bool grouped = IsEditing() && GroupSelect::IsActive() && OverlapsRect(GroupSelect::GetRect());
    return GetOutlineColor(selected, grouped);
}

void SandboxItem::UpdateColor() {
    engine::Color color = GetOutlineColor();
    // Moves the color 70% of the way to black, so a channel of 1.0 ends at 0.3.
    if (IsBold(*this)) color = Lerp(color, engine::Color::Black(), 0.7f);
    for (Line* line : m_Outlines) line->m_Color = color;
}

void SandboxItem::UpdateOcclusion() {
    for (Line* line : m_Outlines) line->Object().layer = m_OriginalOutlineLayer;
}

bool SandboxItem::BelongsOnRoad() const {
    return m_Type == SandboxItemType::VEHICLE || m_Type == SandboxItemType::VEHICLE_STOP_TRIGGER;
}
