#pragma once

#include <string>
#include <vector>

#include "physics/world/Action.h"

namespace KeloPhysics::Utils::Debug {

struct NodeDef {
    FIELDS(NodeDef)
    float posX = 0.0f;
    float posY = 0.0f;
    float invMass = 0.0f;
};

struct EdgeDef {
    FIELDS(EdgeDef)
    int nodeIdx0 = 0;
    int nodeIdx1 = 0;
};

struct NodesAndEdgesSnapshot {
    FIELDS(NodesAndEdgesSnapshot)
    std::vector<NodeDef> nodes;
    std::vector<EdgeDef> edges;
};

// Writes the world's nodes and edges to a file as soon as there are any, and then removes itself.
class ExportNodesAndEdgesOnStart : public Action {
    FIELDS(ExportNodesAndEdgesOnStart)
    std::string saveFile = "NodesAndEdgesSnapshot.json";  // relative to the working folder

    void OnAddedToWorld() override { SaveOnceIfAnyNodesInWorld(); }
    void Execute() override { SaveOnceIfAnyNodesInWorld(); }
    static NodesAndEdgesSnapshot CreateSnapshot(const World& world);

  private:
    void SaveOnceIfAnyNodesInWorld();

    bool m_IsDone = false;  // Destroy takes effect at the end of the frame, and more steps may run before
};

}  // namespace KeloPhysics::Utils::Debug
