/*
 * Fills and searches the list of the player's actions, hides presses that have been handled, and
 * settles clashes between keys. Init sends its table of defaults through AddBinding into the
 * shared list m_Bindings, which the lookups then scan from the front. An action that isn't in the
 * list yet gives null, and the clash checks pass over it, so Init has to run before them to have
 * an effect. Two actions clash only if they have both a key and a mode in common.
 */
#include "input/Bindings.h"

#include <algorithm>

#include "input/GameInput.h"

using engine::KeyCode;

namespace {

// Only `binding` loses keys, and each of its two keys is compared with both keys of `other`. If
// CYCLE_SIM_VIEW is on V and the player has put TOGGLE_HUD there, they share a mode (4 & 7 = 4)
// and CYCLE_SIM_VIEW loses V. FLIP_VERTICAL on V does no harm, because 4 & 3 = 0.
void ClearKeysUsedBy(Binding& binding, const Binding& other) {
    if (!binding.SharesModeWith(other)) return;
    if (other.Contains(binding.m_KeyCode)) binding.ClearKeyBinding();
    if (other.Contains(binding.m_AltKeyCode)) binding.ClearAltKeyBinding();
}

}  // namespace

// Actions that are used in different modes can have the same default key.
void Bindings::Init() {
    using namespace engine;
    using enum BindingType;
    using enum KeyCode;
    constexpr auto All = BindingModeFlags::All, Build = BindingModeFlags::Build,
                   Sandbox = BindingModeFlags::Sandbox, BuildAndSandbox = BindingModeFlags::BuildAndSandbox,
                   Simulation = BindingModeFlags::Simulation;
    // The order of the rows becomes the order of the list, and GetBindingUsingKey returns the
    // first match. With the defaults, X therefore finds CUT_SELECTION and not
    // HORIZONTAL_CONSTRAINT, which is further down.
    static constexpr struct {
        BindingType type;
        BindingModeFlags modes;
        const char* name;
        KeyCode key;
        KeyCode altKey = KeyCode::None;
    } Defaults[] = {
        {START_SIM, All, "BINDING_START_SIM", Space},
        {PAUSE_SIM, Simulation, "BINDING_PAUSE_SIM", LetterKey('P')},
        {SANDBOX_BUILD_SIM_CYCLE, BuildAndSandbox, "BINDING_SANDBOX_BUILD_SIM_CYCLE", Tab},
        {UNDO, BuildAndSandbox, "BINDING_UNDO", LetterKey('Z')},
        {REDO, BuildAndSandbox, "BINDING_REDO", LetterKey('Y')},
        {STRESS_VIS, All, "BINDING_STRESS_VIS", LetterKey('T')},
        {GRID, All, "BINDING_GRID", LetterKey('G')},
        {LEVEL_INFO, All, "BINDING_LEVEL_INFO", LetterKey('I')},
        {SPLIT_JOINT, Build, "BINDING_SPLIT_JOINT", LetterKey('J')},
        {MOVE_JOINT, BindingModeFlags::None, "BINDING_MOVE_JOINT", LeftShift, RightShift},  // unused
        {INCREASE_SIM_SPEED, All, "BINDING_INCREASE_SIM_SPEED", Period},
        {DECREASE_SIM_SPEED, All, "BINDING_DECREASE_SIM_SPEED", Comma},
        {DELETE_SELECTION, All, "BINDING_DELETE_SELECTION", LetterKey('D'), Delete},
        {AUTO_TRIANGULATE, All, "BINDING_AUTO_TRIANGULATE", LetterKey('R')},
        {COPY_SELECTION, Build, "BINDING_COPY_SELECTION", LetterKey('C')},
        {CUT_SELECTION, Build, "BINDING_CUT_SELECTION", LetterKey('X')},
        {FLIP_HORIZONTAL, BuildAndSandbox, "BINDING_FLIP_HORIZONTAL", LetterKey('F')},
        {FLIP_VERTICAL, BuildAndSandbox, "BINDING_FLIP_VERTICAL", LetterKey('V')},
        {TOGGLE_HUD, All, "BINDING_TOGGLE_HUD", LetterKey('H')},
        {MULTI_SELECT, All, "BINDING_MULTI_SELECT", LeftAlt, RightAlt},
        {DRAW_BUILD_PAN, All, "BINDING_DRAW_BUILD_PAN", Mouse0},
        {SELECT_INTERRUPT, Build, "BINDING_SELECT_INTERRUPT", Mouse1},
        {ROTATE_SIM_CAMERA, Simulation, "BINDING_ROTATE_SIM_CAMERA", Mouse1},
        {PAN_CAMERA_UP, All, "BINDING_PAN_CAMERA_UP", UpArrow},
        {PAN_CAMERA_LEFT, All, "BINDING_PAN_CAMERA_LEFT", LeftArrow},
        {PAN_CAMERA_DOWN, All, "BINDING_PAN_CAMERA_DOWN", DownArrow},
        {PAN_CAMERA_RIGHT, All, "BINDING_PAN_CAMERA_RIGHT", RightArrow},
        {SELECT_ROAD, Build, "BINDING_SELECT_ROAD", DigitKey(1), KeypadKey(1)},
        {SELECT_WOOD, Build, "BINDING_SELECT_WOOD", DigitKey(2), KeypadKey(2)},
        {SELECT_STEEL, Build, "BINDING_SELECT_STEEL", DigitKey(3), KeypadKey(3)},
        {SELECT_HYDRAULICS, Build, "BINDING_SELECT_HYDRAULICS", DigitKey(4), KeypadKey(4)},
        {SELECT_ROPE, Build, "BINDING_SELECT_ROPE", DigitKey(5), KeypadKey(5)},
        {SELECT_CABLE, Build, "BINDING_SELECT_CABLE", DigitKey(6), KeypadKey(6)},
        {SELECT_SPRING, Build, "BINDING_SELECT_SPRING", DigitKey(7), KeypadKey(7)},
        {MOVE_OFF_GRID, All, "BINDING_MOVE_OFF_GRID", LeftShift, RightShift},
        {HORIZONTAL_CONSTRAINT, Sandbox, "BINDING_HORIZONTAL_CONSTRAINT", LetterKey('X')},
        {VERTICAL_CONSTRAINT, Sandbox, "BINDING_VERTICAL_CONSTRAINT", LetterKey('C')},
        {SCREENSHOT, All, "BINDING_SCREENSHOT", FunctionKey(11)},
        {TRACE_START, Build, "BINDING_TRACE_START", DigitKey(9), KeypadKey(9)},
        {TRACE_FILL, Build, "BINDING_TRACE_FILL", DigitKey(0), KeypadKey(0)},
        {ROTATE_CLIPBOARD_LEFT, Build, "BINDING_ROTATE_CLIPBOARD_LEFT", LetterKey('Q')},
        {ROTATE_CLIPBOARD_RIGHT, Build, "BINDING_ROTATE_CLIPBOARD_RIGHT", LetterKey('E')},
        {TRACE_LOCK_TANGENTS, Build, "BINDING_TRACE_LOCK_TANGENTS", LetterKey('L')},
        {TRACE_SHAPE, Build, "BINDING_TRACE_SHAPE", LetterKey('S')},
        {TRACE_CLEAR, Build, "BINDING_TRACE_CLEAR", Tilde},
        {PAN_WITH_MOUSE, All, "BINDING_PAN_WITH_MOUSE", Mouse2},
        {SHOW_ALL_SPLIT_JOINT_NUMBERS, Build, "BINDING_SHOW_ALL_SPLIT_JOINT_NUMBERS", LetterKey('A')},
        {SAVE, BuildAndSandbox, "BINDING_SAVE", FunctionKey(7)},
        {QUICKSAVE, Sandbox, "BINDING_QUICKSAVE", FunctionKey(6)},
        {LOAD, BuildAndSandbox, "BINDING_LOAD", FunctionKey(8)},
        {EMULATE_MOUSE1, All, "BINDING_EMULATE_RIGHT_CLICK", LeftControl, RightControl},
        {ZOOM_IN, All, "BINDING_ZOOM_IN", Equals, KeypadPlus},
        {ZOOM_OUT, All, "BINDING_ZOOM_OUT", Minus, KeypadMinus},
        {CYCLE_SIM_VIEW, Simulation, "BINDING_CYCLE_SIM_VIEW", LetterKey('V')},
    };
    for (const auto& [type, modes, name, key, altKey] : Defaults) AddBinding(type, name, key, altKey, modes);
}

// An action that is already in the list keeps its keys and modes, so another call of Init doesn't
// undo the player's changes. Adding at the end of a deque doesn't move the existing elements,
// which keeps pointers from GetBinding valid.
void Bindings::AddBinding(BindingType type, const std::string& displayNameLocId, KeyCode key, KeyCode altKey,
                          BindingModeFlags modes) {
    if (!GetBinding(type)) m_Bindings.emplace_back(type, displayNameLocId, key, altKey).m_Modes = modes;
}

Binding* Bindings::GetBinding(BindingType type) {
    for (Binding& binding : m_Bindings)
        if (binding.m_BindingType == type) return &binding;
    return nullptr;
}

// KeyCode::None matches as well: it finds the first action whose main key has been cleared.
Binding* Bindings::GetBindingUsingKey(KeyCode keycode) {
    for (Binding& binding : m_Bindings)
        if (binding.m_KeyCode == keycode) return &binding;
    return nullptr;
}

// Ignores the modes, unlike the clash checks. None counts as used as soon as one action has an
// empty slot.
bool Bindings::IsUsed(KeyCode keycode) {
    return std::ranges::any_of(m_Bindings, [&](const Binding& binding) { return binding.Contains(keycode); });
}

bool Bindings::ConsumePress(BindingType type) {
    // Goes through GameInput, so a press that a tutorial blocks, or that another action overrides,
    // returns false here and stays visible to others.
    if (!GameInput::JustPressed(type)) return false;
    // Can't be null, because JustPressed is false for an action that isn't in the list.
    const Binding& binding = *GetBinding(type);
    // Hide the press from everything that asks later in this frame.
    engine::Input::ConsumePress(binding.m_KeyCode);
    // Either key may have caused the press, so both are hidden.
    engine::Input::ConsumePress(binding.m_AltKeyCode);
    return true;
}

// The tips have no Binding, so this asks the engine directly, and blocks by a tutorial don't
// apply. Once the player gives the key to an action, that action alone gets the press.
bool Bindings::ConsumeTipsKey() {
    if (IsUsed(TIPS_KEY) || !engine::Input::WentDown(TIPS_KEY)) return false;
    engine::Input::ConsumePress(TIPS_KEY);
    return true;
}

// The action named first gives way. The order counts, too: if ZOOM_IN and ZOOM_OUT were on the
// same key, ZOOM_IN would lose it, and ZOOM_OUT would then find no clash with it and keep the key.
// CYCLE_SIM_VIEW is compared with three actions only, so a key that it shares with a different one
// stays.
void Bindings::CheckForSpecialDuplicates() {
    using enum BindingType;
    for (const BindingType type : {ZOOM_IN, ZOOM_OUT, AUTO_TRIANGULATE, TRACE_CLEAR})
        RemoveBindingsIfDuplicated(type);
    for (const BindingType other : {PAUSE_SIM, TOGGLE_HUD, ROTATE_SIM_CAMERA})
        RemoveBindingsIfSpecificDuplicated(CYCLE_SIM_VIEW, other);
}

void Bindings::RemoveBindingsIfDuplicated(BindingType type) {
    Binding* binding = GetBinding(type);
    if (!binding) return;
    // Without this test the action would be compared with itself, find its own keys and lose them.
    for (const Binding& other : m_Bindings)
        if (&other != binding) ClearKeysUsedBy(*binding, other);
}

// The two types must differ, since an action compared with itself would lose its keys.
void Bindings::RemoveBindingsIfSpecificDuplicated(BindingType type, BindingType otherType) {
    Binding* binding = GetBinding(type);
    const Binding* other = GetBinding(otherType);
    if (binding && other) ClearKeysUsedBy(*binding, *other);
}
