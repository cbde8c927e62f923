/*
 * Turns typing, clicks and held presses on one numeric field into changes of the selected object.
 * Input goes through three callbacks, which by default lead to Add, Set and Restore. Add and Set
 * meet in Change, which writes through the format's SandboxProperty, reads the value back,
 * refreshes the text, and either records an undo step or leaves the edit pending. Started installs
 * the default callbacks and registers the field in a shared list until Destroyed, while Enabled
 * and Disabled attach and detach the listeners of the controls.
 */
#include "ui/sandbox/fields/SandboxInputField.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/ParseNumber.h"
#include "input/GameInput.h"
#include "input/HoldRepeat.h"
#include "input/PointerEvents.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "sim/water/WaterBlock.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/sandbox/fields/SandboxInputFields.h"
#include "ui/sandbox/fields/SandboxProperty.h"
#include "view/ScreenMessage.h"
#include "view/audio/InterfaceAudio.h"

using Format = SandboxInputFieldFormat;

// m_LinkedField may stay unset, and Restore checks it. The text field and both buttons must be
// set, because Enabled dereferences them without a check.
FIELDS_OF(SandboxInputField, m_Format, m_InputField, m_ButtonIncrease, m_ButtonDecrease, Optional,
          m_LinkedField)

namespace {

constexpr float MaxTypedValue = 1e8f;

bool IsHovered(const engine::Button* button) {
    const auto* events = button ? button->Object().Get<PointerEvents>() : nullptr;
    return events && events->m_IsHovering;
}

// Empty if the format has no entry, the entry can't be read, or the object has no such value. A
// result therefore proves that Of(format) isn't null, and the callers rely on this when they
// dereference it.
std::optional<float> ValueOf(Format format, const engine::SceneObject* object) {
    const SandboxProperty* property = SandboxProperty::Of(format);
    return property && property->read ? property->read(object) : std::nullopt;
}

// Takes the callback by value, because it may replace itself or destroy the field.
template <class Delegate, class... Arguments>
void Call(Delegate delegate, Arguments... arguments) {
    if (delegate) delegate(SandboxSelectionSet::GetSelectedGameObject(), arguments...);
}

// Adding steps of 0.1 leaves rounding errors. Without this, a value could be next to its limit, and another
// step would change it, but not what the player sees.
float AddStep(float value, float delta) {
    // Snaps to four decimals if that moves the sum by less than a millionth: 2.3000002 becomes
    // 2.3, but 2.30004 stays as it is.
    const float sum = value + delta, rounded = std::round(sum * 1e4f) / 1e4f;
    return std::fabs(sum - rounded) < 1e-6f ? rounded : sum;
}

// The player edits the text that the field shows. Removes its units and currency signs.
std::string WithoutUnits(std::string text) {
    constexpr std::string_view Units[] = {" ", "\t", "°", "º", "²", "$", "s", "%", "m", "/", "W", "u"};
    // Removing one unit can expose another, so this repeats until a pass finds none. "12 m/s²"
    // becomes "12 m" in the first pass, "12 " in the second and "12" in the third. Units in the
    // middle of the text stay.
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

void SandboxInputField::SetCallbacks(Format format) {
    const SandboxProperty* property = SandboxProperty::Of(format);
    // A format that can't be read keeps the present callbacks. One that can be read but not
    // written clears them, so steps and typed numbers have no effect.
    if (!property || !property->read) return;
    if (!property->write) return SetCallbacks({}, {}, {});
    SetCallbacks([this](engine::SceneObject* object, float delta) { Add(object, delta); },
                 [this](engine::SceneObject* object, float value) { Set(object, value); },
                 [this](engine::SceneObject* object) { Restore(object); });
}

void SandboxInputField::ChangeToFormat(Format format) {
    m_Format = format;
    SetCallbacks(format);
}

float SandboxInputField::GetUnmodifiedDelta(Format format) {
    if (const SandboxProperty* property = SandboxProperty::Of(format))
        return property->step == SandboxProperty::GridStep ? GameUI::m_Instance->m_GridSpacing
                                                           : property->step;
    engine::LogWarning("Unsupported input field format " + engine::NameOf(format));
    return 0.0f;
}

void SandboxInputField::Add(engine::SceneObject* object, float delta) {
    const std::optional<float> value = ValueOf(m_Format, object);
    if (!value) return;
    // The entry can't be null here, and an adjust function that looks at the object gets a valid
    // one, because a value has just been read from it.
    const auto adjust = SandboxProperty::Of(m_Format)->adjust;
    const float sum = AddStep(*value, delta);
    Change(object, adjust ? adjust(object, sum) : sum);
}

void SandboxInputField::Set(engine::SceneObject* object, float value) {
    const std::optional<float> actual = Change(object, value);
    if (!actual) return;
    const auto text = SandboxProperty::Of(m_Format)->text;
    // Full turns don't count as a difference: typing 450 asks for 90, so there is no hint if the
    // object then reports 90.
    const float requested = m_Format == Format::ROT ? std::fmod(value, 360.0f) : value;
    if (text(*actual) != text(requested)) ScreenMessage::ShowEditorHint("UI_CLOSEST_VALUE", text(*actual));
}

std::optional<float> SandboxInputField::Change(engine::SceneObject* object, float value) {
    const std::optional<float> before = ValueOf(m_Format, object);
    const SandboxProperty* property = SandboxProperty::Of(m_Format);
    if (!before || !property->write) return std::nullopt;
    const bool isAccepted = property->write(object, value);
    // The setter may have clamped the value, so it is read again. Restore then runs even after a
    // refused write, which replaces the rejected number in the text field.
    const std::optional<float> now = ValueOf(m_Format, object);
    Restore(object);
    if (isAccepted && NeedsSnapShot(*property, object)) {
        if (!SandboxUndo::SnapShotIfChanged()) return std::nullopt;
    } else if (now != before) {
        // The edit stays open. While the mouse button is held, the flag lets EndContinuousHold
        // finish it on release, so a long run of repeats ends up as one undo step.
        SandboxUndo::MarkEditPending();
        if (m_ContinuousHoldActive) m_DoSnapShotWhenContinuousHoldOff = true;
    }
    return isAccepted ? now : std::nullopt;
}

void SandboxInputField::Restore(const engine::SceneObject* object) {
    const std::optional<float> value = ValueOf(m_Format, object);
    if (!value) return;
    m_InputField->SetText(SandboxProperty::Of(m_Format)->text(*value));
    // The linked field reads the value with its own format and passes the call on to its own link.
    // Links must not form a circle, or this would never return.
    if (m_LinkedField) m_LinkedField->Restore(object);
}

bool SandboxInputField::NeedsSnapShot(const SandboxProperty& property,
                                      const engine::SceneObject* object) const {
    switch (property.recorded) {
        case SandboxProperty::Recorded::Always:
            return true;
        case SandboxProperty::Recorded::UnlessHeld:
            return !m_ContinuousHoldActive && !m_ExternalContinuousHoldActive;
        case SandboxProperty::Recorded::WhileVisibleExceptWater:
            return Object().IsActiveInTree() && !object->Get<WaterBlock>();
        case SandboxProperty::Recorded::Never:
            break;
    }
    return false;
}

void SandboxInputField::Started() {
    // Replaces callbacks that were set earlier if the format can be read, so a panel has to
    // install its own after this.
    SetCallbacks(m_Format);
    SandboxInputFields::m_InputFields.emplace_back(this);
}

void SandboxInputField::Destroyed() {
    std::erase_if(SandboxInputFields::m_InputFields, [this](const auto& field) { return field == this; });
}

void SandboxInputField::Enabled() {
    m_InputField->m_OnEndEdit.Add(this, [this](const std::string&) { OnEndEdit(); });
    Connect(*m_ButtonIncrease, this, &SandboxInputField::OnIncrease);
    Connect(*m_ButtonDecrease, this, &SandboxInputField::OnDecrease);
    m_InputField->m_CharacterLimit = CHARACTER_LIMIT;
    m_InputField->m_Keyboard = engine::TextField::Keyboard::Numbers;
    m_InputField->m_SelectionColor = GameUI::m_Instance->m_InputFieldSelectColor;
    // If the press that opened the panel is released over one of the buttons, that isn't a click on it.
    m_IgnoreNextIncreaseOrDecrease = GameInput::GetMouseButton(0);
}

void SandboxInputField::Disabled() {
    m_InputField->m_OnChange.RemoveAll();
    m_InputField->m_OnEndEdit.RemoveAll();
    m_ButtonIncrease->m_OnClick.RemoveAll();
    m_ButtonDecrease->m_OnClick.RemoveAll();
    m_ContinuousHoldActive = m_ExternalContinuousHoldActive = false;
}

void SandboxInputField::Update() {
    if (GameInput::GetMouseButtonUp(0)) m_IgnoreNextIncreaseOrDecrease = false;
    if (m_InputField->HasFocus() && engine::Input::WentDown(engine::KeyCode::Escape)) CancelTyping();
    // Checked after CancelTyping, whose callback may have disabled the field.
    if (IsActiveAndEnabled()) UpdateContinuousHold();
}

void SandboxInputField::CancelTyping() {
    engine::Input::ConsumePress(engine::KeyCode::Escape);  // must not also do something in the game
    // The text is restored before the focus goes. If losing the focus ends the edit, OnEndEdit
    // finds the text of the current value and changes nothing.
    Call(m_RestoreCallback);
    if (IsActiveAndEnabled()) engine::SetFocus(nullptr);
}

void SandboxInputField::OnStep(float direction) {
    InterfaceAudio::Play("ui_settings_value_scroll");
    // An ignored click still makes its sound. It also clears the flag, so the next click counts.
    if (!std::exchange(m_IgnoreNextIncreaseOrDecrease, false)) Call(m_AddCallback, direction * GetDelta());
}

void SandboxInputField::EndContinuousHold() {
    m_ContinuousHoldActive = false;
    if (std::exchange(m_DoSnapShotWhenContinuousHoldOff, false)) SandboxUndo::FinishEdit();
}

void SandboxInputField::UpdateContinuousHold() {
    // Doesn't wait for GetMouseButtonUp: with Control held, the release counts as another button's.
    if (m_ContinuousHoldActive && !GameInput::GetMouseButton(0)) EndContinuousHold();
    if (!m_ContinuousHoldActive) {
        // Needs a fresh press. A button that was already down when the field was enabled doesn't
        // start a hold.
        if (!GameInput::GetMouseButtonDown(0)) return;
        // A press anywhere starts a hold, even far from this field. Steps follow only while the
        // mouse is over one of its two buttons.
        m_ContinuousHoldActive = true;
        m_ContinuousHoldTime = m_NextTickTime = 0.0f;
    }
    if (SandboxSelectionSet::SelectionFollowsMouse()) return;  // the drag may pass over the buttons
    if (IsHovered(m_ButtonIncrease))
        OnIncreaseContinuous();
    else if (IsHovered(m_ButtonDecrease))
        OnDecreaseContinuous();
}

void SandboxInputField::OnStepContinuous(float direction) {
    if (IsRepeatDue(m_ContinuousHoldTime, m_NextTickTime)) Call(m_AddCallback, direction * GetDelta());
}

std::string SandboxInputField::TypedNumber() const {
    std::string text = WithoutUnits(m_InputField->Text());
    // Amounts of money have commas between thousands. Elsewhere, players may type a comma as decimal point.
    if (m_Format != Format::BUDGET) std::replace(text.begin(), text.end(), ',', '.');
    const size_t first = text.find('.');
    // Without the test for npos, adding 1 would wrap around to 0 and search from the start. One
    // surplus point is removed, so "1.2.3" becomes "1.23"; further ones are left for ParseNumber.
    const size_t second = first == std::string::npos ? first : text.find('.', first + 1);
    if (second != std::string::npos) text.erase(second, 1);
    return text;
}

void SandboxInputField::OnEndEdit() {
    // The text shows a rounded value. If the player hasn't changed it, the exact value has to stay.
    const std::optional<float> current = ValueOf(m_Format, SandboxSelectionSet::GetSelectedGameObject());
    if (current && m_InputField->Text() == SandboxProperty::Of(m_Format)->text(*current)) return;
    const std::string text = TypedNumber();
    // An emptied field, or one with nothing but units left in it, means zero. Text that isn't a
    // number brings the old value back.
    const std::optional<float> value = text.empty() ? 0.0f : ParseNumber(text);
    // NaN has to be sorted out first, because std::clamp would let it through.
    if (value && std::isfinite(*value))
        Call(m_SetCallback, std::clamp(*value, -MaxTypedValue, MaxTypedValue));
    else
        Call(m_RestoreCallback);
    // If a press outside the field has ended typing, it looks like a hold, and Set has recorded no step.
    SandboxUndo::FinishEdit();
}
