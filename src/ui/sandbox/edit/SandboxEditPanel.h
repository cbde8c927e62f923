#pragma once

#include <functional>
#include <initializer_list>

#include "engine/scene/Component.h"
#include "level/editor/SandboxSelectionSet.h"

namespace engine {
class Button;
class Toggle;
}  // namespace engine
class SandboxInputField;

// The part of SandboxEditPanelOf (below) that doesn't depend on the kind of the selected object.
class SandboxEditPanel : public engine::Component {
    FIELDS(SandboxEditPanel)
    // Null in panels without these fields.
    engine::Ref<SandboxInputField> m_InputFieldPosX, m_InputFieldPosY;

    // Shows the values that a drag changes.
    virtual void RefreshPosition(const engine::Component& object) const;
    static void SelectAndShow(const engine::Component& object, const engine::Component& panel);

  protected:
    static constexpr const char* GenericPlaceSound = "ui_build_generic_place";
    static constexpr const char* TerrainPlaceSound = "ui_build_terrain_place";

    static void RefreshFields(const engine::Component& object,
                              std::initializer_list<SandboxInputField*> fields);
    // Calls `handler` for each click; OnButton (below) does so only if an object is selected, and passes it
    // on. `sound` is played first, unless null.
    void OnClick(engine::Button& button, const char* sound, std::function<void()> handler);
    static void OnToggleClicked(engine::Toggle& toggle, std::function<bool(bool isOn)> apply);
    // Places and selects the copy, and records an undo step. Does nothing if `copy` is null.
    static void FinishDuplicate(const engine::Component* copy, const char* sound);
    // Moves the copy on if another object would hide it, selects it, and moves the view there.
    static void PlaceDuplicate(const engine::Component& copy);
    static void Select(const engine::Component& object);
    static void SwitchToPanel(const engine::Component& panel);  // opens `panel` in place of the current one

    static bool AreKeysIgnored();  // also while an object is dragged
    static bool FlipKeyPressed();
    // Rotates the object with two keys. A short press is one step of the field, a held key repeats.
    // Everything until the key's release is one undo step.
    static void ProcessRotationKeys(SandboxInputField& field);
};

// Base class of the level editor's panels for the selected object. `Kind` is the object's component, such as
// Rock. A derived panel connects its controls in Created, shows the object's values in Refresh, and handles
// keys in ProcessInput. Panel_SandboxMenu decides which panel is open.
template <class Kind>
class SandboxEditPanelOf : public SandboxEditPanel {
  public:
    void RefreshProperties(Kind& object) {
        RefreshPosition(object);
        Refresh(object);
        m_LastRefreshed = &object;
    }

    void Enabled() override {
        if (Kind* object = Selected()) RefreshProperties(*object);
    }

    void Update() override {
        Kind* object = Selected();
        if (!object) return;
        if (object != m_LastRefreshed) RefreshProperties(*object);
        if (!AreKeysIgnored()) ProcessInput(*object);
    }

    void Disabled() override { m_LastRefreshed = nullptr; }

  protected:
    virtual void Refresh(Kind&) {}  // shows all values except the position
    virtual void ProcessInput(Kind&) {}

    static Kind* Selected() { return SandboxSelectionSet::GetSelected<Kind>(); }
    bool AnotherIsSelected() const { return Selected() && Selected() != m_LastRefreshed; }

    void OnButton(engine::Button& button, const char* sound, std::function<void(Kind&)> handler) {
        OnClick(button, sound, [handler = std::move(handler)] {
            if (Kind* object = Selected()) handler(*object);
        });
    }

    // Calls `apply` with the selected object for each click, and records an undo step.
    static void OnToggle(engine::Toggle& toggle, std::function<void(Kind&, bool isOn)> apply) {
        OnToggleClicked(toggle, [apply = std::move(apply)](bool isOn) {
            Kind* object = Selected();
            if (object) apply(*object, isOn);
            return object != nullptr;
        });
    }

    void OnDuplicate(engine::Button& button, const char* sound, std::function<Kind*(Kind&)> makeCopy) {
        OnButton(button, nullptr, [sound, makeCopy = std::move(makeCopy)](Kind& object) {
            FinishDuplicate(makeCopy(object), sound);
        });
    }

    void OnDelete(engine::Button& button) {
        OnButton(button, "ui_build_delete", [](Kind&) { SandboxSelectionSet::Delete(); });
    }

    engine::Ref<Kind> m_LastRefreshed;
};
