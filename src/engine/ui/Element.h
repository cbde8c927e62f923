#pragma once

#include <array>
#include <optional>

#include "engine/math/Rect.h"
#include "engine/scene/Component.h"
#include "engine/ui/Anchors.h"

namespace engine {

class Canvas;

// The rectangle of a widget. It has a size and a place relative to its anchors in the parent's rectangle,
// both in canvas units with y upwards; its transform's position is its pivot on the screen, in pixels. Every
// object of an interface has one.
class Element : public Component {
    FIELDS(Element)
  public:
    enum class Fit { No, Width, Height, Both };

    // From the anchors' point (the pivot's place between them) to the pivot.
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    virtual Vector2 Size() const;
    void SetSize(Vector2 size);
    Vector2 Pivot() const;
    void SetPivot(Vector2 pivot);
    const Anchors& GetAnchors() const { return m_Anchors; }
    void SetAnchors(const Anchors& anchors);
    // The distances of the lower left and upper right corners from their anchors.
    void SetOffsets(Vector2 low, Vector2 high);
    Vector2 LowOffset() const;
    Vector2 HighOffset() const;

    Rect LocalRect() const;  // around the pivot
    Element* ParentElement() const;
    Canvas* GetCanvas() const;

    // On the screen, in pixels: lower left, upper left, upper right, lower right.
    std::array<Vector2, 4> Corners() const;
    Rect PixelRect() const;  // around all four
    bool Contains(Vector2 pixels) const;
    Vector2 PixelsToLocal(Vector2 pixels) const;
    Vector2 LocalToPixels(Vector2 local) const;

    // Where a layout puts the element, in its parent's rectangle counted from the pivot there. The size that
    // it wants stays what it was.
    void Drive(const Rect& place);
    void DriveSize(Vector2 size);
    Vector2 WantedSize() const;
    Vector2 SizeBeyondAnchors() const { return m_Size; }  // of the wanted one

    // Brings the transform in line with the rectangle. After the code moved the transform itself, it is the
    // other way round. All questions above do this first, for one element; who asks for many does it once for
    // the tree, and then reads the quick answers.
    void Place() const;
    void PlaceTree() const;
    const Rect& PlacedRect() const { return m_PlacedRect; }
    Vector2 PlacedToPixels(Vector2 local, const Canvas& canvas) const;

    void Created() override { Place(); }

    Fit m_Fit = Fit::No;  // takes the size that its content wants
    Vector2 m_Grow;       // in a row or column: its share of the spare room
    bool m_IgnoresLayout = false;
    bool m_IsOnTop = false;  // painted after the rest of its canvas, outside all masks, and hit before it

  protected:
    virtual void PlaceTransform(Vector2 anchorPoint) const;

  private:
    void PlaceSelf() const;
    void PlaceIn(const Rect* parent) const;
    void PlaceBelow() const;
    Vector2 AnchorPointIn(const Rect& parent) const;
    Vector2 SpanOfAnchors() const;

    Anchors m_Anchors;
    std::optional<Vector2> m_Pivot;  // the middle of the anchors when it isn't given
    mutable Vector2 m_Position;
    Vector2 m_Size{100.0f, 100.0f};  // beyond that of the anchors' area
    std::optional<Vector2> m_DrivenSize;
    mutable std::optional<Vector2> m_PlacedAt;
    mutable Rect m_PlacedRect;
};

}  // namespace engine
