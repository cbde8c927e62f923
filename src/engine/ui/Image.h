#pragma once

#include <memory>

#include "engine/ui/Brush.h"
#include "engine/ui/Widget.h"

namespace engine {

struct Picture;
class Texture;

// A picture, or without one a plain area with the game's round corners.
class Image : public Graphic {
    FIELDS(Image)
  public:
    enum class From { Left, Right, Bottom, Top };

    std::shared_ptr<const Picture> m_Picture;
    float m_Slices = 0.0f;  // the border of a picture whose corners keep their size, in its pixels
    bool m_KeepsShape = true;
    float m_Radius = 0.0f;
    Brush::Corners m_Corners = Brush::AllCorners;
    float m_FrameWidth = 0.0f;
    Color m_FrameColor = Color::White();
    float m_Shadow = 0.0f;
    float m_Fill = 1.0f;  // how much of it is shown
    From m_FillFrom = From::Left;

    void Paint(const Brush& brush, const Rect& rect) const override;

  private:
    void PaintPicture(const Brush& brush, const Rect& rect) const;
};

// Pixels that the code made or loaded: previews, videos, downloads.
class RawImage : public Graphic {
    FIELDS(RawImage)
  public:
    std::shared_ptr<const Texture> m_Texture;
    Rect m_Part{0.0f, 0.0f, 1.0f, 1.0f};  // of the texture, in shares

    void Paint(const Brush& brush, const Rect& rect) const override;
};

}  // namespace engine
