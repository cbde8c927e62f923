#pragma once

#include <deque>

#include "input/Binding.h"

// The keys of all actions, in the order in which they were registered. A binding stays where it is for good.
class Bindings {
  public:
    static constexpr engine::KeyCode TIPS_KEY = engine::KeyCode::F1;  // while no action uses it
    static inline std::deque<Binding> m_Bindings;

    static void Init();
    static void AddBinding(BindingType type, const std::string& displayNameLocId, engine::KeyCode key,
                           engine::KeyCode altKey, BindingModeFlags modes);
    static Binding* GetBinding(BindingType type);                 // none for an action without keys
    static Binding* GetBindingUsingKey(engine::KeyCode keycode);  // alternative keys don't count

    static bool IsUsed(engine::KeyCode keycode);  // by any action

    // Whether the key of this frame opens or closes a window. Nobody else sees it then, so that the window
    // that it has opened doesn't close at once.
    static bool Take(BindingType type);
    static bool TakeTipsKey();

    // In texts, "$undo" becomes the player's key for that. A finger is shown the button instead.
    static std::string ReplaceTags(std::string text);

    // Actions that came with later releases give up a key that the player already uses for something else
    // in the same mode.
    static void CheckForSpecialDuplicates();
    static void RemoveBindingsIfDuplicated(BindingType type);
    static void RemoveBindingsIfSpecificDuplicated(BindingType type, BindingType otherType);
};
