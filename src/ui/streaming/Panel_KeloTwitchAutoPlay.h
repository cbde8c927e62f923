#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Element;
class Label;
}  // namespace engine

// Shows during autoplay how many of the viewers' bridges have been played, with buttons to skip to the next
// one and to mute the viewer.
class Panel_KeloTwitchAutoPlay : public engine::Component {
    FIELDS(Panel_KeloTwitchAutoPlay)
    engine::Ref<engine::Label> m_Title;
    engine::Ref<engine::Element> m_Body;  // background, as wide as the title needs
    engine::Ref<engine::Button> m_NextButton;
    engine::Ref<engine::Button> m_MuteButton;
    float m_Margin = 0.0f;  // between the title and either end of the background

    void UpdateVisibility();  // shown during autoplay's runs, while the camera is at rest
    void SkipToNextBridge();

    void Created() override;
    void Enabled() override { Update(); }
    void Update() override;

  private:
    void PositionNextIcon() const;
};
