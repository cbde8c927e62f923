/*
 * Takes over the drawing of simple edges for the length of a run. Start collects the edges that
 * have a physics edge and switches their own renderers off; Draw then places each mesh from the
 * physics edge's ends. Remove hands an edge back to its own renderer but only marks the entry, and
 * RemoveUnsimulated erases the marked entries. An edge's m_IsBatched flag and its entry in m_Beams
 * must agree.
 */
#include "bridge/edges/BeamBatch.h"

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

FIELDS_OF(BeamBatch)

namespace {

// An edge that is already batched fails this test, because its renderer is switched off. That
// keeps Start from adding it twice.
bool CanBatch(const BridgeEdge& edge) {
    using enum BridgeMaterialType;
    const BridgeMaterialType type = edge.GetMaterialType();
    return (edge.IsRoad() || type == WOOD || type == STEEL) && edge.m_MeshRenderer &&
           edge.m_MeshRenderer->IsActiveAndEnabled();
}

// Stretches a mesh of 1 m between two points, without changing its thickness.
engine::WorldMatrix StretchBetween(engine::Vector2 from, engine::Vector2 to, bool isUpsideDown) {
    // The first column carries the length, the second is a unit vector at right angles to it. From
    // (0, 0) to (4, 0) the columns are (4, 0) and (0, 1) around the middle (2, 0), so the mesh's
    // end at x = -0.5 lands on 0. Swapping the ends turns the mesh by 180 degrees. The lower bound
    // avoids a division by zero if both ends coincide.
    const engine::Vector2 middle = (from + to) * 0.5f, axis = isUpsideDown ? from - to : to - from;
    const engine::Vector2 unit = axis * (1.0f / std::max(axis.Length(), 1e-6f));
    return {{{axis.x, -unit.y, 0.0f, middle.x}, {axis.y, unit.x, 0.0f, middle.y}, {0.0f, 0.0f, 1.0f, 0.0f}}};
}

}  // namespace

void BeamBatch::Start() {
    if (!engine::Scene::Find<BeamBatch>()) {
        engine::SceneObject& object = engine::SceneObject::Make("BeamBatch");
        object.layer = Utils::EDGE_LAYER;
        object.Add<BeamBatch>();
    }
    RemoveUnsimulated();  // removes the beams of the last run
    for (BridgeEdge* edge : BridgeEdges::m_Edges) {
        if (!edge->m_PhysicsEdge || !CanBatch(*edge)) continue;
        engine::MeshRenderer& renderer = *edge->m_MeshRenderer;
        const bool isUpsideDown =
            edge->IsRoad() && edge->m_JointB->Position().x < edge->m_JointA->Position().x;
        m_Beams.push_back({edge, edge->m_PhysicsEdge, renderer.m_Mesh, isUpsideDown});
        renderer.SetEnabled(false);
        edge->m_IsBatched = true;
    }
}

void BeamBatch::Remove(BridgeEdge& edge) {
    // Edges that were never batched, or were removed before, end here, so callers needn't check.
    if (!std::exchange(edge.m_IsBatched, false)) return;
    const auto beam = std::ranges::find(m_Beams, &edge, &Beam::edge);
    ASSERT(beam != m_Beams.end());
    // The entry stays in the vector, because RemoveUnsimulated may be looping over it and erasing
    // would invalidate that loop.
    beam->edge = nullptr;
    if (!edge.m_MeshRenderer) return;
    edge.SetStressColor(0.0f);
    edge.m_MeshRenderer->SetEnabled(true);
}

void BeamBatch::RemoveUnsimulated() {
    for (const Beam& beam : m_Beams) {
        if (!beam.edge) continue;
        const KeloPhysics::Edge* physicsEdge = beam.physicsEdge;
        if (!physicsEdge || !physicsEdge->isAddedToWorld() || !physicsEdge->handle->isEnabled)
            Remove(*beam.edge);
    }
    std::erase_if(m_Beams, [](const Beam& beam) { return !beam.edge; });
}

// Covers everything, so that Draw is always called. Draw itself skips beams outside the camera's view.
engine::Box BeamBatch::WorldBounds() const {
    constexpr float Anywhere = 1e6f;
    return {{}, {Anywhere, Anywhere, Anywhere}};
}

void BeamBatch::Draw(engine::DrawList& list) const {
    static const engine::Material plain;
    static engine::MaterialValues values;
    const engine::Camera::View view = list.GetCamera().GetView();
    for (const Beam& beam : m_Beams) {
        const KeloPhysics::Edge* physicsEdge = beam.physicsEdge;
        if (!beam.edge || !physicsEdge) continue;
        const auto [from, to] = physicsEdge->smoothEnds();
        // The physics may store an edge's nodes in reverse order. That must not turn a road over.
        const engine::WorldMatrix matrix =
            StretchBetween(from, to, beam.isUpsideDown != physicsEdge->areNodesReversedInPhysics);
        if (!view.Sees(matrix.BoundsOf(beam.mesh->bounds))) continue;
        ShowStress(values, m_ShowsStress ? UpdateShownStress(*beam.edge) : 0.0f);
        list.AddMesh(*beam.mesh, plain, values, matrix, matrix);
    }
}
