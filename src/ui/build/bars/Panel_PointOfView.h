#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
}
class PointerEvents;

// From which side a run is watched. While building, its middle button brings the whole level back into view.
// A frame marks the view that the camera still shows.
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
    void OnCycleView();  // center, right, left
    void Close();
};
