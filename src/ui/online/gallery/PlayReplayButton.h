#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
}

// The button over a replay. It has no icons yet.
class PlayReplayButton : public engine::Component {
    FIELDS(PlayReplayButton)
    engine::Ref<engine::Button> m_Button;

    void DoPlayIconAnimation() {}
    void DoPauseIconAnimation() {}
    void DisplayPlayIconStatic() {}
};
