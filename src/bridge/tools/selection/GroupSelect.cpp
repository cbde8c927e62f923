/*
 * Draws the drag rectangle as a tinted sprite in the world with an outline in screen space, and
 * tells whether a box overlaps it. Start pins one corner, Update stretches the sprite to the
 * cursor and Cancel hides both. The sprite's transform is the only record of the rectangle:
 * GetRect reads it back, and IsActive and OverlapsSelectionRect build on that.
 */
#include "bridge/tools/selection/GroupSelect.h"

#include <algorithm>
#include <cmath>

#include "bridge/tools/ToolLines.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "foundation/Prefabs.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/UtilsLayers.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"
#include "view/UtilsPicking.h"

using engine::Vector2;
using engine::Vector3;

void GroupSelect::Start(Vector2 cursorScreenPos) {
    if (!m_SelectionBox) {
        const engine::SceneObject* prefab = Prefabs::Instance().m_SelectionBox;
        if (!prefab) return;
        m_SelectionBox = &engine::SceneObject::Copy(*prefab);
        m_SelectionBox->KeepAcrossScenes();
        m_SelectionBoxSpriteRenderer = m_SelectionBox->GetBelow<engine::SpriteRenderer>(engine::InactiveToo);
    }
    m_SelectionBox->transform.SetPosition(Utils::GetWorldPointFromScreenPos(cursorScreenPos));
    m_SelectionBox->transform.SetLocalScale({});
    m_SelectionBox->SetActive(true);
    Tint(m_SelectionBoxSpriteRenderer, GameUIBase::GroupSelectionBoxColor());

    if (!m_SelectionBoxOutline) {
        m_SelectionBoxOutline = &ToolLines::Make("SelectionBoxOutline", Utils::DEFAULT_LAYER,
                                                 GameUIBase::GroupSelectionBoxOutlineColor());
        m_SelectionBoxOutline->m_Space = engine::Line::Space::Screen;
        m_SelectionBoxOutline->m_IsContinuous = false;
    }
    m_SelectionBoxOutline->m_Points.clear();
    m_SelectionBoxOutline->m_Width = ToolLines::MinWidth();
    ToolLines::SetVisible(m_SelectionBoxOutline, true);
}

void GroupSelect::Update(Vector2 cursorScreenPos) {
    if (!IsVisible(m_SelectionBox) || !m_SelectionBoxOutline) return;
    const Vector3 corner = m_SelectionBox->transform.Position();
    const Vector3 size = Utils::GetWorldPointFromScreenPos(cursorScreenPos) - corner;
    // The y size is negated so that dragging down gives a positive scale. From a corner at (2, 5)
    // to a cursor at (5, 1), the size is (3, -4) and the scale (3, 4).
    m_SelectionBox->transform.SetLocalScale({size.x, -size.y, 1.0f});
    // The corner is projected anew on each call, so the outline stays on it if the camera moves
    // during the drag.
    m_SelectionBoxOutline->SetRectangle(Cameras::MainCamera()->WorldToScreen(corner).XY(), cursorScreenPos);
}

void GroupSelect::Cancel() {
    SetVisible(m_SelectionBox, false);
    // With a zero scale, GetRect has no width or height until the next drag.
    if (m_SelectionBox) m_SelectionBox->transform.SetLocalScale({});
    ToolLines::SetVisible(m_SelectionBoxOutline, false);
}

void GroupSelect::OnLayoutLoaded() {
    ToolLines::Destroy(m_SelectionBoxOutline);
}

bool GroupSelect::IsActive() {
    constexpr float MaxClickSize = 0.05f;  // metres
    const engine::Rect rect = GetRect();
    return IsVisible(m_SelectionBox) && std::max(rect.width, rect.height) > MaxClickSize;
}

engine::Rect GroupSelect::GetRect() {
    if (!m_SelectionBox) return {};
    const Vector3 corner = m_SelectionBox->transform.Position();
    const Vector3 scale = m_SelectionBox->transform.LocalScale();
    // Works for a drag in any direction. The corner (2, 5) with the scale (3, 4) gives x 2, y 1,
    // width 3 and height 4.
    return {std::min(corner.x, corner.x + scale.x), std::min(corner.y, corner.y - scale.y),
            std::fabs(scale.x), std::fabs(scale.y)};
}

bool GroupSelect::OverlapsSelectionRect(const engine::Box& bounds) {
    return engine::Rect::FromCorners(bounds.Min().XY(), bounds.Max().XY()).Overlaps(GetRect());
}
