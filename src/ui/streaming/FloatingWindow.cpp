/*
 * Lets the pointer drag a window and keeps that window on the canvas. A derived class calls
 * ProcessDrag in its Update, which starts and ends the drag, and then MovePanelWithMouse while
 * IsMoving is true. The press records the pixel offset from pointer to window, so that the window
 * doesn't jump, and the position from which PanelMoved tells a drag from a click.
 */
#include "ui/streaming/FloatingWindow.h"

#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/ui/Canvas.h"
#include "input/GameInput.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"

using engine::Vector2;

FIELDS_OF(FloatingWindow, m_PanelRectTransform, m_VerticalBuffer)

void FloatingWindow::Enabled() {
    m_AchoredPosWhenStartMoving = m_PanelRectTransform->Position();
    ClampWindowY();
}

// Compares whole units, cut off toward zero: going from 10.2 to 10.9 is no move, but going from
// 10.9 to 11.1 is one.
bool FloatingWindow::PanelMoved() const {
    const Vector2 now = m_PanelRectTransform->Position();
    return std::trunc(now.x) != std::trunc(m_AchoredPosWhenStartMoving.x) ||
           std::trunc(now.y) != std::trunc(m_AchoredPosWhenStartMoving.y);
}

void FloatingWindow::ProcessDrag(const engine::TypeInfo& handle, Vector2& setting) {
    if (GameInput::GetMouseButtonDown(0) && GameUI::PointerOver(handle)) {
        m_OffsetFromPointer = m_PanelRectTransform->LocalToPixels({}) - GameInput::GetMousePosition();
        m_AchoredPosWhenStartMoving = m_PanelRectTransform->Position();
        m_MovingPanel = true;
    }
    if (m_MovingPanel && GameInput::GetMouseButtonUp(0)) {
        m_MovingPanel = false;
        setting = m_PanelRectTransform->Position();
        Profile::Save();
    }
}

void FloatingWindow::MovePanelWithMouse() {
    const Vector2 offset =
        m_PanelRectTransform->PixelsToLocal(GameInput::GetMousePosition() + m_OffsetFromPointer);
    // Converting to pixels and back rounds a little, which must not turn a click into a drag.
    if (offset.Length() > 0.01f) m_PanelRectTransform->SetPosition(m_PanelRectTransform->Position() + offset);
    ClampWindowX();
    ClampWindowY();
}

void FloatingWindow::ClampWindowX() {
    const Vector2 position = m_PanelRectTransform->Position();
    // On a canvas 1920 wide, a window 400 wide may have its middle anywhere from -760 to 760.
    const float maxX = (GetCanvasSize().x - m_PanelRectTransform->Size().x) / 2.0f;
    m_PanelRectTransform->SetPosition({engine::Clamp(position.x, -maxX, maxX), position.y});
}

void FloatingWindow::ClampWindowY() {
    const Vector2 position = m_PanelRectTransform->Position();
    // Y is negative below the canvas's upper edge. With a canvas 1080 high, 300 units shown and a
    // buffer of 10, it ranges from -780 to -10.
    const float minY = ShownHeight() - GetCanvasSize().y;
    m_PanelRectTransform->SetPosition({position.x, engine::Clamp(position.y, minY, -m_VerticalBuffer)});
}

Vector2 FloatingWindow::GetCanvasSize() {
    return GameUI::m_Instance->m_RectTransform->Size();
}

float FloatingWindow::ShownHeight() const {
    return m_PanelRectTransform->Size().y;
}
