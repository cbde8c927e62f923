#pragma once

#include <deque>
#include <vector>

#include "input/Binding.h"

// All actions with their keys. Pointers to a Binding stay valid.
class Bindings {
  public:
    // Shows the tips, unless an action uses this key.
    static constexpr engine::KeyCode TIPS_KEY = engine::KeyCode::F1;
    static inline std::deque<Binding> m_Bindings;

    static void Init();
    static void AddBinding(BindingType type, const std::string& displayNameLocId, engine::KeyCode key,
                           engine::KeyCode altKey, BindingModeFlags modes);
    static Binding* GetBinding(BindingType type);                 // null if the action isn't in the list
    static Binding* GetBindingUsingKey(engine::KeyCode keycode);  // ignores alternative keys

    static bool IsUsed(engine::KeyCode keycode);  // as a key of any action

    // Returns whether the action's key was pressed in this frame, and hides that from all others. Use this
    // for keys that open and close the same window: otherwise the new window would see the press, too, and
    // close at once.
    static bool ConsumePress(BindingType type);
    static bool ConsumeTipsKey();

    // Actions whose buttons are in the phone's overflow menu, behind the button "…".
    static inline std::vector<BindingType> m_InOverflowMenu;
    // Replaces tags such as "$undo" in a text by the player's key for the action (BindingTags.cpp). If the
    // player uses a finger or there is no key, the action's button is shown instead.
    static std::string ReplaceTags(std::string text);

    // Removes the default keys of actions that were added in later releases, if the player already uses these
    // keys for something else in the same mode.
    static void CheckForSpecialDuplicates();
    static void RemoveBindingsIfDuplicated(BindingType type);
    static void RemoveBindingsIfSpecificDuplicated(BindingType type, BindingType otherType);
};
