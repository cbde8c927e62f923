/*
 * Carries out the helpers that panels share for showing, coloring and leaving; each works on what
 * it is passed and keeps no state.
 */
#include "ui/build/PanelHelpers.h"

#include "engine/content/Content.h"
#include "engine/ui/Image.h"
#include "streaming/KeloTwitch.h"
#include "ui/build/GameUI.h"
#include "view/audio/InterfaceAudio.h"

void ToggleWithSound(const engine::Component& panel) {
    // Must come before SetShown, since it passes on the state the panel is about to have.
    InterfaceAudio::PlayMenuBarToggle(!IsShown(panel));
    SetShown(panel, !IsShown(panel));
}

void HighlightIcon(engine::Image& icon, bool isInUse) {
    icon.m_Color = isInUse ? GameUI::YellowHighlight : engine::Color::White();
}

void SetAccent(const engine::Button& button, bool hasAccent) {
    for (engine::Graphic* part : button.Object().GetAllBelow<engine::Graphic>(true)) {
        // The graphic on the button's own object is its plate. Those below it get the color that
        // goes with that plate.
        const bool isPlate = &part->Object() == &button.Object();
        const char* color = isPlate ? (hasAccent ? "accent" : "button") : (hasAccent ? "ink" : "text");
        engine::FindStyleColor(color, part->m_Color);
    }
}

void LeaveLevel(const std::function<void()>& leave) {
    if (KeloTwitch::SessionIsActiveWithUnviewedSuggestions())
        KeloTwitch::ConfirmLeaveLevel(leave);
    else
        leave();
}
