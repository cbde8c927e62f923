#pragma once

#include <functional>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Button;
class Element;
class Layout;
}  // namespace engine
class EventStage;
class EventTimeline;
class EventUnit;

// Shows the level's timelines: which vehicles and hydraulics phases start in which order. It shows copies of
// them, which exist while this panel is active, and gives its parent the size that they need.
class Panel_Stages : public engine::Component {
    FIELDS(Panel_Stages)
    using OnEnableCallback = std::function<void()>;

    OnEnableCallback m_OnEnableCallback;  // called when the copies are complete
    int m_MinPanelWidth = 0, m_MaxPanelWidth = 0, m_MinPanelHeight = 0, m_MaxPanelHeight = 0;
    int m_MaxTimelines = 1;  // more timelines than this don't make the panel higher
    int m_DefaultHeight = 0;
    // Parent of the copies; zooming and panning moves this object.
    engine::Ref<engine::SceneObject> m_RootCanvas;
    engine::Ref<engine::Element> m_RootCanvasRectTransform;
    engine::Vector2 m_StartTimelineAnchor;
    float m_TimelineVerticalSpacing = 0.0f;
    engine::Ref<engine::Layout> m_VerticalLayoutGroup;
    engine::Ref<engine::Element> m_VariableHeightComponent;  // its height is added to that of the parent
    float m_DefaultZoom = 1.0f, m_ZoomMin = 1.0f, m_ZoomMax = 1.0f, m_ZoomIncrement = 0.0f;
    float m_StageSpacingX = 0.0f;
    float m_StageHeight = 0.0f;
    // Height of what covers the top of the canvas; the canvas can be panned down that much further.
    float m_TopMaskOffset = 0.0f;
    bool m_HighlightActiveStages = false;
    float m_ZoomScale = 1.0f;
    engine::Ref<engine::Element> m_ZoomButtons;  // shown while not all stages are in sight
    engine::Ref<engine::Button> m_ZoomInButton, m_ZoomOutButton, m_ResetViewButton;
    std::vector<engine::Ref<EventTimeline>> m_CopiedTimelines;  // in the order of EventTimelines::m_Timelines

    void Created() override;
    void Enabled() override;
    void Started() override;
    void Update() override;
    void Disabled() override;

    EventUnit* GetFirstHydraulicsPhase() const;
    // A stage of the level, not of the copies.
    void EnableOffIconForStage(const EventStage* targetStage, bool enable);
    void ClampCanvasPos();
    void OnZoomIn() { Zoom(m_ZoomIncrement); }
    void OnZoomOut() { Zoom(-m_ZoomIncrement); }
    void OnResetView();
    bool PanelAtMaxHeight() const;

    // Appends the timeline, then (depth first) all timelines that are started by checkpoints of its vehicles.
    static void SortTimelines(EventTimeline& timeline, std::vector<EventTimeline*>& sortedTimelines);
    // Compares two stages, units or timelines by their sibling index. Below 0 if `a` comes first.
    static int SortBySibilingIndex(const engine::Component& a, const engine::Component& b);

  private:
    void CopyTimelines();
    void DestroyCopiedTimelines();
    EventStage* FindCopy(const EventStage* stage) const;
    void SetTimelineAnchors();
    float CalculateTimelineExtraY(const EventTimeline& timeline) const;
    float GetTimelineAnchorXOffset(const EventTimeline& timeline) const;
    float CalculatePanelWidth() const;
    float CalculateTimelinesHeight(int maxRows) const;
    float CalculatePanelHeight() const;
    void HighlightActiveStagesInCopiedTimelines();
    void Zoom(float increment);
    void SetZoom(float scale);
    void ArrangeContents();
    void FitParent();
    bool NeedsScrolling() const;
    engine::Element& ParentElement() const;

    engine::Vector2 m_RootCanvasAnchoredPosition;  // position of m_RootCanvas to which OnResetView returns
};
