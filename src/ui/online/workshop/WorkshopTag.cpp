/*
 * Plays a sound when the player clicks the tag's toggle, and sets its label.
 */
#include "ui/online/workshop/WorkshopTag.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Toggle.h"
#include "input/PointerEvents.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(WorkshopTag, m_Text, m_Toggle)

void WorkshopTag::Created() {
    m_TogglePointerEvents = m_Toggle->Object().Get<PointerEvents>();
    // The pointer events are optional: without them the toggle makes no sound here.
    if (m_TogglePointerEvents) m_TogglePointerEvents->RegisterOnClickedDelegate([this] { OnToggle(); });
}

void WorkshopTag::SetText(const std::string& text) {
    m_Text->SetText(text);
}

void WorkshopTag::OnToggle() {
    InterfaceAudio::Play("ui_settings_toggle");
}
