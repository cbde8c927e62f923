#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/ui/Element.h"

namespace engine {

class Camera;

// The outermost element of an interface. On the screen it is 1280 units wide, and as high as the screen's
// shape makes it; on one so flat that windows wouldn't fit, it is as high as they are, and wider. A small
// phone has fewer units, so that a fingertip covers no more of them (Fingertip.h). Higher orders lie in
// front. In the world it has its own size and stands where its transform puts it, as its camera sees it: for
// handles on level objects.
class Canvas : public Element {
    FIELDS(Canvas)
  public:
    static constexpr float UsualWidth = 1280.0f;
    static constexpr float LeastWidth = 960.0f;
    static constexpr float LeastHeight = 540.0f;

    int m_Order = 0;
    bool m_IsInWorld = false;
    Ref<Camera> m_Camera;  // without one, the first that draws on the screen
    bool m_TakesHits = true;

    Vector2 Size() const override;
    float PixelsPerUnit() const;
    Vector2 WorldToPixels(Vector3 world) const;
    Vector3 PixelsToWorld(Vector2 pixels) const;

    void Enabled() override;
    void Disabled() override;

    // All that are on, from the back to the front.
    static const std::vector<Canvas*>& All();

  protected:
    void PlaceTransform(Vector2 anchorPoint) const override;

  private:
    const Camera* SeenBy() const;
};

}  // namespace engine
