/*
 * Turns a confirming key press into a click on one button of the window. Enabled notes the current
 * frame, and Update acts only in a different one. It then clicks the first button below its object
 * that is interactable and passes HasAccent; if there is none, the press isn't consumed.
 */
#include "ui/widgets/PressAccentOnEnter.h"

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

FIELDS_OF(PressAccentOnEnter)

namespace {

bool HasAccent(const engine::Button& button) {
    // The color has to be exactly the style's accent, on an image of the button's own object.
    const auto* background = button.Object().Get<engine::Image>();
    engine::Color accent;
    return background && engine::FindStyleColor("accent", accent) && background->m_Color == accent;
}

}  // namespace

void PressAccentOnEnter::Enabled() {
    m_FrameOpened = engine::Time::FrameCount();
}

void PressAccentOnEnter::Update() {
    if (m_FrameOpened == engine::Time::FrameCount() || !MenuKeys::Confirms() ||
        GameStateCommonInput::IgnoreKeyboardInputForPanel(Object()))
        return;
    for (const engine::Button* button : Object().GetAllBelow<engine::Button>()) {
        if (!button->IsInteractable() || !HasAccent(*button)) continue;
        // Consumed before the click, because the handler may run code that asks for the same keys.
        for (const KeyCode key : {KeyCode::Return, KeyCode::KeypadEnter}) engine::Input::ConsumePress(key);
        return button->m_OnClick.Invoke();
    }
}
