/*
 * Lets the player choose the level's theme and switch two of its options. Opened fills the
 * dropdown and then copies the current values into the controls. In the other direction, each
 * control's callback changes the level and then asks SandboxUndo for a snapshot. The two options
 * are written straight to SandboxSettings, but a new theme goes through a serialized copy of the
 * whole level, which is applied as a state.
 */
#include "ui/sandbox/Panel_SandboxSettings.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "level/SandboxSettings.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/themes/Theme.h"
#include "level/themes/ThemeStubs.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "ui/GameUI.h"
#include "ui/sandbox/fields/SandboxControls.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_SandboxSettings, SandboxDropdownPanel, m_ThemeDropdown, m_HydraulicControllerToggle,
                  m_UnbreakableToggle)

namespace {

// The dropdown yields just the visible text, so a theme is found by its localized name. If two
// themes had the same name in the player's language, the first in the dictionary would be taken.
// Without a match the result is null.
const ThemeStub* FindTheme(const std::string& displayName) {
    for (const ThemeStubs::Stub& stub : ThemeStubs::m_ThemeStubsDict)
        if (Localize::Get(stub->m_DisplayNameLocID) == displayName) return stub.get();
    engine::LogWarning("Could not find Theme '" + displayName + "' in ThemeStub Dictionary");
    return nullptr;
}

void ChangeTheme(const ThemeStub& theme) {
    // This is a copy, so that the key can be replaced before the whole level is applied again with
    // everything else as it was.
    SandboxLayoutData level = *SandboxLayout::SerializeToProxies();
    level.m_ThemeStubKey = theme.m_ThemeName;
    SandboxSelectionSet::CancelSelection();
    SandboxUndo::ApplyState(level);
    SandboxUndo::SnapShotIfChanged();
}

}  // namespace

void Panel_SandboxSettings::Created() {
    SandboxDropdownPanel::Created();
    SandboxControls::OnToggleClicked(*m_HydraulicControllerToggle, OnHydraulicControllerToggle);
    SandboxControls::OnToggleClicked(*m_UnbreakableToggle, OnUnbreakableToggle);
    m_ThemeDropdown->m_OnChange.Add(this, [this](int) { OnThemeChanged(); });
}

void Panel_SandboxSettings::Opened() {
    // The options must be there before RefreshProperties selects one of them by name.
    PopulateThemeDropdown();
    RefreshProperties();
}

void Panel_SandboxSettings::PopulateThemeDropdown() const {
    std::vector<std::string> names;
    // FindTheme compares with the same localized names, so both have to build them in the same
    // way.
    for (const ThemeStubs::Stub& stub : ThemeStubs::m_ThemeStubsDict)
        names.push_back(Localize::Get(stub->m_DisplayNameLocID));
    m_ThemeDropdown->SetOptions(names);
}

void Panel_SandboxSettings::RefreshProperties() const {
    if (Theme::m_Instance)
        GameUI::m_Instance->SetDropdownSelection(*m_ThemeDropdown, Theme::GetDisplayName());
    m_HydraulicControllerToggle->SetOn(SandboxSettings::m_HydraulicControllerEnabled);
    m_UnbreakableToggle->SetOn(SandboxSettings::m_Unbreakable);
}

void Panel_SandboxSettings::OnThemeChanged() const {
    InterfaceAudio::Play("ui_menu_select");
    const ThemeStub* theme = FindTheme(m_ThemeDropdown->Caption()->Text());
    // Choosing the current theme again ends here, so the level isn't applied anew and no undo step
    // is asked for.
    if (theme && theme->m_ThemeName != Theme::Stub().m_ThemeName) ChangeTheme(*theme);
}

// Without the hydraulics controller, each phase moves all pistons and all split joints.
void Panel_SandboxSettings::OnHydraulicControllerToggle(bool isOn) {
    SandboxSettings::m_HydraulicControllerEnabled = isOn;
    if (!isOn) {
        // Reset comes before the loop, so that the phases are filled from a fresh start. Switching
        // the controller on leaves the phases as they are.
        HydraulicsController::Reset();
        for (const HydraulicsPhase* phase : HydraulicsPhases::m_Phases) {
            HydraulicsController::AddAllPistonsToPhase(phase);
            HydraulicsController::AddAllSplitJointsToPhase(phase);
            HydraulicsController::EnableNewAdditionsFromPhase(phase);
        }
    }
    SandboxUndo::SnapShotIfChanged();
}

void Panel_SandboxSettings::OnUnbreakableToggle(bool isOn) {
    SandboxSettings::m_Unbreakable = isOn;
    SandboxUndo::SnapShotIfChanged();
}
