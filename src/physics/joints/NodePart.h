#pragma once

#include <cstdint>

#include "engine/content/Fields.h"
#include "engine/scene/Ref.h"

namespace KeloPhysics {

class Node;

// A joint may have parts that hydraulics can move apart. Each end of an edge belongs to one of them.
enum class Part : int8_t { All = -1, A = 0, B = 1, C = 2 };

struct NodePart {
    FIELDS(NodePart)
    engine::Ref<Node> node;
    Part part = Part::A;

    friend bool operator==(const NodePart& a, const NodePart& b) {
        return a.node.Get() == b.node.Get() && a.part == b.part;
    }
};

}  // namespace KeloPhysics
