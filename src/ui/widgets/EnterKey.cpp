/*
 * Clicks the first button below this object that can be pressed and has the accent color when a
 * confirming key is pressed.
 */
#include "ui/widgets/EnterKey.h"

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/controls/Button.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/menus/MenuKeys.h"

using engine::KeyCode;

FIELDS_OF(EnterKey)

namespace {

// Compares the color of the button's own image with the style's accent. Without an image or such a
// color the button doesn't count.
bool IsHighlighted(const engine::Button& button) {
    const auto* plate = button.Object().Get<engine::Image>();
    engine::Color accent;
    return plate && engine::FindStyleColor("accent", accent) && plate->m_Color == accent;
}

}  // namespace

void EnterKey::Enabled() {
    m_FrameOfOpening = engine::Time::FrameCount();
}

void EnterKey::Update() {
    // In the frame of opening the key press is still the one from before.
    if (m_FrameOfOpening == engine::Time::FrameCount() || !MenuKeys::Confirms() ||
        GameStateCommonInput::IgnoreKeyboardInputForPanel(Object()))
        return;
    for (const engine::Button* button : Object().GetAllBelow<engine::Button>()) {
        if (!button->IsInteractable() || !IsHighlighted(*button)) continue;
        // Both keys are swallowed before the click is handled, so that what the handler opens
        // doesn't react to the same press.
        for (const KeyCode key : {KeyCode::Return, KeyCode::KeypadEnter}) engine::Input::Swallow(key);
        return button->m_OnClick.Invoke();
    }
}
