#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/ui/Element.h"

namespace engine {

class Camera;

// The outermost element of an interface. On the screen, it is usually 1280 units wide, and its height follows
// from the screen's aspect ratio. On a very flat screen it is wider, because windows need 540 units of
// height. On a small phone it is narrower, so that controls are large enough for fingers (see Fingertip.h).
//
// A canvas in the world has its own size and stands where its transform puts it. It is drawn as its camera
// sees it, and is used for handles on level objects.
class Canvas : public Element {
    FIELDS(Canvas)
  public:
    static constexpr float DefaultWidth = 1280.0f;
    static constexpr float MinWidth = 960.0f;
    static constexpr float MinHeight = 540.0f;

    // Canvases with a higher order are in front.
    int m_Order = 0;
    bool m_IsInWorld = false;
    Ref<Camera> m_Camera;  // null means the first camera that draws on the screen
    bool m_TakesHits = true;

    Vector2 Size() const override;
    float PixelsPerUnit() const;
    Vector2 WorldToPixels(Vector3 world) const;
    Vector3 PixelsToWorld(Vector2 pixels) const;

    void Enabled() override;
    void Disabled() override;

    // All active canvases, from back to front.
    static const std::vector<Canvas*>& All();

  protected:
    void PlaceTransform(Vector2 anchorPoint) const override;

  private:
    const Camera* FindCamera() const;
};

}  // namespace engine
