#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
class ScrollView;
}  // namespace engine

// The strip at the side of the event editor, with the buttons that add events.
class Panel_EventObjects : public engine::Component {
    FIELDS(Panel_EventObjects)
    engine::Ref<engine::Button> m_EventObjects;  // opens and collapses the event editor
    engine::Ref<engine::ScrollView> m_ScrollRect;
    engine::Ref<engine::SceneObject> m_ScrollHandle;

    void OnEventObjects();

    void Created() override;
    void Update() override;
};
