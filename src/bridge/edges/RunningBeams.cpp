/*
 * Draws the plain road, wood and steel beams of a running bridge in one pass, placed by the
 * smoothed ends that the physics gives for each edge. TakeOver fills the static list m_Beams and
 * switches the edges' own renderers off. WakeThoseThatLeft then hands back those whose physics
 * edge is gone, out of the world or disabled, and Draw shows the rest. An edge's m_IsResting is
 * true exactly while an entry of the list points to it, so the two must change together.
 */
#include "bridge/edges/RunningBeams.h"

#include <algorithm>
#include <utility>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/StressColors.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/gl/DrawList.h"
#include "engine/scene/Scene.h"
#include "foundation/utils/UtilsLayers.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/glue/Edge.h"

FIELDS_OF(RunningBeams)

namespace {

bool IsOnlyMesh(const BridgeEdge& edge) {
    using enum BridgeMaterialType;
    const BridgeMaterialType type = edge.GetMaterialType();
    return (edge.IsRoad() || type == WOOD || type == STEEL) && edge.m_MeshRenderer &&
           edge.m_MeshRenderer->IsOn();
}

// Stretches a mesh of 1 m between two points, without changing its thickness.
engine::WorldMatrix PlaceBetween(engine::Vector2 from, engine::Vector2 to, bool isUpsideDown) {
    // The first column of the matrix is the whole way, which stretches the mesh, and the second is
    // a unit vector across it, which keeps the thickness. A road from (4, 0) to (0, 0) would have
    // its upper side at (0, -1). Turned round, its way is (4, 0) and its upper side (0, 1).
    const engine::Vector2 middle = (from + to) * 0.5f, way = isUpsideDown ? from - to : to - from;
    // The lower limit avoids a division by zero when both ends coincide.
    const engine::Vector2 along = way * (1.0f / std::max(way.Length(), 1e-6f));
    return {{{way.x, -along.y, 0.0f, middle.x}, {way.y, along.x, 0.0f, middle.y}, {0.0f, 0.0f, 1.0f, 0.0f}}};
}

}  // namespace

void RunningBeams::TakeOver() {
    if (!engine::Scene::Find<RunningBeams>()) {
        engine::SceneObject& object = engine::SceneObject::Make("RunningBeams");
        object.layer = Utils::EDGE_LAYER;
        object.Add<RunningBeams>();
    }
    WakeThoseThatLeft();  // removes the beams of the last run
    for (BridgeEdge* edge : BridgeEdges::m_Edges) {
        if (!edge->m_PhysicsEdge || !IsOnlyMesh(*edge)) continue;
        engine::MeshRenderer& renderer = *edge->m_MeshRenderer;
        const bool isUpsideDown =
            edge->IsRoad() && edge->m_JointB->Position().x < edge->m_JointA->Position().x;
        m_Beams.push_back({edge, edge->m_PhysicsEdge, renderer.m_Mesh, isUpsideDown});
        // The renderer must be off while the beam is in the list, or it would be drawn twice.
        renderer.SetEnabled(false);
        edge->m_IsResting = true;
    }
}

void RunningBeams::Wake(BridgeEdge& edge) {
    // Clears the flag and leaves if it was not set, so waking an edge twice does no harm.
    if (!std::exchange(edge.m_IsResting, false)) return;
    const auto beam = std::ranges::find(m_Beams, &edge, &Beam::edge);
    ASSERT(beam != m_Beams.end());  // an edge only rests while it is in the list
    // The entry is only marked here, because WakeThoseThatLeft calls this while it walks through
    // the list. It erases the marked entries afterwards.
    beam->edge = nullptr;
    if (!edge.m_MeshRenderer) return;
    edge.SetStressColor(0.0f);
    edge.m_MeshRenderer->SetEnabled(true);
}

void RunningBeams::WakeThoseThatLeft() {
    for (const Beam& beam : m_Beams) {
        if (!beam.edge) continue;
        const KeloPhysics::Edge* physicsEdge = beam.physicsEdge;
        if (!physicsEdge || !physicsEdge->isAddedToWorld() || !physicsEdge->handle->isEnabled)
            Wake(*beam.edge);
    }
    std::erase_if(m_Beams, [](const Beam& beam) { return !beam.edge; });
}

// Covers everything, so that Draw is always called. Draw itself skips beams outside the camera's view.
engine::Box RunningBeams::WorldBounds() const {
    constexpr float Anywhere = 1e6f;
    return {{}, {Anywhere, Anywhere, Anywhere}};
}

void RunningBeams::Draw(engine::DrawList& list) const {
    static const engine::Material plain;
    static engine::MaterialValues values;
    const engine::Camera::View seen = list.GetCamera().GetView();
    for (const Beam& beam : m_Beams) {
        const KeloPhysics::Edge* physicsEdge = beam.physicsEdge;
        if (!beam.edge || !physicsEdge) continue;
        const auto [from, to] = physicsEdge->smoothEnds();
        // The physics may store an edge's nodes in reverse order. That must not turn a road over.
        const engine::WorldMatrix place =
            PlaceBetween(from, to, beam.isUpsideDown != physicsEdge->areNodesReversedInPhysics);
        if (!seen.Sees(place.BoundsOf(beam.mesh->bounds))) continue;
        ShowStress(values, m_ShowsStress ? StressToShow(*beam.edge) : 0.0f);
        list.AddMesh(*beam.mesh, plain, values, place, place);
    }
}
