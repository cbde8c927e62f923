#pragma once

#include <optional>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Camera;
}

// Lets the mouse move the perspective camera on the same object: dragging moves the level's plane along with
// the pointer, and the wheel moves the camera towards the point under the pointer. No scene contains it at
// present.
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
    std::optional<engine::Vector3> initialTouchPoint;  // in the level's plane; empty while no drag is active
};
