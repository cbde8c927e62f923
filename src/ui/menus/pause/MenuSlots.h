#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}
class MenuSlot;

// The entries of the open menu, and which of them is selected.
class MenuSlots {
  public:
    static inline std::vector<engine::Ref<MenuSlot>> m_Slots;  // from top to bottom
    static inline int m_SelectedSlotIndex = -1;

    static void Init();
    static void Add(MenuSlot& slot);
    static int GetSlotIndex(const MenuSlot& slot);  // 0 for one that isn't listed
    static MenuSlot* GetSlotUnderPointer();

    static void OnPointerEnterSlot(MenuSlot& slot);
    // When it is another menu than last time.
    static void MaybeResetSelectedSlot(engine::SceneObject& parent);
    static void ResetSelectedSlot();  // to the entry under the pointer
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
