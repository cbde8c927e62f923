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

// Looks along its object's forward axis. All cameras that are on draw into one picture, those of lower depth
// first, each over what stands there.
class Camera : public Component {
  public:
    FIELDS(Camera)
    enum class Clear { Sky, Color, Depth, Nothing };  // what goes before its image is drawn

    bool m_IsOrthographic = true;
    float m_OrthographicSize = 5.0f;  // half the height of what it sees
    float m_FieldOfView = 60.0f;      // degrees from top to bottom
    float m_NearClip = 0.3f;
    float m_FarClip = 1000.0f;
    LayerMask m_CullingMask;
    int m_Depth = 0;
    Rect m_Viewport{0.0f, 0.0f, 1.0f, 1.0f};  // its share of the picture
    Clear m_Clear = Clear::Sky;
    Color m_BackgroundColor = Color::Black();
    bool m_AllowsMsaa = true;  // a wish: cameras share one picture, and with it its samples

    // Draws there instead of into the common picture.
    std::shared_ptr<Texture> target;
    std::function<void()> beforeImage;
    std::function<void()> afterImage;
    // At once, into the target, also while the camera is off. The target's pixels can then be read. False
    // without a target or a graphics device.
    bool DrawNow();

    // Pixels of the picture from its lower left corner; z is the distance along the forward axis.
    Vector3 WorldToScreen(Vector3 world) const;
    Vector3 ScreenToWorld(Vector3 screen) const;
    // The same with (0, 0) at the lower left and (1, 1) at the upper right of the camera's own image.
    Vector3 WorldToViewport(Vector3 world) const;
    Vector3 ViewportToWorld(Vector3 place) const;
    Ray ScreenRay(Vector2 screen) const;  // starts at the near clip plane
    bool Sees(const Box& box) const { return GetView().Sees(box); }

    // Where it looks, for many questions in a row.
    struct View {
        Vector3 position;
        Vector3 axes[3];  // right, up, forward
        float near;
        float far;
        Vector2 half;    // of what it sees, in front of it
        Vector2 growth;  // of that half with each unit of distance
        bool Sees(const Box& box) const;
    };
    View GetView() const;

    Vector2 PictureSize() const;  // of the target or the screen, in pixels
    Rect PixelRect() const;       // the viewport in pixels
    float Aspect() const;
    // World units that one pixel covers at this distance along the forward axis.
    float PixelSize(float distance) const;

    void Enabled() override;
    void Disabled() override;
    static const std::vector<Camera*>& InOrder();  // all that are on, lower depths first

  private:
    Vector2 HalfView(float distance) const;
};

}  // namespace engine
