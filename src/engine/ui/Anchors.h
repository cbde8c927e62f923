#pragma once

#include "engine/math/Vector2.h"

namespace engine {

class FieldReader;
class FieldWriter;
class Json;

// The part of its parent's rectangle that an element is attached to, in shares of the parent's size from (0,
// 0) at the lower left to (1, 1). This is either one point or an area with which the element grows. Content
// files contain [x, y], [x, y, x, y] or a name: "Center", "Left", "TopLeft" and the like for points,
// "TopEdge", "LeftEdge" and the like for whole edges, "All" for the whole parent.
struct Anchors {
    Vector2 low{0.5f, 0.5f};
    Vector2 high{0.5f, 0.5f};
};

void ReadValue(Anchors& value, const Json& json, FieldReader& reader);
Json WriteValue(const Anchors& value, FieldWriter& writer);

}  // namespace engine
