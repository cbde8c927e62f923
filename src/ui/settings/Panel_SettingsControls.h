#pragma once

#include <initializer_list>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "ui/settings/BindingSlot.h"

class BindingHeader;

// The settings' tab for the controls. Lists every action with its keys, grouped by the modes in which it
// works.
class Panel_SettingsControls : public engine::Component {
    FIELDS(Panel_SettingsControls)
    engine::Ref<engine::SceneObject> m_Content;
    engine::Ref<engine::SceneObject> m_BindingHeaderPrefab, m_BindingHeaderSlimPrefab, m_BindingSlotPrefab;
    engine::Ref<engine::Button> m_ResetToDefaults;
    std::vector<engine::Ref<BindingSlot>> m_Slots;
    engine::Color m_BackgroundEven = engine::Color::Black();
    engine::Color m_BackgroundOdd = engine::Color::FromBytes(40, 40, 40);

    void Init();  // creates the rows; call once
    void OnEnableManual();
    void OnDisableManual();
    void Apply();

    // The rows that already use the key that the player wants for `source`.
    std::vector<BindingSlot*> GetConflictingBindingSlots(const BindingSlot& source, engine::KeyCode keyCode,
                                                         PopUpBindingType bindingType) const;
    static bool ConflictExistsBetweenSlots(const BindingSlot& source, const BindingSlot& compare,
                                           PopUpBindingType bindingType, engine::KeyCode keyCode);

  private:
    BindingHeader& AddHeader(const char* title);
    void AddHeaderReadOnly(const char* title);
    void AddGroup(const char* title, std::initializer_list<BindingType> actions);
    BindingSlot& AddSlot(BindingType action);
    void OnResetToDefaults();
};
