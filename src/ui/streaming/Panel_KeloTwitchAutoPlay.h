#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Element;
class Label;
}  // namespace engine

// The strip that tells how far the viewers' bridges are played.
class Panel_KeloTwitchAutoPlay : public engine::Component {
    FIELDS(Panel_KeloTwitchAutoPlay)
    engine::Ref<engine::Label> m_Title;
    engine::Ref<engine::Element> m_Body;  // the plate, which is as wide as its words need
    engine::Ref<engine::Button> m_NextButton;
    engine::Ref<engine::Button> m_MuteButton;
    float m_Margin = 0.0f;  // of the plate, on either side of the title

    void UpdateVisibility();  // it shows during autoplay's runs, while their camera is at rest
    void SkipToNextBridge();

    void Created() override;
    void Enabled() override { Update(); }
    void Update() override;

  private:
    void PositionNextIcon() const;
};
