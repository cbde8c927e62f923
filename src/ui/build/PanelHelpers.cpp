#include "ui/build/PanelHelpers.h"

#include "engine/ui/Image.h"
#include "streaming/KeloTwitch.h"
#include "ui/build/GameUI.h"
#include "view/audio/InterfaceAudio.h"

void ToggleWithSound(const engine::Component& panel) {
    InterfaceAudio::PlayMenuBarToggle(!IsShown(panel));
    SetShown(panel, !IsShown(panel));
}

void HighlightIcon(engine::Image& icon, bool isInUse) {
    icon.m_Color = isInUse ? GameUI::YellowHighlight : engine::Color::White();
}

void LeaveLevel(const std::function<void()>& leave) {
    if (KeloTwitch::SessionIsActiveWithUnviewedSuggestions())
        KeloTwitch::ConfirmLeaveLevel(leave);
    else
        leave();
}
