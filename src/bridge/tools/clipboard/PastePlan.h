#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Ref.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;

// What a paste would do with the copy that waits, found out without doing any of it. The copy's marks show
// it, and the paste carries it out.
struct PastePlan {
    // Each has the number of its preview in the clipboard, and why it is left out as the key of a text.
    struct Joint {
        engine::Vector2 place;
        engine::Ref<BridgeJoint> merged{};  // of the bridge, and used in place of a new one
        const char* whyNot = nullptr;
        int edges = 0;  // that come, and end here
    };
    struct Edge {
        size_t a = 0, b = 0;  // numbers of joints
        BridgeMaterialType material = BridgeMaterialType::INVALID;
        engine::Ref<BridgeEdge> replaced{};
        const char* whyNot = nullptr;
    };
    std::vector<Joint> joints;
    std::vector<Edge> edges;
    uint64_t occasion = 0;

    static PastePlan Make();
    // All that a plan depends on, as one number: while it is the same, so is the plan.
    static uint64_t Occasion();
    std::string SayWhatIsLeftOut() const;  // each reason in a line of its own
};
