#pragma once

#include <functional>
#include <initializer_list>

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"

namespace engine {
class Element;
class Image;
}  // namespace engine

// A click on the button calls a handler of the panel, for as long as that exists.
template <class Panel, class Owner>
void Connect(engine::Button& button, Panel* panel, void (Owner::*handler)()) {
    button.m_OnClick.Add(panel, [panel, handler] { (panel->*handler)(); });
}

// Of a widget or a panel: the switch of its own object.
inline bool IsShown(const engine::Component& widget) {
    return widget.Object().IsActive();
}
inline void SetShown(const engine::Component& widget, bool shown) {
    widget.Object().SetActive(shown);
}
inline void ShowButtons(bool shown, std::initializer_list<engine::Button*> buttons) {
    for (const engine::Button* button : buttons) SetShown(*button, shown);
}
inline void AllowButtons(bool allowed, std::initializer_list<engine::Button*> buttons) {
    for (engine::Button* button : buttons) button->m_IsInteractable = allowed;
}
void ToggleWithSound(const engine::Component& panel);
// Such a press closes a tray that hangs over the player's work.
bool IsPressedBeside(const engine::Element& tray, const engine::Button& opener);

void HighlightIcon(engine::Image& icon, bool isInUse);  // yellow, or white

// The accent marks the next thing to do, so only one button on the screen has it.
void SetAccent(const engine::Button& button, bool hasAccent);

void ShowFileDialog(bool saves);  // the editor's keeps whole levels, that of every other mode only bridges
void ReturnToWorkshop();          // to the campaign that was being played there, if any

// Asks first when a stream's viewers have sent bridges for this level that nobody has looked at.
void LeaveLevel(const std::function<void()>& leave);
