#pragma once

#include "engine/scene/Component.h"
#include "physics/math/Bounds2.h"

namespace engine {
class Camera;
}
namespace KeloPhysics {
struct PolygonShape;
}

// Orbits a camera around a point of the level's plane, and keeps the level from leaving the view. The game's
// own scene has none switched on: its mouse would get in the way of building.
class CameraControl : public engine::Component {
    FIELDS(CameraControl)
    using Vec2 = Kelo::Math::Vec2;

    bool isSimActive = false;
    bool autoUpdate = true;  // reads the mouse by itself
    bool handleZoom = true;
    Vec2 rotScale{0.25f, -0.25f};  // degrees for each pixel
    Vec2 pitchLimits{-10.0f, 110.0f};
    engine::Ref<engine::Camera> cam;
    float cameraDistanceZ = -200.0f;
    Kelo::Math::Bounds2 focusBounds{{0.0f, 25.0f}, {100.0f, 50.0f}};
    float minAllowedOffsetLength = 10.0f;  // how far the focus may lie outside the view
    bool drawBounds = true;

    Vec2 anchorPos;
    Vec2 offsetFromAnchor;  // along the camera's own axes
    bool mousePanDown = false;
    bool mouseRotDown = false;
    Vec2 prevMouseScreenPos;
    Vec2 mouseYawPitch;

    static CameraControl* instance();  // the one that is on, or none
    // Due after every move or zoom that the game makes itself.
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
    void PanMouse(Vec2 displacement, bool force);
    void RotMouse(Vec2 deltaYawPitch);
    void ZoomMouse();
    void RecalcCamPosition();
    void DrawGizmos() const;
    static Vec2 GetClosestPoint(const KeloPhysics::PolygonShape& testShape, Vec2 pos);  // itself when inside

  private:
    static inline engine::Ref<CameraControl> current;

    engine::Vector3 PlaceOfCamera() const;
    KeloPhysics::PolygonShape FocusAsSeen() const;
    void AnchorBehind(Vec2 pointInView);
};
