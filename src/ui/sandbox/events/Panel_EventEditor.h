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

// The panel at the bottom of the level editor that shows the level's timelines, one per row. Its own element
// is only the bar. The rest is below the bar, outside the screen, until the panel is raised. EventEditor
// handles the pointer.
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
    // The icon before the first timeline. Other timelines have the icon of the checkpoint that starts them.
    engine::Ref<engine::Element> m_StartMark;
    engine::Ref<engine::Button> m_AddHydraulicsPhaseButton;
    engine::Ref<engine::Button> m_ZoomInButton, m_ZoomOutButton, m_ResetViewButton;

    engine::Vector2 m_StartTimelineAnchor;
    float m_TimelineVerticalSpacing = 0.0f;
    float m_StageSpacingX = 0.0f;
    float m_StageHeight = 0.0f;
    float m_ZoomMin = 0.5f, m_ZoomMax = 2.0f, m_ZoomIncrement = 0.1f;
    float m_ZoomScale = DEFAULT_ZOOM_SCALE;
    // The icons of checkpoints before their timelines: plain, with a stop, and with a stop and turn.
    std::shared_ptr<const engine::Picture> m_StarFilled, m_StopSprite, m_ReverseSprite;
    float m_StarFilledScale = 1.0f, m_StopSpriteScale = 1.0f, m_ReverseSpriteScale = 1.0f;

    void UpdateManual();  // sorts and places the timelines, even if the panel is hidden
    EventTimeline* GetClosestTimelineToPointer(engine::Vector2 screenPos) const;
    void OnAddHydraulicsPhase();

    void Zoom(float increment);
    void OnZoomIn() { ZoomByButton(m_ZoomIncrement); }
    void OnZoomOut() { ZoomByButton(-m_ZoomIncrement); }
    void OnResetView();

    // In units of the canvas. 0 means collapsed.
    float RaisedHeight() const;
    void SetRaisedHeight(float height);
    float CanvasHeight() const;
    void Collapse();
    void UnCollapse();
    void ToggleCollapse();  // ignored while the panel slides
    void OnCollapse();      // ToggleCollapse with a sound

    // The raised panel may overlap those that drop down from the top bar. Opening one closes the other.
    bool Overlaps(const engine::Component& panel) const;
    void CollapseIfOverlapping(const engine::Component& panel);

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
    float TimelineStartX(const EventTimeline& timeline) const;
    void ClampCanvasPos();

    engine::Vector2 m_RootCanvasAnchoredPosition;
    std::vector<EventTimeline*> m_SortedTimelines;
};
