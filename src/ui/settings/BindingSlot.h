#pragma once

#include <optional>
#include <string>

#include "engine/scene/Component.h"
#include "input/Binding.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

enum class PopUpBindingType { PRIMARY, ALT };  // one of an action's two keys

// The row of one action in the list of controls. It edits a copy of the action's keys; Commit stores them
// when the player presses OK.
class BindingSlot : public engine::Component {
    FIELDS(BindingSlot)
    engine::Ref<engine::Label> m_ActionDisplayName, m_KeyPressDisplayName, m_AltKeyPressDisplayName;
    engine::Ref<engine::Image> m_Background;
    engine::Ref<engine::Button> m_EditKeyButton, m_ClearKeyButton, m_EditAltKeyButton, m_ClearAltKeyButton;
    std::optional<Binding> m_ShadowBinding;

    void SetBinding(BindingType type);
    void MakeReadOnly() const;
    void Init();  // copies the keys that the game uses now
    void ResetToDefaults();
    void Commit() const;

    engine::KeyCode GetKey(PopUpBindingType which) const;
    void SetKey(PopUpBindingType which, engine::KeyCode key);
    void RemoveKey(engine::KeyCode key);
    void UpdateBindingDisplayNames() const;

    bool SharesModeWith(const BindingSlot& other) const;
    // Compares the main keys and the alternative keys separately.
    bool BindingsOverlap(const BindingSlot& other) const;
    std::string GetClearMessage() const;

    // With markup, for texts in pop-ups.
    std::string HighlightedAction() const;
    static std::string HighlightedKey(engine::KeyCode key);

    void Created() override;

  private:
    Binding* LiveBinding() const;
    void OnEdit(PopUpBindingType which);
    void OnClear(PopUpBindingType which);
};
