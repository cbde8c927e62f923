#pragma once

#include <functional>
#include <initializer_list>

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"

// Small functions that many panels share.
namespace engine {
class Element;
class Image;
}  // namespace engine

// Calls the panel's handler on each click on the button, as long as the panel exists.
template <class Panel, class Owner>
void Connect(engine::Button& button, Panel* panel, void (Owner::*handler)()) {
    button.m_OnClick.Add(panel, [panel, handler] { (panel->*handler)(); });
}

// Whether the object of the widget or panel is active. One of its parents may still be inactive.
inline bool IsShown(const engine::Component& widget) {
    return widget.Object().IsActive();
}
inline void SetShown(const engine::Component& widget, bool shown) {
    widget.Object().SetActive(shown);
}
inline void SetButtonsShown(bool shown, std::initializer_list<engine::Button*> buttons) {
    for (const engine::Button* button : buttons) SetShown(*button, shown);
}
inline void SetButtonsInteractable(bool interactable, std::initializer_list<engine::Button*> buttons) {
    for (engine::Button* button : buttons) button->m_IsInteractable = interactable;
}
void ToggleWithSound(const engine::Component& panel);
// Whether a press has just begun that hits neither the tray nor the button that opens it. Such a press closes
// the tray.
bool IsPressedOutside(const engine::Element& tray, const engine::Button& opener);

// The icon of a button whose tool or tray is in use is yellow, and the button has a frame. Otherwise the icon
// is white.
void HighlightIcon(engine::Image& icon, bool isInUse);

// The accent color marks what the player should press next. So only one visible button should have it.
void SetAccent(const engine::Button& button, bool hasAccent);

// Opens the dialog to save or to load: whole levels in the editor, bridges in all other modes.
void ShowFileDialog(bool saves);
void ReturnToWorkshop();  // opens the workshop campaign that was being played, if any

// Calls `leave`. If viewers of a live stream have sent bridges for this level that nobody has looked at, asks
// the player first.
void MaybeConfirmLeaveLevel(const std::function<void()>& leave);
