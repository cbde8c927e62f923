/*
 * Turns a press on the bar into a click that toggles the event editor or a drag that sets its
 * height. The press stores the start height and the pointer's offset in pixels, Update follows the
 * pointer, and the release saves the height in the profile as a fraction of the canvas.
 * m_IgnoreNextClick carries the outcome of the movement over to the click handler.
 */
#include "ui/sandbox/events/Panel_CollapseBar.h"

#include <cmath>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Fingers.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "input/GameInput.h"
#include "input/PointerEvents.h"
#include "progress/Profile.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/EventEditor.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

FIELDS_OF(Panel_CollapseBar, m_CollapseBarPointerEvents)

void Panel_CollapseBar::Created() {
    m_EventEditor = Object().GetInParents<Panel_EventEditor>();
    m_CollapseBarRectTransform = Object().Get<engine::Element>();
    m_CollapseBarPointerEvents->RegisterOnClickedDelegate([this] { OnClickedCollapseBar(); });
    m_CollapseBarPointerEvents->RegisterOnUpDelegate([this] { OnUpCollapseBar(); });
    m_CollapseBarPointerEvents->RegisterOnDownDelegate([this] { OnDownCollapseBar(); });
}

// While the editor is open, its height stays the same fraction of the screen, even if the window is resized.
void Panel_CollapseBar::Update() {
    if (m_IsMoving) return MoveWithPointer(GameInput::GetMousePosition());
    // A collapsed editor is left alone, since applying the saved height would raise it again.
    if (m_EventEditor->m_CollapsePanel->IsMoving() || !EditorIsHigherThanBar()) return;
    m_EventEditor->SetRaisedHeight(m_EventEditor->CanvasHeight() *
                                   Profile::m_EventEditorScreenHeightNormalized);
}

void Panel_CollapseBar::OnDownCollapseBar() {
    if (m_EventEditor->m_CollapsePanel->IsMoving()) return;
    m_IsMoving = true;
    m_MoveStartPos = m_EventEditor->RaisedHeight() * m_CollapseBarRectTransform->GetCanvas()->PixelsPerUnit();
    // With the editor at 300 pixels and the pointer at 290 the offset is 10, so moving the pointer
    // to 350 gives a height of 360.
    m_MoveOffset = m_MoveStartPos - GameInput::GetMousePosition().y;
}

void Panel_CollapseBar::MoveWithPointer(engine::Vector2 screenPos) {
    const float maxHeight =
        engine::RoundToEven(EventEditor::MAX_SCREEN_HEIGHT_NORMALIZED * engine::Screen::Size().y);
    const float y = engine::Clamp(m_MoveOffset + screenPos.y, 0.0f, maxHeight);
    // Small movements are still a click. If they raised a collapsed editor by a pixel, the click would
    // collapse it again.
    const bool isDrag = engine::Input::IsFinger() ? engine::Input::HasExceededTapRadius()
                                                  : std::fabs(m_MoveStartPos - y) >= 2.0f;
    // Once set, the flag stays set, even if the pointer returns to where it started.
    m_IgnoreNextClick |= isDrag;
    m_EventEditor->SetRaisedHeight((isDrag ? y : m_MoveStartPos) /
                                   m_CollapseBarRectTransform->GetCanvas()->PixelsPerUnit());
}

void Panel_CollapseBar::OnUpCollapseBar() {
    if (m_IsMoving && engine::Input::IsPinch()) {
        // A pinch undoes the drag: this position plus the offset is the start height again. The
        // flag is cleared afterwards, because MoveWithPointer may set it.
        MoveWithPointer({0.0f, m_MoveStartPos - m_MoveOffset});
        m_IgnoreNextClick = false;
    }
    // Without a drag this does nothing, so StopMoving can be called at any time. A height within
    // the bar isn't saved, which keeps the last useful one for reopening.
    if (!std::exchange(m_IsMoving, false) || !EditorIsHigherThanBar()) return;
    Profile::m_EventEditorScreenHeightNormalized =
        m_EventEditor->RaisedHeight() / m_EventEditor->CanvasHeight();
}

void Panel_CollapseBar::OnClickedCollapseBar() {
    if (!std::exchange(m_IgnoreNextClick, false)) m_EventEditor->ToggleCollapse();
}

bool Panel_CollapseBar::EditorIsHigherThanBar() const {
    return m_EventEditor->RaisedHeight() > m_CollapseBarRectTransform->Size().y;
}
