/*
 * Holds the list of key bindings: fills it with defaults, looks bindings up and resolves clashes
 * between keys. Init adds only types that the list lacks, so bindings already present keep their
 * keys. CheckForSpecialDuplicates then takes keys away from a few chosen actions if others use
 * them too. Sharing is otherwise allowed, and no binding is ever removed from the list here; it
 * only loses keys.
 */
#include "game/input/Bindings.h"

using engine::KeyCode;

namespace {

// The two keys are checked separately, and only the first argument loses any. If another action
// uses Equals, ZOOM_IN loses that key but keeps KeypadPlus.
void ClearKeysUsedBy(Binding& binding, const Binding& other) {
    if (other.Contains(binding.m_KeyCode)) binding.ClearKeyBinding();
    if (other.Contains(binding.m_AltKeyCode)) binding.ClearAltKeyBinding();
}

}  // namespace

// Actions of different modes share keys.
void Bindings::Init() {
    using namespace engine;
    using enum BindingType;
    using enum KeyCode;
    // The order counts when the list starts out empty, because GetBindingUsingKey returns the
    // first match. For the letter V that is FLIP_VERTICAL, not CYCLE_SIM_VIEW.
    static constexpr struct {
        BindingType type;
        const char* name;
        KeyCode key;
        KeyCode altKey = None;
    } Defaults[] = {
        {START_SIM, "BINDING_START_SIM", Space},
        {PAUSE_SIM, "BINDING_PAUSE_SIM", LetterKey('P')},
        {SANDBOX_BUILD_SIM_CYCLE, "BINDING_SANDBOX_BUILD_SIM_CYCLE", Tab},
        {UNDO, "BINDING_UNDO", LetterKey('Z')},
        {REDO, "BINDING_REDO", LetterKey('Y')},
        {STRESS_VIS, "BINDING_STRESS_VIS", LetterKey('T')},
        {GRID, "BINDING_GRID", LetterKey('G')},
        {LEVEL_INFO, "BINDING_LEVEL_INFO", LetterKey('I')},
        {SPLIT_JOINT, "BINDING_SPLIT_JOINT", LetterKey('J')},
        {MOVE_JOINT, "BINDING_MOVE_JOINT", LeftShift, RightShift},
        {INCREASE_SIM_SPEED, "BINDING_INCREASE_SIM_SPEED", Period},
        {DECREASE_SIM_SPEED, "BINDING_DECREASE_SIM_SPEED", Comma},
        {DELETE_SELECTION, "BINDING_DELETE_SELECTION", LetterKey('D'), Delete},
        {AUTO_TRIANGULATE, "BINDING_AUTO_TRIANGULATE", LetterKey('R')},
        {COPY_SELECTION, "BINDING_COPY_SELECTION", LetterKey('C')},
        {CUT_SELECTION, "BINDING_CUT_SELECTION", LetterKey('X')},
        {FLIP_HORIZONTAL, "BINDING_FLIP_HORIZONTAL", LetterKey('F')},
        {FLIP_VERTICAL, "BINDING_FLIP_VERTICAL", LetterKey('V')},
        {TOGGLE_HUD, "BINDING_TOGGLE_HUD", LetterKey('H')},
        {MULTI_SELECT, "BINDING_MULTI_SELECT", LeftAlt, RightAlt},
        {DRAW_BUILD_PAN, "BINDING_DRAW_BUILD_PAN", Mouse0},
        {SELECT_INTERRUPT, "BINDING_SELECT_INTERRUPT", Mouse1},
        {ROTATE_SIM_CAMERA, "BINDING_ROTATE_SIM_CAMERA", Mouse1},
        {PAN_CAMERA_UP, "BINDING_PAN_CAMERA_UP", UpArrow},
        {PAN_CAMERA_LEFT, "BINDING_PAN_CAMERA_LEFT", LeftArrow},
        {PAN_CAMERA_DOWN, "BINDING_PAN_CAMERA_DOWN", DownArrow},
        {PAN_CAMERA_RIGHT, "BINDING_PAN_CAMERA_RIGHT", RightArrow},
        {SELECT_ROAD, "BINDING_SELECT_ROAD", DigitKey(1), KeypadKey(1)},
        {SELECT_WOOD, "BINDING_SELECT_WOOD", DigitKey(2), KeypadKey(2)},
        {SELECT_STEEL, "BINDING_SELECT_STEEL", DigitKey(3), KeypadKey(3)},
        {SELECT_HYDRAULICS, "BINDING_SELECT_HYDRAULICS", DigitKey(4), KeypadKey(4)},
        {SELECT_ROPE, "BINDING_SELECT_ROPE", DigitKey(5), KeypadKey(5)},
        {SELECT_CABLE, "BINDING_SELECT_CABLE", DigitKey(6), KeypadKey(6)},
        {SELECT_SPRING, "BINDING_SELECT_SPRING", DigitKey(7), KeypadKey(7)},
        {MOVE_OFF_GRID, "BINDING_MOVE_OFF_GRID", LeftShift, RightShift},
        {HORIZONTAL_CONSTRAINT, "BINDING_HORIZONTAL_CONSTRAINT", LetterKey('X')},
        {VERTICAL_CONSTRAINT, "BINDING_VERTICAL_CONSTRAINT", LetterKey('C')},
        {SCREENSHOT, "BINDING_SCREENSHOT", FunctionKey(11)},
        {TRACE_START, "BINDING_TRACE_START", DigitKey(9), KeypadKey(9)},
        {TRACE_FILL, "BINDING_TRACE_FILL", DigitKey(0), KeypadKey(0)},
        {ROTATE_CLIPBOARD_LEFT, "BINDING_ROTATE_CLIPBOARD_LEFT", LetterKey('Q')},
        {ROTATE_CLIPBOARD_RIGHT, "BINDING_ROTATE_CLIPBOARD_RIGHT", LetterKey('E')},
        {TRACE_LOCK_TANGENTS, "BINDING_TRACE_LOCK_TANGENTS", LetterKey('L')},
        {TRACE_SHAPE, "BINDING_TRACE_SHAPE", LetterKey('S')},
        {TRACE_CLEAR, "BINDING_TRACE_CLEAR", Tilde},
        {PAN_WITH_MOUSE, "BINDING_PAN_WITH_MOUSE", Mouse2},
        {SHOW_ALL_SPLIT_JOINT_NUMBERS, "BINDING_SHOW_ALL_SPLIT_JOINT_NUMBERS", LetterKey('A')},
        {SAVE, "BINDING_SAVE", FunctionKey(7)},
        {QUICKSAVE, "BINDING_QUICKSAVE", FunctionKey(6)},
        {LOAD, "BINDING_LOAD", FunctionKey(8)},
        {EMULATE_MOUSE1, "BINDING_EMULATE_RIGHT_CLICK", LeftControl, RightControl},
        {ZOOM_IN, "BINDING_ZOOM_IN", Equals, KeypadPlus},
        {ZOOM_OUT, "BINDING_ZOOM_OUT", Minus, KeypadMinus},
        {CYCLE_SIM_VIEW, "BINDING_CYCLE_SIM_VIEW", LetterKey('V')},
    };
    for (const auto& [type, name, key, altKey] : Defaults) AddBinding(type, name, key, altKey);
}

// Only the type decides whether a binding exists. One whose keys were cleared still counts, so
// calling Init again doesn't bring its default keys back.
void Bindings::AddBinding(BindingType type, const std::string& displayNameLocId, KeyCode key,
                          KeyCode altKey) {
    if (!GetBinding(type)) m_Bindings.emplace_back(type, displayNameLocId, key, altKey);
}

// The pointer leads to the element in the list itself, so clearing a key through it changes the
// real binding. It is null for a type that hasn't been added.
Binding* Bindings::GetBinding(BindingType type) {
    for (Binding& binding : m_Bindings)
        if (binding.m_BindingType == type) return &binding;
    return nullptr;
}

// Compares the main key only: keypad 1, the alternative key of SELECT_ROAD, doesn't lead to that
// binding by default.
Binding* Bindings::GetBindingUsingKey(KeyCode keycode) {
    for (Binding& binding : m_Bindings)
        if (binding.m_KeyCode == keycode) return &binding;
    return nullptr;
}

void Bindings::CheckForSpecialDuplicates() {
    using enum BindingType;
    // These four give way to any other action. The order settles clashes among themselves: if
    // ZOOM_IN and ZOOM_OUT share a key, ZOOM_IN is checked first and loses it, and ZOOM_OUT then
    // finds no clash and keeps it.
    for (const BindingType type : {ZOOM_IN, ZOOM_OUT, AUTO_TRIANGULATE, TRACE_CLEAR})
        RemoveBindingsIfDuplicated(type);
    // CYCLE_SIM_VIEW gives way to these three only. It may share V with FLIP_VERTICAL, as it does
    // by default, but loses V if PAUSE_SIM is moved there.
    for (const BindingType other : {PAUSE_SIM, TOGGLE_HUD, ROTATE_SIM_CAMERA})
        RemoveBindingsIfSpecificDuplicated(CYCLE_SIM_VIEW, other);
}

void Bindings::RemoveBindingsIfDuplicated(BindingType type) {
    Binding* binding = GetBinding(type);
    if (!binding) return;
    // The binding has to be left out of its own check, or it would find its own keys in the list
    // and lose both. Addresses are compared because the pointer refers to an element of this same
    // list.
    for (const Binding& other : m_Bindings)
        if (&other != binding) ClearKeysUsedBy(*binding, other);
}

// Checks a single pair and takes keys from the first type only, so the order of the arguments
// decides which action keeps a shared key. If either type has no binding, nothing changes.
void Bindings::RemoveBindingsIfSpecificDuplicated(BindingType type, BindingType otherType) {
    Binding* binding = GetBinding(type);
    const Binding* other = GetBinding(otherType);
    if (binding && other) ClearKeysUsedBy(*binding, *other);
}
