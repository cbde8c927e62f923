#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}
class MenuSlot;

// The entries of the menu that is open, and which of them is selected. Used by Panel_PauseMenu.
class MenuSlots {
  public:
    static inline std::vector<engine::Ref<MenuSlot>> m_Slots;  // from top to bottom
    static inline int m_SelectedSlotIndex = -1;

    static void Init();
    static void Add(MenuSlot& slot);
    static int GetSlotIndex(const MenuSlot& slot);  // 0 if the slot isn't in the list
    static MenuSlot* GetSlotUnderPointer();

    static void OnPointerEnterSlot(MenuSlot& slot);
    // Resets the selection if `parent` isn't the menu that was open last time.
    static void MaybeResetSelectedSlot(engine::SceneObject& parent);
    static void ResetSelectedSlot();  // selects the entry under the pointer, if any
    static void ForceClearSelection();
    static void UpdateSelectedSlot();

    static void ProcessInput();
    static void ScrollUp();
    static void ScrollDown();
    static void DoActionForSelectedSlot();

  private:
    static int Count() { return static_cast<int>(m_Slots.size()); }

    static inline engine::Ref<engine::SceneObject> m_LastParent;
};
