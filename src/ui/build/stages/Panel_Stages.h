#pragma once

#include <functional>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Element;
class Layout;
}  // namespace engine
class EventStage;
class EventTimeline;
class EventUnit;

// Shows who drives and what moves in which order. It works on copies of the level's timelines, which exist
// while it is shown, and gives its parent the size that they need.
class Panel_Stages : public engine::Component {
    FIELDS(Panel_Stages)
    using OnEnableCallback = std::function<void()>;

    OnEnableCallback m_OnEnableCallback;  // once the copies stand
    int m_MinPanelWidth = 0, m_MaxPanelWidth = 0, m_MinPanelHeight = 0, m_MaxPanelHeight = 0;
    int m_MaxTimelines = 1;  // that add to the height
    int m_DefaultHeight = 0;
    engine::Ref<engine::SceneObject> m_RootCanvas;  // holds the copies; this is what zooms and pans
    engine::Ref<engine::Element> m_RootCanvasRectTransform;
    engine::Vector2 m_StartTimelineAnchor;
    float m_TimelineVerticalSpacing = 0.0f;
    engine::Ref<engine::Layout> m_VerticalLayoutGroup;
    engine::Ref<engine::Element> m_VariableHeightComponent;  // adds its height to the parent's
    float m_DefaultZoom = 1.0f, m_ZoomMin = 1.0f, m_ZoomMax = 1.0f, m_ZoomIncrement = 0.0f;
    float m_StageSpacingX = 0.0f;
    float m_StageHeight = 0.0f;
    float m_TopMaskOffset = 0.0f;  // what covers the top of the canvas, and may be panned away from
    bool m_HighlightActiveStages = false;
    float m_ZoomScale = 1.0f;
    std::vector<engine::Ref<EventTimeline>> m_CopiedTimelines;  // in the order of the level's

    void Created() override;
    void Enabled() override;
    void Started() override;
    void Update() override;
    void Disabled() override;

    EventUnit* GetFirstHydraulicsPhase() const;
    void EnableOffIconForStage(const EventStage* targetStage, bool enable);  // a stage of the level's own
    void ClampCanvasPos();
    void OnZoomIn() { Zoom(m_ZoomIncrement); }
    void OnZoomOut() { Zoom(-m_ZoomIncrement); }
    void OnResetView();
    bool PanelAtMaxHeight() const;

    // The timeline, and depth first all that the checkpoints of its vehicles start.
    static void SortTimelines(EventTimeline& timeline, std::vector<EventTimeline*>& sortedTimelines);
    // Of two stages, units or timelines: below 0 when the first stands first.
    static int SortBySibilingIndex(const engine::Component& a, const engine::Component& b);

  private:
    void CopyTimelines();
    void DestroyCopiedTimelines();
    EventStage* CopyOf(const EventStage* stage) const;
    void SetTimelineAnchors();
    float CalculateTimelineExtraY(const EventTimeline& timeline) const;
    float GetTimelineAnchorXOffset(const EventTimeline& timeline) const;
    float CalculatePanelWidth() const;
    float HeightOfTimelines(int mostRows) const;
    float CalculatePanelHeight() const;
    void HighlightActiveStagesInCopiedTimelines();
    void Zoom(float increment);
    void SetZoom(float scale);
    void ArrangeContents();
    void FitParent();
    engine::Element& ParentElement() const;

    engine::Vector2 m_RootCanvasAnchoredPosition;  // where the view is reset to
};
