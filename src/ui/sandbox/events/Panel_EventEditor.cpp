/*
 * Lays out the timelines in rows and controls the height, zoom and pan of the panel. UpdateManual
 * is the layout pass: it sorts the timelines, updates them, places them and their dividers, and
 * then limits the pan. The height is the y position of the root element; the collapse bar changes
 * it too, and LateUpdate derives the collapse state from it. The zoom is kept both in m_ZoomScale,
 * for the pan limits, and as the scale of the root canvas.
 */
#include "ui/sandbox/events/Panel_EventEditor.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "bridge/actuators/Pistons.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "engine/ui/controls/Button.h"
#include "foundation/utils/Utils.h"
#include "level/editor/SandboxUndo.h"
#include "progress/Profile.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/dialogs/Panel_LevelInfoLite.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/Panel_CollapseBar.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_EventEditor, m_CollapseButton, m_CollapseBar, m_CollapsePanel, m_RootRectTransform,
          m_RootCanvas, m_RootCanvasRectTransform, m_StagesRectTransform, m_StartMark,
          m_AddHydraulicsPhaseButton, m_ZoomInButton, m_ZoomOutButton, m_ResetViewButton,
          m_StartTimelineAnchor, m_TimelineVerticalSpacing, m_StageSpacingX, m_StageHeight, m_ZoomMin,
          m_ZoomMax, m_ZoomIncrement, m_StarFilled, m_StopSprite, m_ReverseSprite, m_StarFilledScale,
          m_StopSpriteScale, m_ReverseSpriteScale)

namespace {

// Distances in the units of the canvas.
constexpr float IconSpacing = 60.0f;
// Used only for the pan limits. PlaceTimelines spaces the rows by m_TimelineVerticalSpacing, so a
// change of one may need a change of the other.
constexpr float RowSpacing = 30.0f;
constexpr float EndMargin = 15.0f;
constexpr float DividerOffset = 45.8f;

}  // namespace

void Panel_EventEditor::Created() {
    // Stored before any panning, so that ResetView can return to it.
    m_RootCanvasAnchoredPosition = m_RootCanvasRectTransform->Position();
    SetZoom(DEFAULT_ZOOM_SCALE);
    Connect(*m_CollapseButton, this, &Panel_EventEditor::OnCollapse);
    Connect(*m_AddHydraulicsPhaseButton, this, &Panel_EventEditor::OnAddHydraulicsPhase);
    Connect(*m_ZoomInButton, this, &Panel_EventEditor::OnZoomIn);
    Connect(*m_ZoomOutButton, this, &Panel_EventEditor::OnZoomOut);
    Connect(*m_ResetViewButton, this, &Panel_EventEditor::OnResetView);
}

void Panel_EventEditor::Disabled() {
    // Ends a drag of the bar in the same way as a release would.
    m_CollapseBar->StopMoving();
}

// The player can also drag the bar, so the height decides whether the panel counts as collapsed.
void Panel_EventEditor::LateUpdate() {
    using enum PanelCollapseState;
    // The area of the stages overlaps the bar slightly. Otherwise the level could be seen between the two.
    const float overlap = m_StagesRectTransform->Position().y;
    m_StagesRectTransform->SetSize({m_StagesRectTransform->Size().x, RaisedHeight() + overlap});
    // During a slide the state belongs to the collapse panel. Overwriting it here would lose
    // UNCOLLAPSING, which CollapseIfOverlapping looks for.
    if (m_CollapsePanel->IsMoving()) return;
    const bool isRaised = RaisedHeight() >= 1.0f;
    m_CollapsePanel->m_CollapseState = isRaised ? UNCOLLAPSED : COLLAPSED;
    m_CollapseButton->GetTransform().SetLocalScale({isRaised ? -1.0f : 1.0f, 1.0f, 1.0f});
    // The small level info panel shows the same timelines.
    if (isRaised) GameUI::m_Instance->m_LevelInfoLite->Object().SetActive(false);
}

void Panel_EventEditor::UpdateManual() {
    // The steps below use the first timeline without checking that there is one.
    if (EventTimelines::m_Timelines.empty()) return;
    // Sorting comes first, so that the later steps don't touch timelines it has removed.
    SortTimelines();
    EventTimelines::UpdateManual();
    EventTimelines::UpdateDividers(*m_RootCanvas);
    PlaceTimelines();
    // Needs the positions that PlaceTimelines has just set.
    PlaceDividers();
    if (m_CollapsePanel->GetState() != PanelCollapseState::COLLAPSED)
        VehicleRestartPhases::RefreshEventUnitLabels();
    ClampCanvasPos();
}

// Places each timeline after the one that starts it. Timelines that nothing starts only occur in damaged
// files. They are removed, because they would be drawn over others.
void Panel_EventEditor::SortTimelines() {
    auto& timelines = EventTimelines::m_Timelines;
    m_SortedTimelines.clear();
    // The first timeline is the root of the search, so it must stay at the front of the list. The
    // list is replaced only at the end, after the loop over it.
    timelines.front()->ListWithDescendants(m_SortedTimelines);
    if (m_SortedTimelines.size() < timelines.size())
        for (EventTimeline* timeline : timelines)
            if (std::ranges::count(m_SortedTimelines, timeline) == 0) timeline->Object().Destroy();
    timelines.assign(m_SortedTimelines.begin(), m_SortedTimelines.end());
}

void Panel_EventEditor::PlaceTimelines() {
    float y = m_StartTimelineAnchor.y;
    for (EventTimeline* timeline : EventTimelines::m_Timelines) {
        // How much further than a single icon the highest stage extends, both up and down.
        const float extra = timeline->GetExtraHeight(m_StageHeight);
        // With a start at 0, a spacing of 50 and an extra height of 20, the first row is placed at
        // -20 and y continues at -90. A second row without extra height is then placed at -90.
        timeline->m_RectTransform->SetPosition({TimelineStartX(*timeline), y - extra});
        y -= 2.0f * extra + m_TimelineVerticalSpacing;
    }
    m_StartMark->SetPosition(EventTimelines::m_Timelines.front()->m_RectTransform->Position());
}

// A timeline that is started by a checkpoint begins below the stage of the checkpoint's vehicle.
float Panel_EventEditor::TimelineStartX(const EventTimeline& timeline) const {
    if (&timeline == EventTimelines::m_Timelines.front()) return m_StartTimelineAnchor.x - IconSpacing;
    const Vehicle* vehicle =
        timeline.m_Checkpoint ? Vehicles::FindByGuid(timeline.m_Checkpoint->m_VehicleGuid) : nullptr;
    const EventStage* stage = vehicle ? EventTimelines::GetStageWithUnit(vehicle->Object()) : nullptr;
    // Half the width is subtracted to get from the middle of the stage to its left edge. If the
    // checkpoint, its vehicle or the stage isn't found, the timeline starts at the canvas's
    // original x position.
    return stage ? stage->GetMiddleX() - EventStage::HalfWidth : m_RootCanvasAnchoredPosition.x;
}

void Panel_EventEditor::PlaceDividers() const {
    for (const EventTimeline* timeline : EventTimelines::m_Timelines) {
        if (!timeline->m_Divider) continue;
        // Adding the extra height undoes the subtraction in PlaceTimelines: a row at -20 with an
        // extra of 20 has its top at 0, which puts the divider at 45.8.
        const float top = timeline->m_RectTransform->Position().y + timeline->GetExtraHeight(m_StageHeight);
        timeline->m_DividerRectTransform->SetPosition({m_StartTimelineAnchor.x, top + DividerOffset});
    }
}

void Panel_EventEditor::ClampCanvasPos() {
    const engine::Vector2 icons = EventTimelines::GetTotalUnitDimensions() * IconSpacing * m_ZoomScale;
    const float margins = m_RootRectTransform->LowOffset().x - m_RootRectTransform->HighOffset().x;
    // The size is unsigned, so an empty list would wrap around here. UpdateManual has already
    // returned in that case.
    const auto gaps = static_cast<float>(EventTimelines::m_Timelines.size() - 1);
    const float overflowX = icons.x + margins + EndMargin;
    // Icons 400 high in three rows at a zoom of 1 need 400 + 2 * 30 = 460. With the panel raised
    // to 300, y can go from 0 to 160. If everything fits, the range shrinks to 0.
    const float overflowY = icons.y + gaps * RowSpacing * m_ZoomScale - RaisedHeight();
    const engine::Vector2 position = m_RootCanvasRectTransform->Position();
    m_RootCanvasRectTransform->SetPosition({engine::Clamp(position.x, -std::max(0.0f, overflowX), 0.0f),
                                            engine::Clamp(position.y, 0.0f, std::max(0.0f, overflowY))});
}

EventTimeline* Panel_EventEditor::GetClosestTimelineToPointer(engine::Vector2 screenPos) const {
    EventTimeline* closest = nullptr;
    float minDistance = std::numeric_limits<float>::infinity();
    for (EventTimeline* timeline : EventTimelines::m_Timelines) {
        // The stages have the same y coordinate as their timeline.
        const float distance = std::fabs(timeline->m_RectTransform->LocalToPixels({}).y - screenPos.y);
        // At equal distances the earlier timeline wins. Without timelines the result is null.
        if (distance >= minDistance) continue;
        minDistance = distance;
        closest = timeline;
    }
    return closest;
}

void Panel_EventEditor::OnAddHydraulicsPhase() {
    if (std::ssize(HydraulicsPhases::m_Phases) >= HydraulicsPhases::MAX_PHASES)
        return InterfaceAudio::PlayErrorBeep();
    InterfaceAudio::Play("ui_menu_select");
    HydraulicsPhase* phase = HydraulicsPhases::CreatePhase({}, Utils::GenerateUniqueId());
    if (!phase || EventTimelines::m_Timelines.empty()) return;
    EventStage* stage = EventTimelines::m_Timelines.front()->AddStage();
    stage->AddUnit(phase->Object(), EventUnitType::HYDRAULICS_PHASE);
    HydraulicsController::AddPhase(phase, Pistons::m_Pistons, BridgeJoints::GetSplitjoints());
    // The snapshot comes last, when the phase is already in its stage and known to the controller.
    SandboxUndo::SnapShotIfChanged();
}

void Panel_EventEditor::Zoom(float increment) {
    // With the default limits, a step of 0.1 from 1.95 stops at 2.
    SetZoom(engine::Clamp(m_ZoomScale + increment, m_ZoomMin, m_ZoomMax));
}

void Panel_EventEditor::ZoomByButton(float step) {
    InterfaceAudio::Play("ui_settings_value_scroll");
    // The left Alt key gives finer steps, for example 0.01 instead of 0.1.
    Zoom(engine::Input::IsHeld(engine::KeyCode::LeftAlt) ? step / 10.0f : step);
}

void Panel_EventEditor::SetZoom(float scale) {
    m_ZoomScale = scale;
    m_RootCanvas->transform.SetLocalScale({scale, scale, 1.0f});
}

void Panel_EventEditor::OnResetView() {
    InterfaceAudio::Play("ui_settings_reset");
    ResetView();
}

void Panel_EventEditor::ResetView() {
    // Resets zoom and pan but leaves the height of the panel as it is.
    SetZoom(DEFAULT_ZOOM_SCALE);
    m_RootCanvasRectTransform->SetPosition(m_RootCanvasAnchoredPosition);
}

float Panel_EventEditor::RaisedHeight() const {
    return m_RootRectTransform->Position().y;
}

void Panel_EventEditor::SetRaisedHeight(float height) {
    m_RootRectTransform->SetPosition({m_RootRectTransform->Position().x, height});
}

float Panel_EventEditor::CanvasHeight() const {
    return m_RootRectTransform->GetCanvas()->Size().y;
}

void Panel_EventEditor::Collapse() {
    // A panel raised to 270 on a canvas of 1080 stores 0.25. This must happen before the slide
    // changes the height.
    m_CollapsePanel->m_CollapseScreenHeightNormalized = RaisedHeight() / CanvasHeight();
    m_CollapsePanel->Collapse();
}

bool Panel_EventEditor::Overlaps(const engine::Component& panel) const {
    const engine::Rect bounds = panel.Object().Get<engine::Element>()->PixelRect();
    // Only vertical positions are compared: the top of the raised panel with the lower edge of the
    // other one. A collapsed panel never overlaps, although its bar is still there.
    return RaisedHeight() >= 1.0f && m_RootRectTransform->PixelRect().Max().y > bounds.y;
}

void Panel_EventEditor::CollapseIfOverlapping(const engine::Component& panel) {
    // Timelines that are still rising may reach into the panel in a moment.
    if (Overlaps(panel) || m_CollapsePanel->GetState() == PanelCollapseState::UNCOLLAPSING) Collapse();
}

void Panel_EventEditor::UnCollapse() {
    ResetView();
    // The height comes from the profile, where the bar saves it after a drag, and not from the
    // last collapse.
    m_CollapsePanel->m_CollapseScreenHeightNormalized = Profile::m_EventEditorScreenHeightNormalized;
    m_CollapsePanel->UnCollapse();
}

void Panel_EventEditor::ToggleCollapse() {
    if (m_CollapsePanel->IsMoving()) return;
    m_CollapsePanel->GetState() == PanelCollapseState::COLLAPSED ? UnCollapse() : Collapse();
}

void Panel_EventEditor::OnCollapse() {
    // ToggleCollapse checks this too, but here it also prevents a sound for a click that is
    // ignored.
    if (m_CollapsePanel->IsMoving()) return;
    const bool isCollapsed = m_CollapsePanel->GetState() == PanelCollapseState::COLLAPSED;
    // The state is read before toggling, since it decides which sound fits.
    InterfaceAudio::Play(isCollapsed ? "ui_menubar_gen_on" : "ui_menubar_gen_off");
    ToggleCollapse();
}
