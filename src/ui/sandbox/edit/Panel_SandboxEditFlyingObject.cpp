/*
 * Lets the player scale, duplicate, delete and change the variant of a flying object. A change of
 * variant replaces the object by a copy made from the next prefab, so the selection and the panel
 * have to move on to the copy.
 */
#include "ui/sandbox/edit/Panel_SandboxEditFlyingObject.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/MeshCollider.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/Prefabs.h"
#include "level/editor/SandboxUndo.h"
#include "level/objects/FlyingObjects.h"
#include "ui/sandbox/edit/Variants.h"
#include "ui/sandbox/fields/SandboxInputField.h"

FIELDS_OF_DERIVED(Panel_SandboxEditFlyingObject, SandboxEditPanel, m_InputFieldScale, m_CycleVariant,
                  m_Duplicate, m_Delete, m_CycleVariantText)

void Panel_SandboxEditFlyingObject::Created() {
    OnButton(*m_CycleVariant, nullptr, [this](FlyingObject& flyingObject) { OnCycleVariant(flyingObject); });
    OnDuplicate(*m_Duplicate, TerrainPlaceSound, [](FlyingObject& source) {
        // The copy appears one width to the right and half a height lower. For an object 4 wide
        // and 2 high, the offset is (4, -1).
        const engine::Vector3 size = source.m_MeshCollider->WorldBounds().Size();
        return source.Duplicate(Prefabs::Instance().Find(source.Object().name), {size.x, -0.5f * size.y});
    });
    OnDelete(*m_Delete);
}

void Panel_SandboxEditFlyingObject::Refresh(FlyingObject& flyingObject) {
    RefreshFields(flyingObject, {m_InputFieldScale});
    Variants(Prefabs::Instance().m_FlyingObjects, flyingObject).ShowOn(*m_CycleVariant, *m_CycleVariantText);
}

void Panel_SandboxEditFlyingObject::OnCycleVariant(FlyingObject& flyingObject) {
    const Variants variants(Prefabs::Instance().m_FlyingObjects, flyingObject);
    FlyingObject* copy = flyingObject.Duplicate(variants.Next(), {});
    // If no copy was made, the old object stays and remains selected.
    if (!copy) return;
    Select(*copy);
    // Destroyed only after the copy has been made from it and selected.
    FlyingObjects::DestroyFlyingObject(&flyingObject);
    RefreshProperties(*copy);
    // One snapshot after the whole exchange, so that undo takes it back in a single step.
    SandboxUndo::SnapShotIfChanged();
}
