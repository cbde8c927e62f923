/*
 * Lets a rock join the list in Rocks when it starts and leave it when it is destroyed, and handles
 * its mirroring, copying and outline. The mirrored state is stored as the sign of the mesh's x
 * scale.
 */
#include "level/objects/Rock.h"

#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/math/SplineCurve.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"
#include "level/objects/Rocks.h"
#include "level/themes/Theme.h"
#include "physics/glue/PlaceableCollisionInfo.h"

FIELDS_OF_DERIVED(Rock, SolidObject, m_OutlineSplineComputer)

void Rock::Started() {
    Rocks::Register(this);
    m_MeshRenderer->OwnMaterial().m_Color = Theme::Stub().m_RockColor;
}

void Rock::Destroyed() {
    Rocks::Unregister(this);
}

void Rock::Flip(bool flipped) {
    // Mesh and outline curve are mirrored together, so that the drawn outline still fits the rock.
    // copysign sets the sign instead of toggling it: an x scale of -2 stays -2 if `flipped` is
    // true again.
    for (engine::Transform* part :
         {&m_MeshRenderer->GetTransform(), &m_OutlineSplineComputer->GetTransform()}) {
        const engine::Vector3 scale = part->LocalScale();
        part->SetLocalScale({std::copysign(scale.x, flipped ? -1.0f : 1.0f), scale.y, scale.z});
    }
    if (m_CollisionInfo) m_CollisionInfo->isFlipped = flipped;
    // Has to come after isFlipped is set, because the shapes are made from m_CollisionInfo.
    UpdatePolygonShapes();
}

bool Rock::IsFlipped() const {
    return m_MeshRenderer->GetTransform().LocalScale().x < 0.0f;
}

Rock* Rock::Duplicate(const engine::SceneObject* prefab, engine::Vector3 offset) const {
    Rock* copy = Rocks::CreateRock(prefab, GetTransform().Position(), {});
    if (!copy) return nullptr;
    if (copy->IsFlipped() != IsFlipped()) copy->Flip(IsFlipped());
    copy->Place(GetTransform().Position() + offset, GetTransform().LocalScale());
    return copy;
}

void Rock::UpdateOutline() {
    ShowMesh(!IsEditing());
    m_SandboxItem->UpdateOutlinePointsFromSpline(m_SandboxItem->ChalkOutline(Utils::OUTLINE_LAYER),
                                                 *m_OutlineSplineComputer);
}
