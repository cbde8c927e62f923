/*
 * Shows a support pillar's two scale fields and connects its buttons. Duplicating is done by a
 * function of this panel, which creates the copy, places it and updates the undo history itself.
 */
#include "ui/sandbox/edit/Panel_SandboxEditSupportPillar.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/MeshCollider.h"
#include "engine/ui/controls/Button.h"
#include "foundation/Prefabs.h"
#include "level/editor/SandboxUndo.h"
#include "level/objects/SupportPillars.h"
#include "ui/sandbox/fields/SandboxInputField.h"

FIELDS_OF_DERIVED(Panel_SandboxEditSupportPillar, SandboxEditPanel, m_InputFieldScaleX, m_InputFieldScaleY,
                  m_Duplicate, m_Delete)

void Panel_SandboxEditSupportPillar::Created() {
    // Duplicate returns nothing and does the placing and the undo step itself, so it is connected
    // as a plain button action.
    OnButton(*m_Duplicate, GenericPlaceSound, Duplicate);
    OnDelete(*m_Delete);
}

void Panel_SandboxEditSupportPillar::Refresh(SupportPillar& pillar) {
    RefreshFields(pillar, {m_InputFieldScaleX, m_InputFieldScaleY});
}

// Undo never removes a new pillar. Placing one is at least a step, but copying one only belongs to the last
// step.
void Panel_SandboxEditSupportPillar::Duplicate(const SupportPillar& source) {
    const engine::Transform& pose = source.GetTransform();
    SupportPillar* copy = SupportPillars::CreateSupportPillar(Prefabs::Instance().Find(source.Object().name),
                                                              pose.Position(), {});
    if (!copy) return;
    const float width = source.m_MeshCollider->WorldBounds().Size().x;
    // The copy is created at the source's position and only here moved aside and given its scale.
    // A source at x = 10 with a width of 2 puts the copy at x = 12.
    copy->Place(pose.Position() + engine::Vector3(width, 0.0f), pose.LocalScale());
    PlaceDuplicate(*copy);
    SandboxUndo::AmendSnapShot();
}
