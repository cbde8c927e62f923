#pragma once

#include <memory>

#include "engine/ui/Graphic.h"

namespace engine {

class Texture;

// Shows a texture that was made or loaded by code, such as a preview, a video or a download.
class RawImage : public Graphic {
    FIELDS(RawImage)
  public:
    std::shared_ptr<const Texture> m_Texture;
    Rect m_Part{0.0f, 0.0f, 1.0f, 1.0f};  // the part of the texture to show, from 0 to 1

    void Paint(const Brush& brush, const Rect& rect) const override;
};

}  // namespace engine
