#pragma once

#include <memory>

#include "engine/ui/Brush.h"
#include "engine/ui/Graphic.h"

namespace engine {

struct Picture;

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
    void PaintSymbol(const Brush& brush, const Rect& rect) const;

    struct Symbol;  // as it was last painted
    mutable std::shared_ptr<const Symbol> m_Symbol;
};

}  // namespace engine
