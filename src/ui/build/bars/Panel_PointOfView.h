#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
}
class PointerEvents;

// The tray with the camera's views: left, center and right during a run. While building, only the center
// button works; it shows the whole level again. A frame marks the button whose view the camera still shows.
class Panel_PointOfView : public engine::Component {
    FIELDS(Panel_PointOfView)
    engine::Ref<engine::Button> m_RightView, m_LeftView, m_CenterView;
    engine::Ref<PointerEvents> m_PointerEvents;

    void Created() override;
    void Enabled() override;
    void Update() override;

    void OnRightView();
    void OnLeftView();
    void OnCenterView();
    void OnCycleView();  // in the order center, right, left
    void Close();
};
