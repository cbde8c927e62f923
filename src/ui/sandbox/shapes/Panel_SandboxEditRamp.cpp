/*
 * Connects the controls of the level editor's panel to the selected ramp. Created wires the
 * toggles and buttons to changes of the ramp, Refresh copies the ramp's state back into the
 * controls, and ProcessInput offers the two flips as key presses. Toggles and keys go through the
 * same flip helpers, so the stored flag and the mirrored shape change together.
 */
#include "ui/sandbox/shapes/Panel_SandboxEditRamp.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Toggle.h"
#include "input/GameInput.h"
#include "level/editor/SandboxUndo.h"
#include "level/ramps/Ramp.h"
#include "ui/GameUI.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_SandboxEditRamp, SandboxEditPanel, m_InputFieldHeight, m_ButtonEditSpline,
                  m_ButtonDuplicate, m_ButtonDelete, m_SolidToggle, m_FlipVerticalToggle,
                  m_FlipHorizontalToggle, m_HideLegsToggle)

namespace {

// Ramp::FlipHorizontal and FlipVertical mirror the ramp at each call. Only call these two functions when
// `flipped` is new.
void FlipRampHorizontally(Ramp& ramp, bool flipped) {
    // Refresh shows this flag in the toggle, while the call below changes the shape. Setting one
    // without the other would make the toggle contradict the ramp.
    ramp.m_FlippedHorizontal = flipped;
    ramp.FlipHorizontal();
}

void FlipRampVertically(Ramp& ramp, bool flipped) {
    ramp.m_FlippedVertical = flipped;
    ramp.FlipVertical();
}

}  // namespace

void Panel_SandboxEditRamp::Created() {
    OnToggle(*m_SolidToggle, [](Ramp& ramp, bool isOn) {
        ramp.m_Solid = isOn;
        ramp.RefreshMesh();
    });
    OnToggle(*m_HideLegsToggle, [](Ramp& ramp, bool isOn) {
        ramp.m_HideLegs = isOn;
        ramp.RefreshMesh();
    });
    OnToggle(*m_FlipHorizontalToggle, FlipRampHorizontally);
    OnToggle(*m_FlipVerticalToggle, FlipRampVertically);
    OnClick(*m_ButtonEditSpline, "ui_menu_select",
            [] { SwitchToPanel(*GameUI::m_Instance->m_SandboxEditRampSpline); });
    OnDuplicate(*m_ButtonDuplicate, TerrainPlaceSound, [](Ramp& ramp) {
        return ramp.Duplicate({1.0f, -1.0f});
    });
    OnDelete(*m_ButtonDelete);
}

void Panel_SandboxEditRamp::Refresh(Ramp& ramp) {
    m_SolidToggle->SetOn(ramp.m_Solid);
    m_FlipVerticalToggle->SetOn(ramp.m_FlippedVertical);
    m_FlipHorizontalToggle->SetOn(ramp.m_FlippedHorizontal);
    m_HideLegsToggle->SetOn(ramp.m_HideLegs);
    RefreshFields(ramp, {m_InputFieldHeight});
}

void Panel_SandboxEditRamp::ProcessInput(Ramp& ramp) {
    const bool horizontally = FlipKeyPressed(),
               vertically = GameInput::JustPressed(BindingType::FLIP_VERTICAL);
    // Both keys can go down in the same frame. Then both flips run, but with one sound and one
    // undo step.
    if (!horizontally && !vertically) return;
    InterfaceAudio::Play("ui_settings_toggle");
    // Negating the current flag always gives a new value, as the helpers require.
    if (horizontally) FlipRampHorizontally(ramp, !ramp.m_FlippedHorizontal);
    if (vertically) FlipRampVertically(ramp, !ramp.m_FlippedVertical);
    Refresh(ramp);
    SandboxUndo::SnapShotIfChanged();
}
