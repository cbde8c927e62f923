/*
 * Slides a panel by moving its element a little further in each frame. Collapse and UnCollapse
 * merely set the state and restart the clock; Update then computes the position from the elapsed
 * time. When the time is up, EndSlide sets the resting state and calls the matching delegate.
 */
#include "ui/sandbox/events/CollapsePanel.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"

FIELDS_OF(CollapsePanel, m_CollapseStateStart, m_CollapseSeconds, m_CollapseScreenWidthNormalized,
          m_CollapseScreenHeightNormalized)

void CollapsePanel::Created() {
    m_RectTransform = Object().Get<engine::Element>();
    // Read once. Update computes positions from this origin and not from the current one, so
    // rounding can't add up over many slides.
    m_AnchorOffsetStart = m_RectTransform->Position();
    m_CollapseState = m_CollapseStateStart;
}

void CollapsePanel::Update() {
    if (!IsMoving()) return;
    // Unscaled time keeps the panel sliding while the game is paused or slowed.
    m_ElapsedCollapseSeconds += engine::Time::UnscaledFrameTime();
    const float done = engine::Clamp01(m_ElapsedCollapseSeconds / m_CollapseSeconds);
    // After 0.05 of 0.2 seconds `done` is 0.25. Moving away, SmoothStep gives about 0.16 of the
    // distance; moving back, it gets 0.75 and gives about 0.84.
    const float away = engine::SmoothStep(0.0f, 1.0f, InterpolateAwayFromInitialState() ? done : 1.0f - done);
    // Read in each frame, so a slide adapts if the canvas changes its size meanwhile.
    const engine::Vector2 screen = m_RectTransform->GetCanvas()->Size();
    const engine::Vector2 maxOffset(engine::RoundToEven(m_CollapseScreenWidthNormalized * screen.x),
                                    engine::RoundToEven(m_CollapseScreenHeightNormalized * screen.y));
    m_RectTransform->SetPosition(m_AnchorOffsetStart + maxOffset * away);
    if (done >= 1.0f) EndSlide();
}

void CollapsePanel::Collapse() {
    using enum PanelCollapseState;
    // A call while collapsed or already collapsing is ignored and doesn't restart the clock.
    if (m_CollapseState == UNCOLLAPSED || m_CollapseState == UNCOLLAPSING) StartSlide(COLLAPSING);
}

void CollapsePanel::UnCollapse() {
    using enum PanelCollapseState;
    if (m_CollapseState == COLLAPSED || m_CollapseState == COLLAPSING) StartSlide(UNCOLLAPSING);
}

bool CollapsePanel::IsMoving() const {
    using enum PanelCollapseState;
    return m_CollapseState == COLLAPSING || m_CollapseState == UNCOLLAPSING;
}

bool CollapsePanel::InterpolateAwayFromInitialState() const {
    using enum PanelCollapseState;
    // For a panel that starts collapsed, uncollapsing leads away from the origin and collapsing
    // leads back to it.
    return (m_CollapseStateStart == COLLAPSED && m_CollapseState == UNCOLLAPSING) ||
           (m_CollapseStateStart == UNCOLLAPSED && m_CollapseState == COLLAPSING);
}

void CollapsePanel::StartSlide(PanelCollapseState slide) {
    m_CollapseState = slide;
    m_ElapsedCollapseSeconds = 0.0f;
}

void CollapsePanel::EndSlide() {
    using enum PanelCollapseState;
    // The resting state is set before the delegates run, so they see it in GetState and may start
    // the next slide.
    m_CollapseState = m_CollapseState == COLLAPSING ? COLLAPSED : UNCOLLAPSED;
    if (m_CollapseState == COLLAPSED && m_OnCollapseCompleteDelegate) m_OnCollapseCompleteDelegate();
    if (m_CollapseState == UNCOLLAPSED && m_OnUnCollapseCompleteDelegate) m_OnUnCollapseCompleteDelegate();
}
