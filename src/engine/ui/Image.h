#pragma once

#include <memory>

#include "engine/ui/Brush.h"
#include "engine/ui/Graphic.h"

namespace engine {

struct Picture;

// Shows a picture, or a plain rectangle with round corners if there is no picture.
class Image : public Graphic {
    FIELDS(Image)
  public:
    enum class From { Left, Right, Bottom, Top };

    std::shared_ptr<const Picture> m_Picture;
    // Width of the picture's border, in its pixels, that keeps its size when the picture is stretched.
    float m_Border = 0.0f;
    bool m_PreservesAspect = true;  // if false, the picture is stretched over the whole widget
    // Only for a plain rectangle. `m_Shadow` is how far its shadow reaches.
    float m_Radius = 0.0f;  // of the corners in `m_Corners`; the others are square
    Brush::Corners m_Corners = Brush::AllCorners;
    float m_FrameWidth = 0.0f;
    Color m_FrameColor = Color::White();
    float m_Shadow = 0.0f;

    float m_Fill = 1.0f;  // the part that is shown, from 0 to 1
    From m_FillFrom = From::Left;

    void Paint(const Brush& brush, const Rect& rect) const override;

  private:
    void PaintPicture(const Brush& brush, const Rect& rect) const;
    void PaintSymbol(const Brush& brush, const Rect& rect) const;

    struct Symbol;  // cached when it is painted
    mutable std::shared_ptr<const Symbol> m_Symbol;
};

}  // namespace engine
