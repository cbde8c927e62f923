#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

// Scales a panel down on narrow screens and up on wide ones. No panel contains it at present.
class PanelAspectRatioFitter : public engine::Component {
    FIELDS(PanelAspectRatioFitter)
    engine::Ref<engine::SceneObject> m_Transform;
    float m_NarrowScreenAspectRatioThreshold = 1.3f;
    float m_WidescreenAspectRatioThreshold = 1.55f;
    engine::Vector3 m_NarrowScreenScale{0.9f, 0.9f, 1.0f};
    engine::Vector3 m_WidescreenScale{1.2f, 1.2f, 1.0f};

    void Update() override;

  private:
    engine::Vector3 ScaleFor(float aspectRatio) const;

    float m_PreviousAspectRatio = 0.0f;
};
