/*
 * Works out an element's rectangle from its anchors, pivot and size, and keeps its transform in
 * step. Place() updates the parents first and then this element, while PlaceTree() updates this
 * element and then the active ones below, handing each its parent's fresh rectangle so that
 * nothing climbs the tree again. Both end in PlaceTransform(), which writes the transform from
 * m_Position or, if the transform has left m_PlacedAt, reads m_Position back from it. A size set
 * by a layout replaces the wanted one until SetSize() or SetOffsets() clears it.
 */
#include "engine/ui/Element.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/ui/Canvas.h"

namespace engine {
namespace {

struct NamedAnchors {
    const char* name;
    Anchors anchors;
};

// Where both corners are equal, the anchors are a point and the element keeps its own size. The
// edges and "All" span a side, so the element stretches with its parent along it.
constexpr NamedAnchors AnchorNames[] = {
    {"Center", {{0.5f, 0.5f}, {0.5f, 0.5f}}}, {"Left", {{0, 0.5f}, {0, 0.5f}}},
    {"Right", {{1, 0.5f}, {1, 0.5f}}},        {"Top", {{0.5f, 1}, {0.5f, 1}}},
    {"Bottom", {{0.5f, 0}, {0.5f, 0}}},       {"TopLeft", {{0, 1}, {0, 1}}},
    {"TopRight", {{1, 1}, {1, 1}}},           {"BottomLeft", {{0, 0}, {0, 0}}},
    {"BottomRight", {{1, 0}, {1, 0}}},        {"TopEdge", {{0, 1}, {1, 1}}},
    {"BottomEdge", {{0, 0}, {1, 0}}},         {"LeftEdge", {{0, 0}, {0, 1}}},
    {"RightEdge", {{1, 0}, {1, 1}}},          {"All", {{0, 0}, {1, 1}}},
};

}  // namespace

void ReadValue(Anchors& value, const Json& json, FieldReader& reader) {
    for (const NamedAnchors& named : AnchorNames) {
        if (json.AsText() != named.name) continue;
        value = named.anchors;
        return;
    }
    float numbers[4] = {};
    // Text that gets here matched no name in the table, so it must not be read as numbers.
    if (json.IsText()) return reader.Error("knows no anchors '" + json.AsText() + "'");
    if (!ReadNumbers(numbers, 4, json, reader)) return;
    value.low = {numbers[0], numbers[1]};
    // Two numbers stand for a point: 0.5 and 1 set both corners to (0.5, 1), the same as "Top".
    value.high = json.Items().size() == 4 ? Vector2(numbers[2], numbers[3]) : value.low;
}

Json WriteValue(const Anchors& value, FieldWriter&) {
    const float numbers[] = {value.low.x, value.low.y, value.high.x, value.high.y};
    return WriteNumbers(numbers, 4);
}

Element* Element::ParentElement() const {
    const SceneObject* parent = Object().Parent();
    return parent ? parent->Get<Element>() : nullptr;
}

Canvas* Element::GetCanvas() const {
    return Object().GetInParents<Canvas>();
}

Vector2 Element::Pivot() const {
    return m_Pivot ? *m_Pivot : (m_Anchors.low + m_Anchors.high) * 0.5f;
}

Vector2 Element::SpanOfAnchors() const {
    if (m_Anchors.low == m_Anchors.high) return {};  // as mostly; then the parent's size doesn't matter
    const Element* parent = ParentElement();
    // In a parent 400 units wide, anchors from 0 to 1 span 400. With an m_Size of -20, the element
    // is 380 wide.
    return parent ? Scale(parent->Size(), m_Anchors.high - m_Anchors.low) : Vector2();
}

Vector2 Element::Size() const {
    return m_LayoutSize ? *m_LayoutSize : PreferredSize();
}

Vector2 Element::PreferredSize() const {
    return m_Size + SpanOfAnchors();
}

Rect Element::LocalRect() const {
    const Vector2 size = Size();
    // The pivot is at zero: 200 by 100 units with a pivot of (0.5, 0.5) start at (-100, -50).
    const Vector2 low = -Scale(size, Pivot());
    return {low.x, low.y, size.x, size.y};
}

// Returns the point in the parent's local space from which m_Position is measured. Its place within the
// anchors' area is that of the pivot within the element.
Vector2 Element::AnchorPointIn(const Rect& parent) const {
    // With anchors from 0.2 to 0.6 and a pivot of 0.5, this is 0.2 + 0.4 * 0.5 = 0.4 of the
    // parent's width.
    const Vector2 fraction = m_Anchors.low + Scale(m_Anchors.high - m_Anchors.low, Pivot());
    return parent.Min() + Scale(parent.Size(), fraction);
}

void Element::PlaceTransform(Vector2 anchorPoint) const {
    Transform& transform = GetTransform();
    const Vector3 local = transform.LocalPosition();
    // If game code has moved the transform directly, the element's position is updated instead.
    const bool wasMoved = m_PlacedAt && (local.x != m_PlacedAt->x || local.y != m_PlacedAt->y);
    if (wasMoved) m_Position = local.XY() - anchorPoint;
    const Vector2 wanted = anchorPoint + m_Position;
    if (!wasMoved && (local.x != wanted.x || local.y != wanted.y))
        transform.SetLocalPosition({wanted.x, wanted.y, local.z});
    // Stores what the transform holds now, even after a move by game code, so that the same move
    // isn't noticed twice.
    m_PlacedAt = transform.LocalPosition().XY();
}

void Element::PlaceIn(const Rect* parent) const {
    // Without a parent, the virtual Size() is asked, because a canvas on the screen takes its size
    // from there. With one, the given rectangle saves asking all the parents again.
    const Vector2 size = m_LayoutSize ? *m_LayoutSize
                         : parent     ? m_Size + Scale(parent->Size(), m_Anchors.high - m_Anchors.low)
                                      : Size();
    const Vector2 low = -Scale(size, Pivot());
    m_PlacedRect = {low.x, low.y, size.x, size.y};
    PlaceTransform(parent ? AnchorPointIn(*parent) : Vector2());
}

void Element::PlaceSelf() const {
    const Element* parent = ParentElement();
    const Rect around = parent ? parent->LocalRect() : Rect();
    PlaceIn(parent ? &around : nullptr);
}

void Element::Place() const {
    if (const Element* parent = ParentElement()) parent->Place();
    PlaceSelf();
}

void Element::PlaceBelow() const {
    for (const SceneObject* child : Object().Children()) {
        // Most of an interface is hidden at any time. Hidden elements are updated when someone asks for their
        // position.
        const Element* element = child->IsActive() ? child->Get<Element>() : nullptr;
        if (!element) continue;
        // Needs this element's m_PlacedRect to be up to date, which is why PlaceTree() calls
        // PlaceSelf() first.
        element->PlaceIn(&m_PlacedRect);
        element->PlaceBelow();
    }
}

void Element::PlaceTree() const {
    PlaceSelf();
    PlaceBelow();
}

Vector2 Element::Position() const {
    Place();
    return m_Position;
}

void Element::SetPosition(Vector2 position) {
    Place();
    m_Position = position;
    m_PlacedAt.reset();
    PlaceSelf();
}

void Element::SetSize(Vector2 size) {
    Place();
    // Only the part beyond the anchors is stored: a width of 380 over a span of 400 becomes -20,
    // and later follows the parent's size.
    m_Size = size - SpanOfAnchors();
    m_LayoutSize.reset();
    PlaceTree();
}

void Element::SetPivot(Vector2 pivot) {
    // The anchor point can depend on the pivot, so a move by game code has to be taken over while
    // the old pivot still applies.
    Place();
    m_Pivot = pivot;
    m_PlacedAt.reset();
    PlaceTree();
}

void Element::SetAnchors(const Anchors& anchors) {
    Place();
    m_Anchors = anchors;
    m_PlacedAt.reset();
    PlaceTree();
}

void Element::SetOffsets(Vector2 low, Vector2 high) {
    m_Size = high - low;
    m_LayoutSize.reset();
    // Offsets of 10 and -10 in a stretched element give a size of -20 and, with the pivot in the
    // middle, a position of 10 - 10 = 0.
    m_Position = low + Scale(m_Size, Pivot());
    // Place() wasn't called first, so game code may have moved the transform since. Without this
    // reset, that move would overwrite the new position.
    m_PlacedAt.reset();
    PlaceTree();
}

Vector2 Element::LowOffset() const {
    return Position() - Scale(Size() - SpanOfAnchors(), Pivot());
}

Vector2 Element::HighOffset() const {
    return LowOffset() + Size() - SpanOfAnchors();
}

void Element::SetLayoutRect(const Rect& rect) {
    // Elements below depend on this one's size but not on its position, because their transforms
    // are relative to it. A mere shift therefore needs no update of the tree.
    const bool sizeChanges = !m_LayoutSize || !(*m_LayoutSize == rect.Size());
    m_LayoutSize = rect.Size();
    const Element* parent = ParentElement();
    const Vector2 anchorPoint = parent ? AnchorPointIn(parent->LocalRect()) : Vector2();
    // A rectangle from 50 to 150 has its middle at 100. If the anchor point is at 20, the position
    // becomes 80.
    m_Position = rect.Min() + Scale(rect.Size(), Pivot()) - anchorPoint;
    m_PlacedAt.reset();
    if (sizeChanges)
        PlaceTree();
    else
        PlaceSelf();
}

void Element::SetLayoutSize(Vector2 size) {
    if (m_LayoutSize && *m_LayoutSize == size) return;
    Place();
    m_LayoutSize = size;
    PlaceTree();
}

Vector2 Element::PlacedToPixels(Vector2 local, const Canvas& canvas) const {
    // Uses the transform as it is, so Place() or PlaceTree() must have run before.
    return canvas.WorldToPixels(GetTransform().PointToWorld({local.x, local.y}));
}

Vector2 Element::LocalToPixels(Vector2 local) const {
    Place();
    const Canvas* canvas = GetCanvas();
    return canvas ? PlacedToPixels(local, *canvas) : GetTransform().PointToWorld({local.x, local.y}).XY();
}

Vector2 Element::PixelsToLocal(Vector2 pixels) const {
    Place();
    const Canvas* canvas = GetCanvas();
    return GetTransform().PointToLocal(canvas ? canvas->PixelsToWorld(pixels) : Vector3(pixels)).XY();
}

std::array<Vector2, 4> Element::Corners() const {
    const Rect rect = LocalRect();
    return {LocalToPixels(rect.Min()), LocalToPixels({rect.x, rect.Max().y}), LocalToPixels(rect.Max()),
            LocalToPixels({rect.Max().x, rect.y})};
}

Rect Element::PixelRect() const {
    const std::array<Vector2, 4> corners = Corners();
    // A canvas in the world may be turned, so any corner can be the lowest or the leftmost.
    Vector2 low = corners[0], high = corners[0];
    for (const Vector2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return Rect::FromCorners(low, high);
}

bool Element::Contains(Vector2 pixels) const {
    return LocalRect().Contains(PixelsToLocal(pixels));
}

}  // namespace engine

// The layout's size and the placed values aren't listed, because they are set while the interface
// runs.
FIELDS_OF(engine::Element, m_Anchors, m_Pivot, m_Position, m_Size, m_Fit, m_Grow, m_IgnoresLayout, m_IsOnTop)
