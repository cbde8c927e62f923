#pragma once

#include <memory>
#include <string>

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Camera;
class Painter;
class Texture;
}  // namespace engine

namespace KeloPhysics::Viewers {

// Base class of viewers that write labels into every frame while they are enabled.
class LabelViewer : public engine::Component {
  public:
    void Enabled() override;
    virtual void OnGUI(engine::Painter& painter) = 0;
};

// Writes labels on the screen at positions in the world, all in the same style.
class DrawGuiTextUtil {
  public:
    struct Style {
        int fontSize;
        std::shared_ptr<engine::Texture> background;
    };

    static void InitGuiStyle(engine::Color backgroundColor, int fontSize);
    static std::shared_ptr<engine::Texture> CreateBackgroundTexture(engine::Color backgroundColor);
    static void DisplayGuiLabel_Slow(engine::Painter& painter, engine::Vector3 posInWorld,
                                     const std::string& text);

  private:
    static inline Style style{24, nullptr};
};

}  // namespace KeloPhysics::Viewers
