#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/scene/Component.h"
#include "ui/sandbox/fields/SandboxInputFieldFormat.h"

namespace engine {
class Button;
class TextField;
}  // namespace engine
struct SandboxProperty;

// A numeric field in the level editor's panels. The player types a number, or steps it with two buttons,
// which repeat while they are held. m_Format says which value of the selected object it is (see
// SandboxProperty).
class SandboxInputField : public engine::Component {
    FIELDS(SandboxInputField)
    using AddDeltaDelegate = std::function<void(engine::SceneObject*, float delta)>;
    using SetDelegate = std::function<void(engine::SceneObject*, float value)>;
    using RestoreDelegate = std::function<void(engine::SceneObject*)>;

    static constexpr int CHARACTER_LIMIT = 12;

    SandboxInputFieldFormat m_Format = SandboxInputFieldFormat::POSX;
    engine::Ref<engine::TextField> m_InputField;
    engine::Ref<engine::Button> m_ButtonIncrease;
    engine::Ref<engine::Button> m_ButtonDecrease;
    engine::Ref<SandboxInputField> m_LinkedField;  // another field for the same value, updated with this one
    bool m_ExternalContinuousHoldActive = false;   // true while a panel steps the field with a held key

    // Add and Set clamp to the object's limits, show the result and record an undo step. Set also tells the
    // player if the value could only come close. Restore only shows the object's value. All three ignore an
    // object that has no such value.
    void Add(engine::SceneObject* object, float delta);
    void Set(engine::SceneObject* object, float value);
    void Restore(const engine::SceneObject* object);

    void ChangeToFormat(SandboxInputFieldFormat format);
    // What the buttons, typing and a cancelled edit do with the selected object. With a format, they call
    // Add, Set and Restore, or nothing if the format's value can't be changed.
    void SetCallbacks(SandboxInputFieldFormat format);
    void SetCallbacks(AddDeltaDelegate addCallback, SetDelegate setCallback, RestoreDelegate restoreCallback);
    void OnIncrease() { OnStep(1.0f); }
    void OnDecrease() { OnStep(-1.0f); }
    // To be called in every frame while a button or key is held.
    void OnIncreaseContinuous() { OnStepContinuous(1.0f); }
    void OnDecreaseContinuous() { OnStepContinuous(-1.0f); }
    void ContinuousHoldReset() { m_ContinuousHoldTime = 0.0f; }
    void OnEndEdit();
    static float GetUnmodifiedDelta(SandboxInputFieldFormat format);  // the size of one step
    float GetDelta() const { return GetUnmodifiedDelta(m_Format); }

    void Started() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;
    void Destroyed() override;

  private:
    // Returns the value that the object has got, or nothing if it can't take any such value.
    std::optional<float> Change(engine::SceneObject* object, float value);
    void OnStep(float direction);
    void OnStepContinuous(float direction);
    void CancelTyping();
    void UpdateContinuousHold();
    void EndContinuousHold();
    std::string TypedNumber() const;
    bool NeedsSnapShot(const SandboxProperty& property, const engine::SceneObject* object) const;

    AddDeltaDelegate m_AddCallback;
    SetDelegate m_SetCallback;
    RestoreDelegate m_RestoreCallback;
    float m_ContinuousHoldTime = 0.0f;
    float m_NextTickTime = 0.0f;
    bool m_ContinuousHoldActive = false;
    bool m_DoSnapShotWhenContinuousHoldOff = false;
    bool m_IgnoreNextIncreaseOrDecrease = false;  // the next release ends the press that opened the panel
};
