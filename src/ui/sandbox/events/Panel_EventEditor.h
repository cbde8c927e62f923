#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace engine {
struct Picture;
}
class CollapsePanel;

// Where a level's events are put in order. It shows none yet.
class Panel_EventEditor : public engine::Component {
    FIELDS(Panel_EventEditor)
    engine::Ref<CollapsePanel> m_CollapsePanel;
    engine::Ref<engine::SceneObject> m_RootCanvas;  // holds the timelines

    float m_ZoomIncrement = 0.1f;
    float m_StageSpacingX = 0.0f;
    // Before the timeline of a checkpoint, by its kind.
    std::shared_ptr<const engine::Picture> m_StarFilled, m_StopSprite, m_ReverseSprite;
    float m_StarFilledScale = 1.0f, m_StopSpriteScale = 1.0f, m_ReverseSpriteScale = 1.0f;

    void UpdateManual();
    void Zoom(float /*increment*/) {}
};
