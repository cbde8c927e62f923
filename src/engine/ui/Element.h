#pragma once

#include <array>
#include <optional>

#include "engine/math/Rect.h"
#include "engine/scene/Component.h"
#include "engine/ui/Anchors.h"

namespace engine {

class Canvas;

// The rectangle of a widget. Every object of an interface has one. Its size and position are relative to its
// anchors in the parent's rectangle, in canvas units with y upwards. On a canvas on the screen, the position
// of its transform in the world is that of the pivot in pixels.
class Element : public Component {
    FIELDS(Element)
  public:
    enum class Fit { No, Width, Height, Both };

    // The position of the pivot, relative to the anchors. If the anchors are an area, it is measured from the
    // point whose position in that area is the same as the pivot's position in the element.
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    virtual Vector2 Size() const;
    void SetSize(Vector2 size);
    Vector2 Pivot() const;
    void SetPivot(Vector2 pivot);
    const Anchors& GetAnchors() const { return m_Anchors; }
    void SetAnchors(const Anchors& anchors);
    // The distance of the lower left corner from the lower anchor, and that of the upper right corner from
    // the upper anchor.
    void SetOffsets(Vector2 low, Vector2 high);
    Vector2 LowOffset() const;
    Vector2 HighOffset() const;

    Rect LocalRect() const;  // relative to the pivot
    Element* ParentElement() const;
    Canvas* GetCanvas() const;

    // The corners on the screen, in pixels: lower left, upper left, upper right, lower right.
    std::array<Vector2, 4> Corners() const;
    Rect PixelRect() const;  // the smallest rectangle that contains the corners
    bool Contains(Vector2 pixels) const;
    Vector2 PixelsToLocal(Vector2 pixels) const;
    Vector2 LocalToPixels(Vector2 local) const;

    // Called by layouts: sets the element's rectangle, in the parent's local space, or only its size.
    // PreferredSize() stays the same.
    void SetLayoutRect(const Rect& rect);
    void SetLayoutSize(Vector2 size);
    Vector2 PreferredSize() const;
    // The part of the wanted size that doesn't come from the anchors.
    Vector2 SizeBeyondAnchors() const { return m_Size; }

    // Place() updates the transform from the element's position, or the other way round if game code has
    // moved the transform. All functions above do this first. Code that asks many elements calls PlaceTree()
    // once instead, and then PlacedRect() and PlacedToPixels(), which are faster.
    void Place() const;
    void PlaceTree() const;
    const Rect& PlacedRect() const { return m_PlacedRect; }
    Vector2 PlacedToPixels(Vector2 local, const Canvas& canvas) const;

    void Created() override { Place(); }

    Fit m_Fit = Fit::No;  // the sides that take the size of the element's SizedContent
    Vector2 m_Grow;       // in a row or column: the share of the spare room that this element gets
    bool m_IgnoresLayout = false;
    bool m_IsOnTop = false;  // painted after the rest of its canvas, never clipped, and hit first

  protected:
    virtual void PlaceTransform(Vector2 anchorPoint) const;

  private:
    void PlaceSelf() const;
    void PlaceIn(const Rect* parent) const;
    void PlaceBelow() const;
    Vector2 AnchorPointIn(const Rect& parent) const;
    Vector2 SpanOfAnchors() const;

    Anchors m_Anchors;
    std::optional<Vector2> m_Pivot;  // the middle of the anchors if not set
    mutable Vector2 m_Position;
    Vector2 m_Size{100.0f, 100.0f};  // added to the size of the anchors' area
    std::optional<Vector2> m_LayoutSize;
    // Where Place() has put the transform. If the transform is elsewhere, game code has moved it.
    mutable std::optional<Vector2> m_PlacedAt;
    mutable Rect m_PlacedRect;
};

}  // namespace engine
