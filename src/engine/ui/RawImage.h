#pragma once

#include <memory>

#include "engine/ui/Graphic.h"

namespace engine {

class Texture;

// Pixels that the code made or loaded: previews, videos, downloads.
class RawImage : public Graphic {
    FIELDS(RawImage)
  public:
    std::shared_ptr<const Texture> m_Texture;
    Rect m_Part{0.0f, 0.0f, 1.0f, 1.0f};  // of the texture, in shares

    void Paint(const Brush& brush, const Rect& rect) const override;
};

}  // namespace engine
