/*
 * Links two toggles, two size fields and two buttons to the selected platform. The toggles write
 * straight into the platform's flags and then rebuild its mesh, while Refresh goes the other way
 * and sets the controls from the platform. ProcessInput makes the flip available from the keyboard
 * too.
 */
#include "ui/sandbox/edit/Panel_SandboxEditPlatform.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Toggle.h"
#include "level/editor/SandboxUndo.h"
#include "level/objects/Platform.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_SandboxEditPlatform, SandboxEditPanel, m_InputFieldWidth, m_InputFieldHeight,
                  m_SolidToggle, m_FlipToggle, m_DuplicateButton, m_DeleteButton)

void Panel_SandboxEditPlatform::Created() {
    OnToggle(*m_SolidToggle, [](Platform& platform, bool isOn) {
        platform.m_Solid = isOn;
        platform.RefreshMesh();
    });
    OnToggle(*m_FlipToggle, [](Platform& platform, bool isOn) {
        platform.m_Flipped = isOn;
        platform.RefreshMesh();
    });
    // Unlike the pillar and rock panels, this passes a fixed offset of {1, -1}, whatever the
    // platform's size.
    OnDuplicate(*m_DuplicateButton, TerrainPlaceSound, [](Platform& platform) {
        return platform.Duplicate({1.0f, -1.0f});
    });
    OnDelete(*m_DeleteButton);
}

void Panel_SandboxEditPlatform::Refresh(Platform& platform) {
    m_SolidToggle->SetOn(platform.m_Solid);
    m_FlipToggle->SetOn(platform.m_Flipped);
    RefreshFields(platform, {m_InputFieldWidth, m_InputFieldHeight});
}

void Panel_SandboxEditPlatform::ProcessInput(Platform& platform) {
    if (!FlipKeyPressed()) return;
    InterfaceAudio::Play("ui_settings_toggle");
    platform.m_Flipped = !platform.m_Flipped;
    // The key changes the platform first, so the toggle has to be brought in line with it.
    m_FlipToggle->SetOn(platform.m_Flipped);
    platform.RefreshMesh();
    SandboxUndo::SnapShotIfChanged();
}
