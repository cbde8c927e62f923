#pragma once

#include <functional>

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Element;
}

enum class PanelCollapseState { UNCOLLAPSED, COLLAPSED, COLLAPSING, UNCOLLAPSING };

// Slides its panel in and out: between the position in its content file and a second one. The distance
// between the two is a fraction of the screen's size.
class CollapsePanel : public engine::Component {
    FIELDS(CollapsePanel)
    using OnCompleteDelegate = std::function<void()>;

    // The state that belongs to the position in the content file.
    PanelCollapseState m_CollapseStateStart = PanelCollapseState::COLLAPSED;
    float m_CollapseSeconds = 0.2f;
    float m_CollapseScreenWidthNormalized = 0.0f;
    float m_CollapseScreenHeightNormalized = 0.0f;
    PanelCollapseState m_CollapseState = PanelCollapseState::COLLAPSED;
    OnCompleteDelegate m_OnCollapseCompleteDelegate, m_OnUnCollapseCompleteDelegate;

    // If the opposite slide is still going on, the panel first jumps to its end.
    void Collapse();
    void UnCollapse();
    bool IsMoving() const;
    PanelCollapseState GetState() const { return m_CollapseState; }
    bool InterpolateAwayFromInitialState() const;

    void Created() override;
    void Update() override;

  private:
    void StartSlide(PanelCollapseState slide);
    void EndSlide();

    float m_ElapsedCollapseSeconds = 0.0f;
    engine::Ref<engine::Element> m_RectTransform;
    engine::Vector2 m_AnchorOffsetStart;
};
