#pragma once

#include <vector>

#include "engine/content/LazyAsset.h"
#include "engine/render/Drawable.h"
#include "engine/render/Mesh.h"

class BridgeEdge;
namespace KeloPhysics {
class Edge;
}

// Draws the bridge during a run quickly: all edges that consist of a single mesh (roads, wood, steel), in one
// pass, with positions straight from the physics world. The scene objects of these edges aren't updated
// meanwhile. An edge that breaks or leaves the world is removed, and its own object draws it from then on.
class BeamBatch : public engine::Drawable {
    FIELDS(BeamBatch)

    static inline bool m_ShowsStress = false;

    static void Start();              // at the start of a run
    static void RemoveUnsimulated();  // called in each frame
    static void Remove(BridgeEdge& edge);

    engine::Box WorldBounds() const override;
    void Draw(engine::DrawList& list) const override;

  private:
    struct Beam {
        BridgeEdge* edge;  // null after Remove, until RemoveUnsimulated erases the entry
        engine::Ref<KeloPhysics::Edge> physicsEdge;
        engine::LazyAsset<engine::Mesh> mesh;  // 1 m long in x and centred
        bool isUpsideDown;                     // a road that was drawn from right to left
    };
    static inline std::vector<Beam> m_Beams;  // in the order in which they are drawn
};
