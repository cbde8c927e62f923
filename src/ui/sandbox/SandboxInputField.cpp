/*
 * Runs a number field with a button on each side, for typed values and for single or repeated
 * steps. It doesn't change the level itself: steps go to the add callback, typed numbers to the
 * set callback, and text that is no number leads to the restore callback, each with the selected
 * object. Enabled connects the controls and Disabled disconnects them, while Update times a held
 * mouse button. A hold ends with a single undo snapshot, however many steps it made.
 */
#include "ui/sandbox/SandboxInputField.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/ParseNumber.h"
#include "game/input/GameInput.h"
#include "game/input/PointerEvents.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "ui/build/GameUI.h"
#include "ui/sandbox/SandboxInputFields.h"
#include "view/audio/InterfaceAudio.h"

using Format = SandboxInputFieldFormat;

namespace {

// In seconds. A held button starts to repeat after HoldDelay and then makes about 1 / 0.05 = 20
// steps per second.
constexpr float HoldDelay = 0.3f;
constexpr float RepeatPause = 0.05f;
constexpr float LargestValue = 1e8f;

// A missing button, or one without PointerEvents, counts as not hovered.
bool IsHovered(const engine::Button* button) {
    const auto* events = button ? button->Object().Get<PointerEvents>() : nullptr;
    return events && events->m_IsHovering;
}

// A callback may replace itself, or destroy the field.
template <class Delegate, class... Arguments>
void Call(Delegate delegate, Arguments... arguments) {
    if (delegate) delegate(SandboxSelectionSet::GetSelectedGameObject(), arguments...);
}

// The units that a field shows behind, and the currency before its number.
std::string WithoutUnits(std::string text) {
    constexpr std::string_view Units[] = {" ", "\t", "°", "º", "²", "$", "s", "%", "m", "/", "W", "u"};
    // Passes repeat until one removes nothing, because a unit can hide another. From "12.5 m/s"
    // the first pass takes "s" and "/", the second "m" and the third the space, which leaves
    // "12.5".
    for (bool found = true; found;) {
        found = false;
        for (const std::string_view unit : Units) {
            if (text.starts_with(unit)) {
                text.erase(0, unit.size());
                found = true;
            }
            if (text.ends_with(unit)) {
                text.erase(text.size() - unit.size());
                found = true;
            }
        }
    }
    return text;
}

}  // namespace

void SandboxInputField::SetCallbacks(AddDeltaDelegate addCallback, SetDelegate setCallback,
                                     RestoreDelegate restoreCallback) {
    m_AddCallback = std::move(addCallback);
    m_SetCallback = std::move(setCallback);
    m_RestoreCallback = std::move(restoreCallback);
}

float SandboxInputField::GetUnmodifiedDelta(Format format) {
    switch (format) {
        case Format::POSX:
        case Format::POSY:
        case Format::HEIGHT:
        case Format::STRETCH:
            return GameUI::m_Instance->m_GridSpacing;
        case Format::WIDTH:
        case Format::SPEED:
        case Format::WEIGHT:
        case Format::PIN_MOTOR_STRENGTH:
        case Format::PIN_TARGET_VELOCITY:
            return 0.5f;
        case Format::TIME_DELAY:
        case Format::BRAKING_FORCE_MULTIPLIER:
        case Format::ACCELERATION:
        case Format::DESIRED_ACCELERATION:
        case Format::SHOCKS_MULTIPLIER:
        case Format::BOUNCINESS:
            return 0.1f;
        case Format::BUDGET:
            return 1000.0f;
        default:
            break;
    }
    // This relies on the order of the enum: a format up to PIN_TARGET_VELOCITY that has no case
    // above steps by 1. A later one without a case gets a warning and a step of 0.
    if (format <= Format::PIN_TARGET_VELOCITY) return 1.0f;
    engine::LogWarning("Unsupported input field format " + engine::NameOf(format));
    return 0.0f;
}

void SandboxInputField::Started() {
    SandboxInputFields::m_InputFields.emplace_back(this);
}

void SandboxInputField::Destroyed() {
    // Started put a reference to this field into the shared list, so it must go when the field
    // does.
    std::erase_if(SandboxInputFields::m_InputFields, [this](const auto& field) { return field == this; });
}

void SandboxInputField::Enabled() {
    m_InputField->m_OnEndEdit.Add(this, [this](const std::string&) { OnEndEdit(); });
    m_ButtonIncrease->m_OnClick.Add(this, [this] { OnIncrease(); });
    m_ButtonDecrease->m_OnClick.Add(this, [this] { OnDecrease(); });
    m_InputField->m_CharacterLimit = CHARACTER_LIMIT;
    m_InputField->m_Keyboard = engine::TextField::Keyboard::Numbers;
    m_InputField->m_SelectionColor = GameUI::m_Instance->m_InputFieldSelectColor;
    // The click that opened the panel may end on one of the buttons.
    m_IgnoreNextIncreaseOrDecrease = GameInput::GetMouseButton(0);
}

// Enabled adds the listeners again each time, so without their removal a field shown twice would
// answer each click twice.
void SandboxInputField::Disabled() {
    m_InputField->m_OnChange.RemoveAll();
    m_InputField->m_OnEndEdit.RemoveAll();
    m_ButtonIncrease->m_OnClick.RemoveAll();
    m_ButtonDecrease->m_OnClick.RemoveAll();
    m_ContinuousHoldActive = false;
}

void SandboxInputField::Update() {
    // Once the button is released, the click that opened the panel is over and the next one
    // counts.
    if (GameInput::GetMouseButtonUp(0)) m_IgnoreNextIncreaseOrDecrease = false;
    UpdateContinuousHold();
}

void SandboxInputField::OnStep(float direction) {
    InterfaceAudio::Play("ui_settings_value_scroll");
    // The exchange clears the flag as it reads it, so at most one click is swallowed.
    if (!std::exchange(m_IgnoreNextIncreaseOrDecrease, false)) Call(m_AddCallback, direction * GetDelta());
}

void SandboxInputField::EndContinuousHold() {
    m_ContinuousHoldActive = false;
    // The steps of a hold are joined into one snapshot on release, so that one undo takes them all
    // back.
    if (std::exchange(m_DoSnapShotWhenContinuousHoldOff, false)) SandboxUndo::SnapShot();
}

void SandboxInputField::UpdateContinuousHold() {
    if (GameInput::GetMouseButtonUp(0) && m_ContinuousHoldActive) EndContinuousHold();
    if (!m_ContinuousHoldActive) {
        // A hold may start anywhere, but its time only grows while the pointer is over one of the
        // two buttons, because OnStepContinuous adds it.
        if (!GameInput::GetMouseButtonDown(0)) return;
        m_ContinuousHoldActive = true;
        m_ContinuousHoldTime = m_NextTickTime = 0.0f;
    }
    if (IsHovered(m_ButtonIncrease)) {
        OnIncreaseContinuous();
        m_DoSnapShotWhenContinuousHoldOff = true;
    }
    if (IsHovered(m_ButtonDecrease)) {
        OnDecreaseContinuous();
        m_DoSnapShotWhenContinuousHoldOff = true;
    }
}

void SandboxInputField::OnStepContinuous(float direction) {
    m_ContinuousHoldTime += engine::Time::UnscaledFrameTime();
    m_NextTickTime += engine::Time::UnscaledFrameTime();
    if (m_NextTickTime <= RepeatPause || m_ContinuousHoldTime <= HoldDelay) return;
    // While HoldDelay runs, m_NextTickTime grows to about 0.3. Without the cap, 0.25 would be left
    // over and cause a step in each of the next few frames. The cap leaves 0.05, enough for one
    // early step.
    m_NextTickTime = std::min(m_NextTickTime - RepeatPause, RepeatPause);
    Call(m_AddCallback, direction * GetDelta());
}

std::string SandboxInputField::TypedNumber() const {
    std::string text = WithoutUnits(m_InputField->Text());
    // In amounts of money a comma stands between thousands, elsewhere it is some players' decimal point.
    if (m_Format != Format::BUDGET) std::replace(text.begin(), text.end(), ',', '.');
    // Drops the second point, which a comma between thousands may have become: "1,234.5" turns
    // into "1.234.5" and then "1.2345".
    const size_t first = text.find('.');
    const size_t second = first == std::string::npos ? first : text.find('.', first + 1);
    if (second != std::string::npos) text.erase(second, 1);
    return text;
}

void SandboxInputField::OnEndEdit() {
    const std::string text = TypedNumber();
    // An empty field, or one with nothing but units, means 0. The test for finite numbers is
    // needed because std::clamp lets NaN through.
    const std::optional<float> value = text.empty() ? 0.0f : ParseNumber(text);
    if (value && std::isfinite(*value))
        Call(m_SetCallback, std::clamp(*value, -LargestValue, LargestValue));
    else
        Call(m_RestoreCallback);
}

FIELDS_OF(SandboxInputField, m_Format, m_InputField, m_ButtonIncrease, m_ButtonDecrease)
