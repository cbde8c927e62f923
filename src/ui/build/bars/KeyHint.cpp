/*
 * Keeps the key shown on a button in step with the button's action, the player's device and the
 * texts, and touches the widgets only when something changed.
 */
#include "ui/build/bars/KeyHint.h"

#include "engine/content/FieldValues.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Texts.h"
#include "engine/ui/Label.h"
#include "input/Bindings.h"
#include "ui/build/tooltips/ToolTipText.h"

FIELDS_OF(KeyHint, m_Background, m_Key)

using engine::KeyCode;

namespace {

KeyCode KeyOfAction(BindingType type) {
    const Binding* binding = Bindings::GetBinding(type);
    if (!binding || engine::Device::IsPhone() || engine::Input::IsFinger()) return KeyCode::None;
    // The alternative key counts only if there is no main key. With neither, the result is None
    // and the label hides.
    return binding->m_KeyCode == KeyCode::None ? binding->m_AltKeyCode : binding->m_KeyCode;
}

}  // namespace

void KeyHint::LateUpdate() {
    const KeyCode key = KeyOfAction(Object().Get<ToolTipText>()->m_BindingType);
    const uint32_t version = engine::Texts::Version();
    // New texts can name the same key differently, so the key alone doesn't decide.
    if (key == m_ShownKey && version == m_TextsVersion) return;
    m_ShownKey = key;
    m_TextsVersion = version;
    m_Background->SetActive(key != KeyCode::None);
    if (key != KeyCode::None) m_Key->SetText(Binding::FormatKeyCodeForDisplay(key));
}
