#pragma once

#include <memory>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Button;
class Element;
struct Picture;
}  // namespace engine
class CollapsePanel;
class EventTimeline;
class Panel_CollapseBar;

// The panel along the bottom of the editor that shows the level's timelines, one a row. Its own rectangle is
// the bar; all else hangs below that, and comes into sight as the panel is raised. What the pointer does to
// the icons is the EventEditor's business.
class Panel_EventEditor : public engine::Component {
    FIELDS(Panel_EventEditor)
    static constexpr float DEFAULT_ZOOM_SCALE = 1.4f;

    engine::Ref<engine::Button> m_CollapseButton;
    engine::Ref<Panel_CollapseBar> m_CollapseBar;
    engine::Ref<CollapsePanel> m_CollapsePanel;
    engine::Ref<engine::Element> m_RootRectTransform;
    engine::Ref<engine::SceneObject> m_RootCanvas;  // holds the timelines: scaled to zoom, moved to pan
    engine::Ref<engine::Element> m_RootCanvasRectTransform;
    engine::Ref<engine::Element> m_StagesRectTransform;
    // Stands before the first timeline as checkpoints do before theirs.
    engine::Ref<engine::Element> m_StartMark;
    engine::Ref<engine::Button> m_AddHydraulicsPhaseButton;
    engine::Ref<engine::Button> m_ZoomInButton, m_ZoomOutButton, m_ResetViewButton;

    engine::Vector2 m_StartTimelineAnchor;
    float m_TimelineVerticalSpacing = 0.0f;
    float m_StageSpacingX = 0.0f;
    float m_StageHeight = 0.0f;
    float m_ZoomMin = 0.5f, m_ZoomMax = 2.0f, m_ZoomIncrement = 0.1f;
    float m_ZoomScale = DEFAULT_ZOOM_SCALE;
    // Before the timeline of a checkpoint, by its kind.
    std::shared_ptr<const engine::Picture> m_StarFilled, m_StopSprite, m_ReverseSprite;
    float m_StarFilledScale = 1.0f, m_StopSpriteScale = 1.0f, m_ReverseSpriteScale = 1.0f;

    void UpdateManual();  // puts the timelines in order and in their places; works while it is hidden, too
    EventTimeline* GetClosestTimelineToPointer(engine::Vector2 screenPos) const;
    void OnAddHydraulicsPhase();

    void Zoom(float increment);
    void OnZoomIn() { ZoomByButton(m_ZoomIncrement); }
    void OnZoomOut() { ZoomByButton(-m_ZoomIncrement); }
    void OnResetView();

    // In the interface's units; 0 while it is collapsed.
    float RaisedHeight() const;
    void SetRaisedHeight(float height);
    float InterfaceHeight() const;
    void Collapse();
    void UnCollapse();
    void ToggleCollapse();  // nothing while it slides
    void OnCollapse();      // the same with a sound

    // The timelines rise into the room of the panels that drop down from the top bar. What opens last gets
    // it.
    bool ReachesInto(const engine::Component& panel) const;
    void MakeRoomFor(const engine::Component& panel);

    void Created() override;
    void LateUpdate() override;
    void Disabled() override;

  private:
    void ZoomByButton(float step);
    void SetZoom(float scale);
    void ResetView();
    void SortTimelines();
    void PlaceTimelines();
    void PlaceDividers() const;
    float StartOfRow(const EventTimeline& timeline) const;
    void ClampCanvasPos();

    engine::Vector2 m_RootCanvasAnchoredPosition;
    std::vector<EventTimeline*> m_SortedTimelines;
};
