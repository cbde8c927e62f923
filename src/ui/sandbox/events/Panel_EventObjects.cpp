/*
 * Connects a button that toggles the surrounding event editor, and shows the scroll handle only
 * while the scroll view is enabled.
 */
#include "ui/sandbox/events/Panel_EventObjects.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScrollView.h"
#include "ui/PanelHelpers.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

FIELDS_OF(Panel_EventObjects, m_ScrollRect, m_ScrollHandle, Optional, m_EventObjects)

void Panel_EventObjects::Created() {
    // The button is an optional field, so it may be null here.
    if (m_EventObjects) Connect(*m_EventObjects, this, &Panel_EventObjects::OnEventObjects);
}

void Panel_EventObjects::Update() {
    m_ScrollHandle->SetActive(m_ScrollRect->IsEnabled());
}

void Panel_EventObjects::OnEventObjects() {
    Object().GetInParents<Panel_EventEditor>()->ToggleCollapse();
}
