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

// What the panels of the selected object do alike, whatever its kind.
class SandboxEditPanel : public engine::Component {
    FIELDS(SandboxEditPanel)
    // Where a panel has them.
    engine::Ref<SandboxInputField> m_InputFieldPosX, m_InputFieldPosY;

    virtual void RefreshPosition(const engine::Component& object) const;  // all that a drag changes
    static void SelectAndShow(const engine::Component& object, const engine::Component& panel);

  protected:
    static constexpr const char* GenericPlaceSound = "ui_build_generic_place";
    static constexpr const char* TerrainPlaceSound = "ui_build_terrain_place";

    static void RefreshFields(const engine::Component& object,
                              std::initializer_list<SandboxInputField*> fields);
    // The sound, if one is named, is played whether something is selected or not.
    void OnClick(engine::Button& button, const char* sound, std::function<void()> handler);
    static void OnToggleClicked(engine::Toggle& toggle, std::function<bool(bool isOn)> apply);
    // Selects the copy, if there is one, as one step of undo.
    static void FinishDuplicate(const engine::Component* copy, const char* sound);
    static void Select(const engine::Component& object);
    static void SwapFor(const engine::Component& panel);

    static bool KeysAreIgnored();
    static bool FlipKeyPressed();
    // A step for each release, more while a key is held, and one step of undo for all.
    static void ProcessRotationKeys(SandboxInputField& field);
};

// Shows the one selected object of a kind, and carries out its buttons, toggles and keys on that. The sandbox
// menu decides which panel is on. A panel wires its controls when it is created, and fills them in Refresh.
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
    virtual void Refresh(Kind&) {}  // all but the position
    virtual void ProcessInput(Kind&) {}

    static Kind* Selected() { return SandboxSelectionSet::GetSelected<Kind>(); }
    bool AnotherIsSelected() const { return Selected() && Selected() != m_LastRefreshed; }

    void OnButton(engine::Button& button, const char* sound, std::function<void(Kind&)> handler) {
        OnClick(button, sound, [handler = std::move(handler)] {
            if (Kind* object = Selected()) handler(*object);
        });
    }

    // Each click is one step of undo.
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
