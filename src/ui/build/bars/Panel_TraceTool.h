#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Image;
class Label;
class Slider;
struct Picture;
}  // namespace engine

// The controls of the trace tool (BridgeTrace), with which the player places a guide line and fills it with
// the chosen material. All that they show is read from BridgeTrace in every frame.
class Panel_TraceTool : public engine::Component {
    FIELDS(Panel_TraceTool)
    engine::Ref<engine::Button> m_Shape, m_Fill, m_Clear;
    // Only the one for the current state is visible.
    engine::Ref<engine::Button> m_TangentsLocked, m_TangentsFree;
    engine::Ref<engine::Label> m_ShapeText, m_FillText, m_TangentsLockedText, m_ClearText;
    engine::Ref<engine::SceneObject> m_RolloutPanel, m_FillPanel;
    engine::Ref<engine::Slider> m_FillSlider;  // 0 to 100
    engine::Ref<engine::SceneObject> m_FillSliderPreview;
    engine::Ref<engine::Label> m_FillSliderPreviewText;
    engine::Ref<engine::Image> m_ShapeIcon;
    std::shared_ptr<const engine::Picture> m_StraightLineSprite, m_CurvedLineSprite;

    void Created() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;

    void OnFill();
    void OnShape();
    void OnTangentsLocked();
    void OnTangentsFree();
    void OnFlip();
    void OnClear();
    bool IsFillSliderScrolling() const { return m_FillSliderScrolling; }
    float GetFillSegmentLength() const;

  private:
    void UpdateButtons();
    void UpdateShape();
    void UpdateText();
    void TrackFillSliderScrolling();
    void UpdateFillSliderToolTip();
    void ShowTangentButton(bool locked);
    bool ShouldHideTracePanelWhileTracing() const;

    bool m_FillSliderScrolling = false;
};
