#include "bridge/joints/JointCap.h"

#include <algorithm>

#include "bridge/joints/BridgeJoint.h"
#include "engine/content/FieldValues.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/gl/DrawList.h"
#include "engine/scene/SceneObject.h"

FIELDS_OF_DERIVED(JointCap, engine::MeshRenderer)

using engine::Vector3;

namespace {

constexpr float HalfWidth = 1.42f;  // of the bridge, from its middle to the caps

}  // namespace

void JointCap::Created() {
    m_Joint = Object().GetInParents<BridgeJoint>();
}

engine::Box JointCap::WorldBounds() const {
    engine::Box bounds = MeshRenderer::WorldBounds();
    bounds.extents.z += HalfWidth;
    return bounds;
}

void JointCap::Draw(engine::DrawList& list) const {
    if (!m_Mesh) return;
    // The game's cameras see without perspective, so a cap doesn't seem to move when it comes closer to
    // them. The near one comes so far that it leaves the ground through the top, or through the front if it
    // is seen from there. The far one has the road in front of it.
    constexpr float Depth = 0.4f, MaxNearOffset = 3.0f, FarOffset = 0.28f;
    const Vector3 towardsCamera = -list.GetCamera().GetTransform().Forward();
    const float nearOffset = std::min(MaxNearOffset, Depth / std::max(towardsCamera.y, 0.01f));
    for (const float side : {-1.0f, 1.0f}) {
        engine::WorldMatrix matrix = CurrentMatrix();
        Vector3 position = matrix.PointToWorld({0.0f, 0.0f, side * HalfWidth});
        if (m_Joint && m_Joint->m_IsAnchor)
            position += towardsCamera * (side < 0.0f ? nearOffset : FarOffset);
        matrix.rows[0][3] = position.x;
        matrix.rows[1][3] = position.y;
        matrix.rows[2][3] = position.z;
        list.AddMesh(*m_Mesh, MaterialOrPlain(), values, matrix, matrix);
    }
}
