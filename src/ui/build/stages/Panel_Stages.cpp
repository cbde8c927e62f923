/*
 * Shows copies of the level's timelines on a canvas that can be zoomed and scrolled, and fits the
 * parent element around them. Enabled makes the copies, places them, resets the view, fits the
 * parent and then calls m_OnEnableCallback, and each of these steps builds on the ones before.
 * Update fits the parent again in every frame and, during a simulation, carries the highlight of
 * the running stages over to the copies. A stage and its copy are matched only by their position
 * in the lists, so the copies must keep the order of EventTimelines::m_Timelines.
 */
#include "ui/build/stages/Panel_Stages.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <ranges>
#include <utility>

#include "bridge/Bridge.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/controls/Button.h"
#include "foundation/Prefabs.h"
#include "records/sim/EventUnitType.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

FIELDS_OF(Panel_Stages, m_MinPanelWidth, m_MaxPanelWidth, m_MinPanelHeight, m_MaxPanelHeight, m_MaxTimelines,
          m_DefaultHeight, m_RootCanvas, m_RootCanvasRectTransform, m_StartTimelineAnchor,
          m_TimelineVerticalSpacing, m_DefaultZoom, m_ZoomMin, m_ZoomMax, m_ZoomIncrement, m_StageSpacingX,
          m_StageHeight, m_ZoomButtons, m_ZoomInButton, m_ZoomOutButton, m_ResetViewButton, Optional,
          m_VerticalLayoutGroup, m_VariableHeightComponent)

namespace {

constexpr float FirstTimelineOffset = 60.0f;  // the first timeline has no checkpoint icon before its stages
// Counted from the middle of the last stage, where CalculatePanelWidth stops measuring, so it has
// to cover that stage's right half as well.
constexpr float RightMargin = 38.0f;
// Extra width while Panel_HydraulicsController shows the stages.
constexpr float ExtraWidthInController = 25.0f;
constexpr engine::Color RunningStageColor{0.0f, 1.0f, 0.0f, 1.0f};

// The position of a stage in EventTimelines.
struct StageIndex {
    size_t timeline, stage;
};

// Gives no index for null and for a stage that is in none of the level's timelines, which includes
// the stages of the copies.
std::optional<StageIndex> FindStageIndex(const EventStage* stage) {
    for (size_t i = 0; stage && i < EventTimelines::m_Timelines.size(); i++)
        if (const int index = EventTimelines::m_Timelines[i]->IndexOf(*stage); index >= 0)
            return StageIndex{i, static_cast<size_t>(index)};
    return std::nullopt;
}

}  // namespace

void Panel_Stages::Created() {
    // Remembered before any panning. OnResetView returns to it, and GetTimelineAnchorXOffset falls
    // back on its x.
    m_RootCanvasAnchoredPosition = m_RootCanvasRectTransform->Position();
    Connect(*m_ZoomInButton, this, &Panel_Stages::OnZoomIn);
    Connect(*m_ZoomOutButton, this, &Panel_Stages::OnZoomOut);
    Connect(*m_ResetViewButton, this, &Panel_Stages::OnResetView);
}

void Panel_Stages::Enabled() {
    // CopyTimelines and SetTimelineAnchors use the first copy without a check, so they need at
    // least one timeline. The callback isn't called in this case either.
    if (EventTimelines::m_Timelines.empty()) return;
    // Bring the order and the texts of the timelines up to date before copying them.
    GameUI::m_Instance->m_EventEditor->UpdateManual();
    VehicleRestartPhases::RefreshEventUnitLabels();
    CopyTimelines();
    SetTimelineAnchors();
    // Sets the zoom before ArrangeContents, because the width of the parent depends on it.
    OnResetView();
    ArrangeContents();
    if (m_OnEnableCallback) m_OnEnableCallback();
}

void Panel_Stages::Started() {
    ArrangeContents();
}

void Panel_Stages::Disabled() {
    DestroyCopiedTimelines();
}

// Removing a copy moves the later ones up. FindCopy stays right only because the level's own
// timeline goes away along with it.
void Panel_Stages::Update() {
    // When a level is cleared, all checkpoints are destroyed, and each destroys its timeline, also a copied
    // one.
    std::erase_if(m_CopiedTimelines, [](const EventTimeline* copy) { return !copy; });
    if (m_HighlightActiveStages && Bridge::IsSimulating()) HighlightActiveStagesInCopiedTimelines();
    // Repeated in every frame, since the size depends on the zoom, the number of copies and
    // whether Panel_HydraulicsController is open.
    FitParent();
}

// The layout goes first, so that FitParent measures elements that are already arranged.
void Panel_Stages::ArrangeContents() {
    if (m_VerticalLayoutGroup) engine::Layout::Arrange(m_VerticalLayoutGroup->GetElement());
    FitParent();
}

void Panel_Stages::FitParent() {
    const auto clamp = [](float value, int min, int max) {
        return engine::Clamp(value, static_cast<float>(min), static_cast<float>(max));
    };
    const float margin = Panel_HydraulicsController::IsOpen() ? ExtraWidthInController : 0.0f;
    // The zoom affects the width but not the height, and the margin isn't zoomed: a width of 400
    // at zoom 0.5 gives 25 + 200 = 225 in the open controller, before the limits apply.
    const engine::Vector2 size{
        clamp(margin + CalculatePanelWidth() * m_ZoomScale, m_MinPanelWidth, m_MaxPanelWidth),
        clamp(CalculatePanelHeight(), m_MinPanelHeight, m_MaxPanelHeight)};
    SetShown(*m_ZoomButtons, NeedsScrolling());
    const engine::Vector2 buttons = NeedsScrolling() ? m_ZoomButtons->Size() : engine::Vector2();
    // Applied after the limits, so the room for the buttons can push the parent beyond its maximum
    // size.
    ParentElement().SetSize({std::max(size.x, 2.0f * buttons.x), std::max(size.y, buttons.y)});
}

// Returns whether the stages have no room in their usual size.
bool Panel_Stages::NeedsScrolling() const {
    // Uses the default zoom and not the current one. Otherwise the zoom buttons would vanish as
    // soon as the player had zoomed out far enough.
    return CalculatePanelWidth() * m_DefaultZoom > static_cast<float>(m_MaxPanelWidth) ||
           CalculateTimelinesHeight(static_cast<int>(m_CopiedTimelines.size())) * m_DefaultZoom >
               static_cast<float>(m_MaxPanelHeight);
}

engine::Element& Panel_Stages::ParentElement() const {
    return *Object().Parent()->Get<engine::Element>();
}

void Panel_Stages::CopyTimelines() {
    DestroyCopiedTimelines();
    int nextIndex = 0;
    for (const EventTimeline* source : EventTimelines::m_Timelines) {
        EventTimeline& copy = *engine::SceneObject::Copy(*Prefabs::Instance().m_EventTimeline, m_RootCanvas)
                                   .Get<EventTimeline>();
        copy.CopyFrom(*source);
        // The count runs on through all timelines: with 3 and 2 stages, the second timeline gets 3
        // and 4.
        for (EventStage* stage : copy.m_Stages) stage->m_AbsoluteStageIndex = nextIndex++;
        copy.UpdateManual();
        m_CopiedTimelines.emplace_back(&copy);
    }
    // The first timeline isn't started by a checkpoint, so it has no icon to show.
    SetShown(*m_CopiedTimelines[0]->m_Icon, false);
    SetShown(*m_CopiedTimelines[0]->m_Outline, false);
}

void Panel_Stages::DestroyCopiedTimelines() {
    // The member is emptied before anything is destroyed, so code that runs during the destruction
    // finds no half-destroyed copies in it.
    for (EventTimeline* copy : std::exchange(m_CopiedTimelines, {})) {
        if (!copy) continue;
        // Destroying a checkpoint moves the stages of its timeline to the level's first timeline. Separate
        // the copy from its checkpoint before, so that this doesn't happen.
        if (Checkpoint* checkpoint = std::exchange(copy->m_Checkpoint, nullptr)) {
            // The link is cut in both directions, as the checkpoint would otherwise still reach
            // the copy through its own pointer.
            checkpoint->m_Timeline = nullptr;
            Checkpoints::DestroyCheckpoint(*checkpoint);
        }
        copy->Object().Destroy();
    }
}

// Takes a stage of the level. The result is null if the stage isn't in the level, if its copy is
// gone or if the copied timeline has fewer stages, so callers have to check it.
EventStage* Panel_Stages::FindCopy(const EventStage* stage) const {
    const std::optional<StageIndex> index = FindStageIndex(stage);
    if (!index || index->timeline >= m_CopiedTimelines.size() || !m_CopiedTimelines[index->timeline])
        return nullptr;
    const auto& stages = m_CopiedTimelines[index->timeline]->m_Stages;
    return index->stage < stages.size() ? stages[index->stage].Get() : nullptr;
}

// The extra room that a timeline needs on each side, above and below. That is why
// CalculateTimelinesHeight counts it twice.
float Panel_Stages::CalculateTimelineExtraY(const EventTimeline& timeline) const {
    return timeline.GetExtraHeight(m_StageHeight);
}

// From a start at y = 0 with a spacing of 40, timelines with extra heights of 10 and 20 land at
// -10 and at -10 - (10 + 40 + 20) = -80.
void Panel_Stages::SetTimelineAnchors() {
    float extent = CalculateTimelineExtraY(*m_CopiedTimelines[0]);
    float y = m_StartTimelineAnchor.y - extent;
    m_CopiedTimelines[0]->m_RectTransform->SetPosition({m_StartTimelineAnchor.x - FirstTimelineOffset, y});
    for (EventTimeline* copy : m_CopiedTimelines | std::views::drop(1)) {
        const float extentAbove = std::exchange(extent, CalculateTimelineExtraY(*copy));
        y -= extentAbove + m_TimelineVerticalSpacing + extent;
        // The x can depend on a stage in another copy, so that copy must have its place already.
        // This relies on a timeline coming after the one whose vehicle triggers it.
        copy->m_RectTransform->SetPosition({GetTimelineAnchorXOffset(*copy), y});
    }
}

// A checkpoint's timeline starts below the stage of the vehicle that triggers it.
float Panel_Stages::GetTimelineAnchorXOffset(const EventTimeline& timeline) const {
    // Goes from the checkpoint to its vehicle, to the vehicle's stage in the level and to the copy
    // of that stage. If one of these is missing, the timeline starts at the canvas's original x.
    const Vehicle* vehicle =
        timeline.m_Checkpoint ? Vehicles::FindByGuid(timeline.m_Checkpoint->m_VehicleGuid) : nullptr;
    const EventStage* stage =
        vehicle ? FindCopy(EventTimelines::GetStageWithUnit(vehicle->Object())) : nullptr;
    return stage ? stage->GetMiddleX() - EventStage::HalfWidth : m_RootCanvasAnchoredPosition.x;
}

// Looks only at the last stage of each timeline, taking it as the rightmost. The result isn't
// zoomed; callers multiply it by the scale they need.
float Panel_Stages::CalculatePanelWidth() const {
    float width = 0.0f;
    for (const EventTimeline* copy : m_CopiedTimelines)
        if (copy && !copy->m_Stages.empty()) width = std::max(width, copy->m_Stages.back()->GetMiddleX());
    return width + RightMargin;
}

// maxRows limits only the spacing, while the extra heights of all copies count. With 5 copies, 3
// rows, a default height of 80 and a spacing of 50, this is 80 + 2 * 50 = 180 plus the extra
// heights.
float Panel_Stages::CalculateTimelinesHeight(int maxRows) const {
    const int gaps = std::max(std::min(static_cast<int>(m_CopiedTimelines.size()), maxRows) - 1, 0);
    float height = static_cast<float>(m_DefaultHeight) + m_TimelineVerticalSpacing * static_cast<float>(gaps);
    for (const EventTimeline* copy : m_CopiedTimelines)
        if (copy) height += 2.0f * CalculateTimelineExtraY(*copy);
    return height;
}

float Panel_Stages::CalculatePanelHeight() const {
    float height = CalculateTimelinesHeight(m_MaxTimelines);
    if (m_VariableHeightComponent)
        height += static_cast<float>(engine::RoundToInt(m_VariableHeightComponent->Size().y) + 5);
    return height;
}

bool Panel_Stages::PanelAtMaxHeight() const {
    // Rounded up, so that a height of 399.6 counts as having reached a maximum of 400.
    return std::ceil(ParentElement().Size().y) >= static_cast<float>(m_MaxPanelHeight);
}

void Panel_Stages::HighlightActiveStagesInCopiedTimelines() {
    for (const EventTimeline* timeline : EventTimelines::m_Timelines) {
        // Sets the color of each stage every time, so a stage that has finished gets its outline
        // color back without being remembered.
        for (const EventStage* stage : timeline->m_Stages) {
            EventStage* copy = FindCopy(stage);
            if (!copy) continue;
            if (timeline->m_Started && stage == timeline->m_ActiveStage)
                copy->HightlightOn(RunningStageColor);
            else
                copy->HightlightOff(timeline->m_OutlineColor);
        }
    }
}

// Returns a unit of the copies, the ones that the player sees. Expects all copies to exist, as
// they do right after CopyTimelines.
EventUnit* Panel_Stages::GetFirstHydraulicsPhase() const {
    for (const EventTimeline* copy : m_CopiedTimelines)
        for (const EventStage* stage : copy->m_Stages)
            for (EventUnit* unit : stage->m_Units)
                if (unit->GetHydraulicsPhase()) return unit;
    return nullptr;
}

// Does nothing when the stage has no copy, so a call made before the timelines are copied is lost.
// Panel_HydraulicsController waits until its next Update for this reason.
void Panel_Stages::EnableOffIconForStage(const EventStage* targetStage, bool enable) {
    const EventStage* copy = FindCopy(targetStage);
    if (!copy) return;
    for (const EventUnit* unit : copy->m_Units)
        if (unit->m_Type == EventUnitType::HYDRAULICS_PHASE) unit->m_Off->SetActive(enable);
}

void Panel_Stages::Zoom(float increment) {
    // Only steps are limited. SetZoom takes any scale, so OnResetView applies m_DefaultZoom as it
    // is.
    SetZoom(engine::Clamp(m_ZoomScale + increment, m_ZoomMin, m_ZoomMax));
}

void Panel_Stages::SetZoom(float scale) {
    m_ZoomScale = scale;
    m_RootCanvas->transform.SetLocalScale({scale, scale, 1.0f});
}

void Panel_Stages::OnResetView() {
    SetZoom(m_DefaultZoom);
    m_RootCanvasRectTransform->SetPosition(m_RootCanvasAnchoredPosition);
}

void Panel_Stages::ClampCanvasPos() {
    const engine::Vector2 units = EventTimelines::GetTotalUnitDimensions();
    const engine::Vector2 window = ParentElement().Size();
    const float scale = m_RootCanvas->transform.LocalScale().x;
    // All distances are in canvas units: 30 between two timelines, and some room at the right and at the
    // bottom.
    const float gaps = 30.0f * static_cast<float>(EventTimelines::m_Timelines.size()) - 30.0f;
    // The size computed from rows and columns leaves out the headers. Take the larger of both sizes, so that
    // the last stages can be scrolled into view.
    const float width = std::max(units.x * m_StageSpacingX * scale + 10.0f, CalculatePanelWidth() * scale);
    const float height =
        std::max((units.y * m_StageHeight + gaps) * scale + 15.0f,
                 CalculateTimelinesHeight(static_cast<int>(m_CopiedTimelines.size())) * scale);
    // The last stage can be moved out from under the buttons.
    const float overflowRight = width + (NeedsScrolling() ? m_ZoomButtons->Size().x : 0.0f) - window.x;
    // An overflow of 200 at the right lets x range from -200 to 0. If the contents fit, the
    // overflow is negative and the position is held at 0.
    const float overflowBottom = m_TopMaskOffset + height - window.y;
    const engine::Vector2 position = m_RootCanvasRectTransform->Position();
    m_RootCanvasRectTransform->SetPosition({engine::Clamp(position.x, -std::max(0.0f, overflowRight), 0.0f),
                                            engine::Clamp(position.y, 0.0f, std::max(0.0f, overflowBottom))});
}

// Nothing calls this at present.
void Panel_Stages::SortTimelines(EventTimeline& timeline, std::vector<EventTimeline*>& sortedTimelines) {
    timeline.ListWithDescendants(sortedTimelines);
}

int Panel_Stages::SortBySibilingIndex(const engine::Component& a, const engine::Component& b) {
    // Converted before subtracting, so that the indices 1 and 3 give -2 and can't wrap around as
    // unsigned numbers would.
    return static_cast<int>(a.Object().SiblingIndex()) - static_cast<int>(b.Object().SiblingIndex());
}
