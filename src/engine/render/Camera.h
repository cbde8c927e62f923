#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/math/Box.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"
#include "engine/scene/LayerMask.h"

namespace engine {

class Texture;
struct Ray;

// Draws everything in front of its object, along the object's forward axis. All active cameras draw into one
// common picture. Those with a lower m_Depth come first, and others draw over them.
class Camera : public Component {
  public:
    FIELDS(Camera)
    // What is removed from the picture before this camera draws; Sky and Color remove everything.
    enum class Clear { Sky, Color, Depth, Nothing };

    bool m_IsOrthographic = true;
    float m_OrthographicSize = 5.0f;  // half the height of the view, in world units
    float m_FieldOfView = 60.0f;      // degrees from top to bottom
    float m_NearClip = 0.3f;
    float m_FarClip = 1000.0f;
    LayerMask m_CullingMask;
    int m_Depth = 0;
    Rect m_Viewport{0.0f, 0.0f, 1.0f, 1.0f};  // the part of the picture that it draws into, from 0 to 1
    Clear m_Clear = Clear::Sky;
    Color m_BackgroundColor = Color::Black();
    // Has no effect: all cameras draw into one picture, which has the same antialiasing everywhere.
    bool m_AllowsMsaa = true;

    // If set, the camera draws into this texture instead of the common picture.
    std::shared_ptr<Texture> target;
    // Called before and after each image of this camera.
    std::function<void()> beforeRender;
    std::function<void()> afterRender;
    // Draws into the target at once, even if the camera is inactive. Afterwards, the target's pixels can be
    // read. Returns false if there is no target or no graphics device.
    bool DrawNow();

    // On the screen, x and y are pixels from the lower left corner of the picture, and z is the distance
    // along the camera's forward axis.
    Vector3 WorldToScreen(Vector3 world) const;
    Vector3 ScreenToWorld(Vector3 screen) const;
    // Like WorldToScreen and ScreenToWorld, but x and y go from (0, 0) at the lower left to (1, 1) at the
    // upper right of this camera's viewport.
    Vector3 WorldToViewport(Vector3 world) const;
    Vector3 ViewportToWorld(Vector3 viewport) const;
    Ray ScreenRay(Vector2 screen) const;  // starts at the near clip plane
    bool Sees(const Box& box) const { return GetView().Sees(box); }

    // What the camera sees, for checking many boxes in a row.
    struct View {
        Vector3 position;
        Vector3 axes[3];  // right, up, forward
        float near;
        float far;
        Vector2 half;    // half the width and height of the view at distance 0
        Vector2 growth;  // by how much `half` grows with each unit of distance
        bool Sees(const Box& box) const;
    };
    View GetView() const;

    Vector2 TargetSize() const;  // size of the target or the screen, in pixels
    Rect PixelRect() const;      // the viewport in pixels
    float Aspect() const;
    // World units that one pixel covers at this distance along the forward axis.
    float PixelSize(float distance) const;

    void Enabled() override;
    void Disabled() override;
    static const std::vector<Camera*>& All();  // all active cameras, sorted by m_Depth

  private:
    Vector2 HalfView(float distance) const;
};

}  // namespace engine
