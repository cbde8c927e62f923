#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"
#include "ui/sandbox/fields/SandboxInputFieldFormat.h"

namespace engine {
class Button;
class TextField;
}  // namespace engine
struct SandboxProperty;

// A number of the level editor: typed, stepped by its two buttons, or run up and down by holding one of them.
// Its format says which number that is: see SandboxProperty.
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
    engine::Ref<SandboxInputField> m_Twin;        // shows the same number, and is kept in step
    bool m_ExternalContinuousHoldActive = false;  // a panel runs the field from a held key

    // The first two keep the limits, show the result and take the snapshot for undo. All three do nothing
    // for an object without such a number.
    void Add(engine::SceneObject* object, float delta);
    void Set(engine::SceneObject* object, float value);
    void Restore(const engine::SceneObject* object);

    void ChangeToFormat(SandboxInputFieldFormat format);
    void SetCallbacks(SandboxInputFieldFormat format);
    void SetCallbacks(AddDeltaDelegate addCallback, SetDelegate setCallback, RestoreDelegate restoreCallback);
    void OnIncrease() { OnStep(1.0f); }
    void OnDecrease() { OnStep(-1.0f); }
    // One frame of holding.
    void OnIncreaseContinuous() { OnStepContinuous(1.0f); }
    void OnDecreaseContinuous() { OnStepContinuous(-1.0f); }
    void ContinuousHoldReset() { m_ContinuousHoldTime = 0.0f; }
    void OnEndEdit();
    static float GetUnmodifiedDelta(SandboxInputFieldFormat format);
    float GetDelta() const { return GetUnmodifiedDelta(m_Format); }

    void Started() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;
    void Destroyed() override;

  private:
    void OnStep(float direction);
    void OnStepContinuous(float direction);
    void GiveUpEdit();
    void UpdateContinuousHold();
    void EndContinuousHold();
    std::string TypedNumber() const;
    bool TakesSnapShot(const SandboxProperty& property, const engine::SceneObject* object) const;

    AddDeltaDelegate m_AddCallback;
    SetDelegate m_SetCallback;
    RestoreDelegate m_RestoreCallback;
    float m_ContinuousHoldTime = 0.0f;
    float m_NextTickTime = 0.0f;
    bool m_ContinuousHoldActive = false;
    bool m_DoSnapShotWhenContinuousHoldOff = false;
    bool m_IgnoreNextIncreaseOrDecrease = false;
};
