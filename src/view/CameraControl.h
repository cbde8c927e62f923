#pragma once

#include "engine/scene/Component.h"
#include "physics/math/Bounds2.h"

namespace engine {
class Camera;
}
namespace KeloPhysics {
struct PolygonShape;
}

// Moves a camera with the mouse: orbits around a point in the level's plane (z = 0), pans and zooms, and
// keeps the level in view. The game's own scene has none switched on, because there the mouse builds.
class CameraControl : public engine::Component {
    FIELDS(CameraControl)
    using Vec2 = Kelo::Math::Vec2;

    bool isSimActive = false;
    bool autoUpdate = true;  // reads the mouse in Update; otherwise call Update_Manual
    bool handleZoom = true;
    Vec2 rotScale{0.25f, -0.25f};  // degrees per pixel
    Vec2 pitchLimits{-10.0f, 110.0f};
    engine::Ref<engine::Camera> cam;
    float cameraDistanceZ = -200.0f;
    Kelo::Math::Bounds2 focusBounds{{0.0f, 25.0f}, {100.0f, 50.0f}};
    float minAllowedOffsetLength = 10.0f;  // how far focusBounds may lie outside the view
    bool drawBounds = true;

    Vec2 anchorPos;
    Vec2 offsetFromAnchor;  // from the anchor to the camera, along the camera's right and up
    bool mousePanDown = false;
    bool mouseRotDown = false;
    Vec2 prevMouseScreenPos;
    Vec2 mouseYawPitch;

    static CameraControl* instance();  // the active CameraControl, or null
    // Call after other code has moved or zoomed the camera, so that the control goes on from there.
    static void RegisterTransformUpdate();

    void Enabled() override;
    void Started() override;
    void Update() override;
    void LateUpdate() override;
    void Disabled() override;

    void Init(const Kelo::Math::Bounds2& bounds);
    void Update_Manual(Vec2 mouseDelta, bool doPan, bool doRotate, bool doZoom);
    void Update_Manual_AfterExternalTransformations();
    void Update_Manual_AfterExternalTranslation_InScreenSpace(Vec2 displacement) {
        PanMouse(displacement, true);
    }
    void PanMouse(Vec2 displacement, bool force);  // `force`: keeps the limits even if nothing has moved
    void RotMouse(Vec2 deltaYawPitch);
    void ZoomMouse();
    void RecalcCamPosition();
    void DrawGizmos() const;
    // The point of the shape closest to `pos`, which is `pos` itself when inside.
    static Vec2 GetClosestPoint(const KeloPhysics::PolygonShape& testShape, Vec2 pos);

  private:
    static inline engine::Ref<CameraControl> current;

    engine::Vector3 CameraPosition() const;
    KeloPhysics::PolygonShape FocusBoundsInView() const;
    void MoveAnchorBehind(Vec2 pointInView);
};
