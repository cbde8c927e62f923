/*
 * Helpers that panels share for toggling, highlighting and recoloring controls, and for moving
 * between dialogs, the workshop and a level. They keep no state of their own: each call reads the
 * current mode, campaign or session and acts on it.
 */
#include "ui/PanelHelpers.h"

#include "engine/content/Content.h"
#include "engine/platform/Input.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "foundation/GameManager.h"
#include "online/workshop/Workshop.h"
#include "streaming/KeloTwitch.h"
#include "ui/GameUI.h"
#include "ui/build/dialogs/Panel_LoadBridge.h"
#include "ui/build/dialogs/Panel_SaveBridge.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/sandbox/files/Panel_LoadSandboxLayout.h"
#include "ui/sandbox/files/Panel_SaveSandboxLayout.h"
#include "view/audio/InterfaceAudio.h"

void ToggleWithSound(const engine::Component& panel) {
    // Has to come before SetShown, while !IsShown(panel) still means the state being switched to.
    InterfaceAudio::PlayMenuBarToggle(!IsShown(panel));
    SetShown(panel, !IsShown(panel));
}

// A press on the opener does not count as outside, so the opener's own click can handle it. An
// inactive opener gets no such exception.
bool IsPressedOutside(const engine::Element& tray, const engine::Button& opener) {
    const engine::Vector2 pointer = engine::Input::PointerPosition();
    return engine::Input::MouseWentDown(0) && !tray.Contains(pointer) &&
           !(opener.IsActiveAndEnabled() && opener.GetElement().Contains(pointer));
}

void HighlightIcon(engine::Image& icon, bool isInUse) {
    icon.m_Color = isInUse ? GameUI::YellowHighlight() : engine::Color::White();
    const engine::SceneObject* button = icon.Object().Parent();
    if (auto* background = button ? button->Get<engine::Image>() : nullptr) {
        background->m_FrameWidth = isInUse ? 3.0f : 0.0f;
        background->m_FrameColor = icon.m_Color;
    }
}

// Graphics on the button's own object are its background, and those on objects below it are its
// content. Inactive ones are recolored too, so they match when shown later.
void SetAccent(const engine::Button& button, bool hasAccent) {
    for (engine::Graphic* part : button.Object().GetAllBelow<engine::Graphic>(engine::InactiveToo)) {
        const bool isBackground = &part->Object() == &button.Object();
        const char* color = isBackground ? (hasAccent ? "accent" : "button") : (hasAccent ? "ink" : "text");
        engine::FindStyleColor(color, part->m_Color);
    }
}

// Opens the save or load dialog for the current mode and hides its counterpart, so the two never
// stay open together.
void ShowFileDialog(bool saves) {
    const GameUI& ui = *GameUI::m_Instance;
    const bool isLayout = GameManager::GetGameMode() == GameMode::SANDBOX;
    engine::SceneObject& load = isLayout ? ui.m_LoadSandboxLayout->Object() : ui.m_LoadBridge->Object();
    engine::SceneObject& save = isLayout ? ui.m_SaveSandboxLayout->Object() : ui.m_SaveBridge->Object();
    (saves ? save : load).SetActive(true);
    (saves ? load : save).SetActive(false);
}

void ReturnToWorkshop() {
    Panel_Workshop& workshop = *GameUI::m_Instance->m_Workshop;
    // Without a last played campaign, the workshop opens on its own.
    if (Workshop::m_LastPlayedCampaign)
        workshop.OpenCampaign(Workshop::m_LastPlayedCampaign);
    else
        workshop.Open();
}

// Runs leave at once unless suggestions are unviewed. Otherwise leave is handed to KeloTwitch, so
// callers should put everything that depends on leaving inside it.
void MaybeConfirmLeaveLevel(const std::function<void()>& leave) {
    if (KeloTwitch::SessionIsActiveWithUnviewedSuggestions())
        KeloTwitch::ConfirmLeaveLevel(leave);
    else
        leave();
}
