#pragma once

#include "engine/ui/Animator.h"
#include "ui/Window.h"
#include "ui/widgets/DoubleClickDetector.h"

namespace engine {
class Button;
}
class FileSlot;
class Panel_FileLoader;

// Base of the dialogs that load or save a file. They show a list of files, of which one is selected by keys
// or clicks. Activate the object to open such a dialog.
class FileListDialog : public Window, public engine::AnimatorListener {
    FIELDS(FileListDialog)
    static constexpr float SLOT_HEIGHT = 52.0f;  // a row and the gap below it, in canvas units
    static constexpr int MAX_VISIBLE_SLOTS = 8;

    engine::Ref<Panel_FileLoader> m_FileLoader;
    engine::Ref<engine::Button> m_Cancel;
    engine::Ref<engine::Button> m_DeleteButton;
    engine::Ref<engine::Animator> m_Animator;

    FileListDialog() { m_Group = WindowGroup::SaveLoad; }
    FileSlot* GetSelectedSlot() const;  // never a row that is hidden because its file is being deleted
    void RefreshSelectedSlotAfterDelete();
    void Close();

    void Created() override;
    void OnAnimationEventTransitionedOut() override;

  protected:
    virtual void Confirm() = 0;
    virtual void OnDelete() = 0;

    void Show();  // call at the end of Opened, when the list is filled
    void ProcessInput();
    void SelectSlot(FileSlot* slot);  // also scrolls the row into view
    void SelectFirstSlot();
    void SlotClickedCallback(FileSlot& slot);
    void SlotHoverCallback(FileSlot& slot, bool hover);

    int m_SelectedSlotIndex = -1;

  private:
    void ScrollUp();
    void ScrollDown();
    void ScrollTo(int index);
    void MaybeAutoScroll();
    void SetSelectedSlot(FileSlot* slot);

    // Don't select a row only because scrolling has moved it under the pointer.
    bool m_IgnoreFirstHoverChange = false;
    DoubleClickDetector m_LastClickTime;
};
