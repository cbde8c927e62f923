#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Button;
}
class FileSlot;
class Panel_FileLoader;
class Panel_WorkshopCampaignCreate;
class EmptyListMessage;

// The workshop's tab of the player's own campaigns: a list of their files, and an editor for the selected
// one.
class Panel_WorkshopMyCampaigns : public engine::Component {
    FIELDS(Panel_WorkshopMyCampaigns)
    engine::Ref<engine::SceneObject> m_MyCampaignsParent, m_NoItemsMessage;
    engine::Ref<Panel_FileLoader> m_FileLoader;
    engine::Ref<engine::Button> m_CreateButton;
    engine::Ref<Panel_WorkshopCampaignCreate> m_WorkshopCampaignCreatePanel;
    engine::Ref<EmptyListMessage> m_NoEditorMessage;  // shown in place of the editor

    void Open();
    void Close();

    // Called by the editor after it has saved or deleted a file.
    void RefreshAndSelectNewestSlot();
    void DeleteSlotWithFilename(const std::string& filename);

    // These only move the selection. The editor stays as it is until OnEditSelectedSlot is called.
    void SlotHoverCallback(FileSlot& slot, bool hover);
    void ScrollUp() { Scroll(-1); }
    void ScrollDown() { Scroll(1); }
    void OnEditSelectedSlot();

    void Created() override;
    void Update() override;

  private:
    void PopulateSlots();
    void SelectFirstSlot();
    void SetSelectedSlot(FileSlot* slot);
    void SlotClickedCallback(FileSlot& slot);
    void Scroll(int direction);
    void MaybeAutoScroll();
    void OnCreate();
    void StartNewCampaign();
    void AskBeforeLosingChanges(std::function<void()> openOther);
    bool IsEditing() const { return m_SelectedSlot || m_CreatePending; }

    engine::Ref<FileSlot> m_SelectedSlot;
    // A row that scrolls under the resting pointer must not be selected.
    bool m_IgnoreFirstHoverChange = false;
    bool m_CreatePending = false;  // the editor holds a campaign that has no file yet
};
