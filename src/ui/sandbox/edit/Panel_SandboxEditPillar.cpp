/*
 * Connects the buttons that copy and delete a pillar, and shows the pillar's height on each
 * Refresh.
 */
#include "ui/sandbox/edit/Panel_SandboxEditPillar.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/BoxCollider.h"
#include "engine/ui/controls/Button.h"
#include "foundation/Prefabs.h"
#include "level/objects/Pillar.h"
#include "ui/sandbox/fields/SandboxInputField.h"

FIELDS_OF_DERIVED(Panel_SandboxEditPillar, SandboxEditPanel, m_InputFieldHeight, m_Duplicate, m_Delete)

void Panel_SandboxEditPillar::Created() {
    OnDuplicate(*m_Duplicate, GenericPlaceSound, [](Pillar& pillar) {
        // The offset is the collider's width in the world, so a pillar 2 units wide passes {2, 0}
        // and a wider one passes more.
        const float width = pillar.m_BoxCollider->WorldBounds().Size().x;
        return pillar.Duplicate(Prefabs::Instance().Find(pillar.Object().name), {width, 0.0f});
    });
    OnDelete(*m_Delete);
}

void Panel_SandboxEditPillar::Refresh(Pillar& pillar) {
    RefreshFields(pillar, {m_InputFieldHeight});
}
