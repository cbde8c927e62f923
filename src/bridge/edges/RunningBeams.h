#pragma once

#include <vector>

#include "engine/content/Late.h"
#include "engine/render/Drawable.h"
#include "engine/render/Mesh.h"

class BridgeEdge;
namespace KeloPhysics {
class Edge;
}

// The picture of a bridge in a run: one pass over all beams that are nothing but a mesh, straight from what
// the physics world knows of them. Their scene objects rest meanwhile. One that breaks or leaves the world
// wakes up, and is drawn by its own object from then on.
class RunningBeams : public engine::Drawable {
    FIELDS(RunningBeams)

    static inline bool m_ShowsStress = false;

    static void TakeOver();           // when a run begins
    static void WakeThoseThatLeft();  // in each frame
    static void Wake(BridgeEdge& edge);

    engine::Box WorldBounds() const override;
    void Draw(engine::DrawList& list) const override;

  private:
    struct Beam {
        BridgeEdge* edge;  // none once it is awake, until the next frame
        engine::Ref<KeloPhysics::Edge> physicsEdge;
        engine::Late<engine::Mesh> mesh;  // one unit long in x, about its middle
        bool isUpsideDown;                // a road that was drawn from right to left
    };
    static inline std::vector<Beam> m_Beams;  // in the order in which they are drawn
    static inline engine::Ref<RunningBeams> m_Instance;
};
