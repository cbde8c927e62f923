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

// The part of SandboxEditPanelOf that doesn't depend on the kind of object.
class SandboxEditPanel : public engine::Component {
    FIELDS(SandboxEditPanel)
    // Null in panels without fields for the position.
    engine::Ref<SandboxInputField> m_InputFieldPosX, m_InputFieldPosY;

    // Refreshes the fields that a drag changes.
    virtual void RefreshPosition(const engine::Component& object) const;
    static void SelectAndShow(const engine::Component& object, const engine::Component& panel);

  protected:
    static constexpr const char* GenericPlaceSound = "ui_build_generic_place";
    static constexpr const char* TerrainPlaceSound = "ui_build_terrain_place";

    static void RefreshFields(const engine::Component& object,
                              std::initializer_list<SandboxInputField*> fields);
    // Plays the sound, unless it is null, even if nothing is selected.
    void OnClick(engine::Button& button, const char* sound, std::function<void()> handler);
    static void OnToggleClicked(engine::Toggle& toggle, std::function<bool(bool isOn)> apply);
    // Selects the copy and adds an undo step. Does nothing if the copy is null.
    static void FinishDuplicate(const engine::Component* copy, const char* sound);
    static void Select(const engine::Component& object);
    static void SwapFor(const engine::Component& panel);

    static bool KeysAreIgnored();
    static bool FlipKeyPressed();
    // A short press of a rotation key turns the object by one step. A held key goes on turning it, which is a
    // single undo step.
    static void ProcessRotationKeys(SandboxInputField& field);
};

// The base class of the edit panels. It shows the selected object of type Kind, and applies the panel's
// buttons, toggles and keys to it. Panel_SandboxMenu decides which panel is visible. A panel connects its
// controls in Created, and sets their values in Refresh.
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
        if (!KeysAreIgnored()) ProcessInput(*object);
    }

    void Disabled() override { m_LastRefreshed = nullptr; }

  protected:
    virtual void Refresh(Kind&) {}  // sets all controls but those for the position
    virtual void ProcessInput(Kind&) {}

    static Kind* Selected() { return SandboxSelectionSet::GetSelected<Kind>(); }
    bool AnotherIsSelected() const { return Selected() && Selected() != m_LastRefreshed; }

    void OnButton(engine::Button& button, const char* sound, std::function<void(Kind&)> handler) {
        OnClick(button, sound, [handler = std::move(handler)] {
            if (Kind* object = Selected()) handler(*object);
        });
    }

    // Each click on the toggle is one undo step.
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
