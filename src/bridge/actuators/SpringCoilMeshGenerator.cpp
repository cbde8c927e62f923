#include "bridge/actuators/SpringCoilMeshGenerator.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinnedMeshRenderer.h"

using engine::Quaternion;
using engine::Vector3;

FIELDS_OF(SpringCoilMeshGenerator, renderer, rootJointA, leafJointB, singleCoilLength, numLoopsToGenerate,
          numVertsInCrossSection, numCrossSectionsInLoop, loopRadius, crossSectionRadius, hardEdges,
          crossSectionAngleOffset, coilTwistsPerRevolution, separationFromNodeCenter)

namespace {

constexpr Vector3 Outwards(1.0f, 0.0f);
// Cross-sections in one mesh. Enough for the longest spring at its greatest free length; limited because a
// file can ask for any length.
constexpr int MaxRings = 400;

Quaternion AboutY(float degrees) {
    return Quaternion::AngleAxis(degrees, {0.0f, 1.0f, 0.0f});
}

}  // namespace

std::shared_ptr<engine::Mesh> SpringCoilMeshGenerator::GenerateCoilMesh() const {
    const int sides = numVertsInCrossSection;
    const int rings =
        std::clamp(engine::RoundToInt(numLoopsToGenerate * numCrossSectionsInLoop), 1, MaxRings);
    const float degreesPerSide = 360.0f / static_cast<float>(sides);
    const float totalAngle = numLoopsToGenerate * 360.0f;

    const auto normalAt = [&](int ring, int side) {
        const float angle = static_cast<float>(ring) / static_cast<float>(rings) * totalAngle;
        // With hard edges each face has one normal, taken at its middle.
        const float half = hardEdges ? 0.5f : 0.0f;
        const float ringAngle = (static_cast<float>(ring) + half) / static_cast<float>(rings) * totalAngle;
        const float sideAngle = (static_cast<float>(side) + half) * degreesPerSide + crossSectionAngleOffset +
                                angle * coilTwistsPerRevolution;
        return AboutY(ringAngle) * (Quaternion::AboutZ(sideAngle) * Outwards);
    };

    auto mesh = std::make_shared<engine::Mesh>();
    mesh->name = "Spring coil mesh (auto-generated)";
    for (int ring = 0; ring <= rings; ring++) {
        const float fraction = static_cast<float>(ring) / static_cast<float>(rings);
        const float angle = fraction * totalAngle;
        for (int side = 0; side < sides; side++) {
            const Quaternion sideRotation =
                Quaternion::AboutZ(static_cast<float>(side) * degreesPerSide + crossSectionAngleOffset +
                                   angle * coilTwistsPerRevolution);
            const Vector3 position =
                AboutY(angle) * (Outwards * loopRadius + (sideRotation * Outwards) * crossSectionRadius);
            const auto add = [&](Vector3 normal) {
                mesh->vertices.push_back(position);
                mesh->normals.push_back(normal);
                mesh->secondBoneWeights.push_back(fraction);
            };
            if (!hardEdges) {
                add(normalAt(ring, side));
                continue;
            }
            // Each of the four faces that meet at this vertex has a normal of its own, so the vertex is
            // stored four times. Copy 3 is for the face that begins here.
            const int before = std::max(ring - 1, 0);
            const int beside = (side + sides - 1) % sides;
            add(normalAt(before, beside));
            add(normalAt(before, side));
            add(normalAt(ring, beside));
            add(normalAt(ring, side));
        }
    }

    const auto corner = [&](int vertex, int copy) {
        mesh->triangles.push_back(static_cast<uint32_t>(hardEdges ? 4 * vertex + copy : vertex));
    };
    // Each face lies between two neighbours in a ring and the same two in the next ring.
    for (int n = 0; n < rings * sides; n++) {
        const int next = n + (n + 1) % sides - n % sides;  // the neighbour of the last vertex is the first
        corner(n, 3);
        corner(n + sides, 1);
        corner(next, 2);
        corner(next, 2);
        corner(n + sides, 1);
        corner(next + sides, 0);
    }
    mesh->RecalculateBounds();
    return mesh;
}

void SpringCoilMeshGenerator::AssignMesh(std::shared_ptr<engine::Mesh> mesh) {
    if (!renderer) return;
    if (mesh) renderer->m_LocalBounds = mesh->bounds;
    renderer->m_Mesh = std::move(mesh);
}

void SpringCoilMeshGenerator::SetPositionFromTo(Vector3 from, Vector3 to, Vector3 forwardHint,
                                                Vector3 offset) {
    if (!rootJointA || !leafJointB) return;
    GetTransform().SetPositionAndRotation(from, Quaternion::LookRotation(forwardHint, to - from));
    rootJointA->transform.SetPosition(from + offset);
    leafJointB->transform.SetPosition(to + offset);
    AdjustStretchedScale();
    UpdateSkinnedRendererLocalBounds();
}

void SpringCoilMeshGenerator::AdjustStretchedScale() {
    const Vector3 offset = leafJointB->transform.Position() - rootJointA->transform.Position();
    const float stretched = Dot(rootJointA->transform.Up(), offset);
    // Unrolled, the helix is a slope: as high as the coil is stretched, and as long as all of its loops. The
    // mesh moves the cross-sections of the wire straight up that slope, which makes the wire thinner by the
    // cosine of the angle. Scaling the mesh along the coil's axis makes up for this.
    const float wire = numLoopsToGenerate * loopRadius * 2.0f * engine::Pi;
    const float cosineOfPitch = engine::Cos(engine::Atan2(stretched, wire));
    rootJointA->transform.SetLocalScale({1.0f, 1.0f / cosineOfPitch, 1.0f});
    leafJointB->transform.SetLocalPosition({0.0f, stretched * cosineOfPitch});
}

void SpringCoilMeshGenerator::UpdateSkinnedRendererLocalBounds() {
    if (!renderer) return;
    const float length = Distance(rootJointA->transform.Position(), leafJointB->transform.Position());
    const float half = length / 2.0f / rootJointA->transform.LocalScale().y;
    renderer->m_LocalBounds.center.y = half;
    renderer->m_LocalBounds.extents.y = half;
}
