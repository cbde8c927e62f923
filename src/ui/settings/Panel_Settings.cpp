/*
 * Runs the settings window: pairs tab buttons with panels, shows one panel at a time, and passes
 * opening, OK and closing on to them. Open makes the panels read the profile, and OnOK makes four
 * of them write it back before it is saved. A changed screen mode takes a longer way: OnOK only
 * tries it and shows the confirmation popup, while this window stays open. Cancel, Escape, a click
 * outside and a plain OK all end in Close, so whatever Close undoes must do no harm after Apply.
 */
#include "ui/settings/Panel_Settings.h"

#include "engine/content/FieldValues.h"
#include "engine/platform/Device.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "foundation/GameStateManager.h"
#include "input/GameInput.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/settings/Panel_PopUpVideoSettingsConfirm.h"
#include "ui/settings/Panel_SettingsAudio.h"
#include "ui/settings/Panel_SettingsControls.h"
#include "ui/settings/Panel_SettingsCredits.h"
#include "ui/settings/Panel_SettingsDev.h"
#include "ui/settings/Panel_SettingsGraphics.h"
#include "ui/settings/Panel_SettingsOther.h"
#include "ui/streaming/Panel_SettingsTwitch.h"
#include "ui/widgets/Panel_TabButton.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_Settings, MenuWindow, m_ControlsPanel, m_GraphicsPanel, m_AudioPanel, m_OtherPanel,
                  m_TwitchPanel, m_CreditsPanel, m_DevPanel, m_ControlsTab, m_GraphicsTab, m_AudioTab,
                  m_OtherTab, m_TwitchTab, m_CreditsTab, m_DevTab, m_OK, m_Cancel,
                  m_ElementsToDisableOnMobile, m_HighlightsToFlipColorOnMobile)
FIELDS_OF(Panel_SettingsCredits)

std::array<Panel_Settings::Tab, 7> Panel_Settings::Tabs() const {
    // Built anew on each call from the references above. A button and its panel are paired only
    // here, so a further tab needs a row here and a larger array.
    return {{{m_ControlsTab, m_ControlsPanel.Get()},
             {m_GraphicsTab, m_GraphicsPanel.Get()},
             {m_AudioTab, m_AudioPanel.Get()},
             {m_OtherTab, m_OtherPanel.Get()},
             {m_TwitchTab, m_TwitchPanel.Get()},
             {m_CreditsTab, m_CreditsPanel.Get()},
             {m_DevTab, m_DevPanel.Get()}}};
}

void Panel_Settings::Created() {
    // The lambda copies the panel's pointer, because the array that `tab` refers to is gone after
    // this loop.
    for (const Tab& tab : Tabs())
        tab.button->m_Button->m_OnClick.Add(this, [this, panel = tab.panel] { SelectTab(*panel); });
    ConnectEntry(*m_OK, &Panel_Settings::OnOK);
    ConnectEntry(*m_Cancel, &Panel_Settings::Close);
    m_OtherPanel->StartManual();
    // This edition doesn't offer these two.
    SetShown(*m_TwitchTab, false);
    SetShown(*m_DevTab, false);
    if (engine::Device::IsPhone()) AdaptToPhone();
    // Also hides all the other panels, whatever state the content file gave them. Silent, because
    // no player has clicked yet.
    SelectTabSilent(*m_GraphicsPanel);
}

// Must run only once: a second run would swap the two stripe colors back. A stripe of any color
// other than black becomes black.
void Panel_Settings::AdaptToPhone() const {
    constexpr engine::Color Black = engine::Color::Black(), Grey = engine::Color::FromBytes(40, 40, 40);
    for (engine::SceneObject* element : m_ElementsToDisableOnMobile) element->SetActive(false);
    for (engine::Image* stripe : m_HighlightsToFlipColorOnMobile)
        stripe->m_Color = stripe->m_Color == Black ? Grey : Black;
}

void Panel_Settings::Update() {
    ProcessInput();
    // This panel gets its updates from here, and only while it can be seen.
    if (m_TwitchPanel->IsActiveAndEnabled()) m_TwitchPanel->UpdateManual();
}

void Panel_Settings::ProcessInput() {
    if (!ReadsKeys()) return;
    // Asked before Escape is looked at, so the check for a click also runs in a frame in which
    // Escape goes down.
    const bool closes = m_ClickOutside.ShouldClose([this] { return PointerIsOutsideWindow(); });
    if (closes || engine::Input::WentDown(engine::KeyCode::Escape)) Close();
}

// This panel's own object is the dark area around the window. The list of an open drop-down covers that area,
// so a click beside the list closes only the list.
bool Panel_Settings::PointerIsOutsideWindow() const {
    // A pointer that hits nothing at all counts as outside, too.
    const auto hits = engine::HitTest(GameInput::GetMousePosition());
    return hits.empty() || hits.front() == &Object();
}

void Panel_Settings::Open() {
    FadeIn();
    // Keys mean nothing on a phone, unless a keyboard or a mouse is plugged in and used.
    const bool hasKeys = !engine::Device::IsPhone() || !engine::Input::IsFinger();
    SetShown(*m_ControlsTab, hasKeys);
    // If the controls were selected last and their tab is hidden now, their panel would show
    // without a selected tab.
    if (!hasKeys && IsShown(*m_ControlsPanel)) SelectTabSilent(*m_GraphicsPanel);
    m_ControlsPanel->OnEnableManual();
    m_GraphicsPanel->OnEnableManual();
    m_AudioPanel->OnEnableManual();
    m_OtherPanel->OnEnableManual();
    m_TwitchPanel->OnEnableManual();
    m_DevPanel->OnEnableManual();
}

void Panel_Settings::OpenTwitchSettings() {
    Open();
    // Comes after Open, which may itself switch to the graphics tab. Created hides this tab's
    // button, so a click on it can't lead here.
    SelectTabSilent(*m_TwitchPanel);
}

void Panel_Settings::SelectTab(const engine::Component& panel) {
    SelectTabSilent(panel);
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_Settings::SelectTabSilent(const engine::Component& panel) {
    for (const Tab& tab : Tabs()) {
        // Compares addresses. A component that isn't in Tabs() would leave every panel hidden and
        // no tab selected.
        tab.button->SetSelected(tab.panel == &panel);
        SetShown(*tab.panel, tab.panel == &panel);
    }
}

void Panel_Settings::OnOK() {
    m_AudioPanel->Apply();
    m_GraphicsPanel->Apply();
    // Switches the language, so it has to run before the controls' Apply, which renews the names
    // of the keys.
    m_OtherPanel->Apply();
    m_ControlsPanel->Apply();
    // The new screen mode may show nothing. So only try it, and keep this window open until the player has
    // confirmed it.
    if (m_GraphicsPanel->IsDirty()) {
        m_GraphicsPanel->TryScreenMode();
        SetShown(*GameUI::m_Instance->m_PopUpVideoSettingsConfirm, true);
    } else {
        Close();
    }
    InterfaceAudio::Play("ui_menu_accept");
    // The new screen mode may still be on trial here. The profile then still has the old one,
    // because the graphics panel's Apply leaves it out.
    Profile::Save();
}

void Panel_Settings::Close() {
    // The graphics panel is missing here because it connects its handlers once, in Created, and
    // keeps them.
    m_ControlsPanel->OnDisableManual();
    m_AudioPanel->OnDisableManual();
    m_OtherPanel->OnDisableManual();
    m_TwitchPanel->OnDisableManual();
    // Moved sliders have already changed the mixer, so this brings back the stored volumes. After
    // OK, those are the new ones, and nothing changes.
    Panel_SettingsAudio::SetMixerFromProfile();
    InterfaceAudio::Play("ui_window_close");
    FadeOut();
    if (GameStateManager::GetState() == GameState::MAIN_MENU) GameUI::m_Instance->m_MainMenuNew->Open(false);
}
