#pragma once

#include <optional>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Camera;
}

// For the perspective camera beside it: dragging carries the level's plane along, and the wheel travels
// towards the point under the pointer.
class CameraPanAndZoom : public engine::Component {
    FIELDS(CameraPanAndZoom)
    float scrollWheelSpeedScale = -1.0f;
    float minCameraDistance = 0.5f;

    void Created() override;
    void Update() override;
    void OnMouseDown_Manual();

  private:
    std::optional<engine::Vector3> PointUnderPointer() const;
    void Dolly(engine::Vector3 target, float change);

    engine::Ref<engine::Camera> camera;
    bool isMouseDown = false;
    std::optional<engine::Vector3> initialTouchPoint;  // none while the press may not drag
};
