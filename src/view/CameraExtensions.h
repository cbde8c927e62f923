#pragma once

#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"

// Helpers that tell how much of the world a camera sees.
namespace CameraExtensions {

inline bool IsVisible(const engine::Camera& camera, const engine::Box& bounds) {
    return camera.Sees(bounds);
}

inline float FrustumHeight(const engine::Camera& camera, float distance) {
    if (camera.m_IsOrthographic) return 2.0f * camera.m_OrthographicSize;
    return 2.0f * distance * engine::Tan(camera.m_FieldOfView * 0.5f * engine::DegreesToRadians);
}

inline float FrustumWidth(const engine::Camera& camera, float distance) {
    return FrustumHeight(camera, distance) * camera.Aspect();
}

}  // namespace CameraExtensions
