/*
 * Keeps three things in step for each switch: the stored setting, the pair of buttons that shows
 * it, and any direct effect in the view. A press arrives at a handler that plays the toggle sound
 * and calls its Silent twin, which does the work through SetSwitch and can also be called without
 * the sound. The plain button is shown while the switch is off and turns it on; the selected
 * button is shown while it is on and turns it off.
 */
#include "ui/build/bars/Panel_TopBar.h"

#include "bridge/edges/BridgeEdges.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "view/audio/InterfaceAudio.h"

// The part of Panel_TopBar for the player's switches, such as the grid and the stress view. The profile
// stores them.

namespace {

void ShowSwitch(bool on, engine::Button& plain, engine::Button& selected) {
    SetShown(plain, !on);
    SetShown(selected, on);
}

// The setting is a reference to the profile's own field, so it has to be assigned before Save for
// the new value to be written.
void SetSwitch(bool& setting, bool on, engine::Button& plain, engine::Button& selected) {
    ShowSwitch(on, plain, selected);
    setting = on;
    Profile::Save();
}

}  // namespace

// Uses ShowSwitch rather than SetSwitch, because the buttons are only matched to stored values and
// there is nothing to save.
void Panel_TopBar::ShowSwitches() {
    ShowSwitch(Profile::m_GridEnabled, *m_GridButton, *m_GridSelectedButton);
    ShowSwitch(Profile::m_StressViewEnabled, *m_StressButton, *m_StressSelectedButton);
    ShowSwitch(Profile::m_AutoTriangulateEnabled, *m_AutoTriangulateButton, *m_AutoTriangulateSelectedButton);
    ShowSwitch(Profile::m_AutoDrawEnabled, *m_AutoDrawButton, *m_AutoDrawSelectedButton);
}

void Panel_TopBar::OnGrid() {
    InterfaceAudio::PlayMenuBarToggle(true);
    OnGridSilent();
}

void Panel_TopBar::OnGridSilent() {
    SetSwitch(Profile::m_GridEnabled, true, *m_GridButton, *m_GridSelectedButton);
    // The grid is an object of its own and doesn't follow the profile by itself, so it is switched
    // here and in OnGridSelectedSilent.
    GameUI::m_Grid->SetActive(true);
}

void Panel_TopBar::OnGridSelected() {
    InterfaceAudio::PlayMenuBarToggle(false);
    OnGridSelectedSilent();
}

void Panel_TopBar::OnGridSelectedSilent() {
    SetSwitch(Profile::m_GridEnabled, false, *m_GridButton, *m_GridSelectedButton);
    GameUI::m_Grid->SetActive(false);
}

void Panel_TopBar::OnStress() {
    InterfaceAudio::PlayMenuBarToggle(true);
    OnStressSilent();
}

// Only the setting and the buttons change here; no edge is recoloured by this call.
void Panel_TopBar::OnStressSilent() {
    SetSwitch(Profile::m_StressViewEnabled, true, *m_StressButton, *m_StressSelectedButton);
}

void Panel_TopBar::OnStressSelected() {
    InterfaceAudio::PlayMenuBarToggle(false);
    OnStressSelectedSilent();
}

void Panel_TopBar::OnStressSelectedSilent() {
    SetSwitch(Profile::m_StressViewEnabled, false, *m_StressButton, *m_StressSelectedButton);
    // Changing the setting doesn't recolour edges, so the stress colours have to be replaced here.
    BridgeEdges::SetDefaultColors();
}

void Panel_TopBar::OnAutoTriangulate() {
    InterfaceAudio::PlayMenuBarToggle(true);
    OnAutoTriangulateSilent();
}

// This switch has no direct effect in the view. The setting is all that other code has to go by.
void Panel_TopBar::OnAutoTriangulateSilent() {
    SetSwitch(Profile::m_AutoTriangulateEnabled, true, *m_AutoTriangulateButton,
              *m_AutoTriangulateSelectedButton);
}

void Panel_TopBar::OnAutoTriangulateSelected() {
    InterfaceAudio::PlayMenuBarToggle(false);
    OnAutoTriangulateSelectedSilent();
}

void Panel_TopBar::OnAutoTriangulateSelectedSilent() {
    SetSwitch(Profile::m_AutoTriangulateEnabled, false, *m_AutoTriangulateButton,
              *m_AutoTriangulateSelectedButton);
}

void Panel_TopBar::OnEdgeBisect() {
    InterfaceAudio::PlayMenuBarToggle(true);
    OnEdgeBisectSilent();
}

// As with the other switches, calling this when the switch is already on changes nothing but still
// saves the profile.
void Panel_TopBar::OnEdgeBisectSilent() {
    SetSwitch(Profile::m_EdgeBisectEnabled, true, *m_EdgeBisectButton, *m_EdgeBisectSelectedButton);
}

void Panel_TopBar::OnEdgeBisectSelected() {
    InterfaceAudio::PlayMenuBarToggle(false);
    OnEdgeBisectSelectedSilent();
}

void Panel_TopBar::OnEdgeBisectSelectedSilent() {
    SetSwitch(Profile::m_EdgeBisectEnabled, false, *m_EdgeBisectButton, *m_EdgeBisectSelectedButton);
}

void Panel_TopBar::OnAutoDraw() {
    InterfaceAudio::PlayMenuBarToggle(true);
    OnAutoDrawSilent();
}

void Panel_TopBar::OnAutoDrawSilent() {
    SetSwitch(Profile::m_AutoDrawEnabled, true, *m_AutoDrawButton, *m_AutoDrawSelectedButton);
}

// Reached from the selected button, so it always turns the switch off rather than toggling it.
void Panel_TopBar::OnAutoDrawSelected() {
    InterfaceAudio::PlayMenuBarToggle(false);
    OnAutoDrawSelectedSilent();
}

void Panel_TopBar::OnAutoDrawSelectedSilent() {
    SetSwitch(Profile::m_AutoDrawEnabled, false, *m_AutoDrawButton, *m_AutoDrawSelectedButton);
}
