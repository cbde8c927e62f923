#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Button;
}
class FileSlot;
class Panel_FileLoader;
class Panel_WorkshopCampaignCreate;
class WebNotice;

// The workshop's tab of the player's own campaigns: their files as rows, and the chosen one in the editor.
class Panel_WorkshopMyCampaigns : public engine::Component {
    FIELDS(Panel_WorkshopMyCampaigns)
    engine::Ref<engine::SceneObject> m_MyCampaignsParent, m_NoItemsMessage;
    engine::Ref<Panel_FileLoader> m_FileLoader;
    engine::Ref<engine::Button> m_CreateButton;
    engine::Ref<Panel_WorkshopCampaignCreate> m_WorkshopCampaignCreatePanel;
    engine::Ref<WebNotice> m_NoEditorMessage;  // in the editor's place

    void Open();
    void Close();

    // For the editor, after it has saved or deleted a file.
    void RefreshAndSelectNewestSlot();
    void DeleteSlotWithFilename(const std::string& filename);

    // These move the mark, and leave the editor alone until OnEditSelectedSlot.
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

    engine::Ref<FileSlot> m_SelectedSlot;
    bool m_IgnoreFirstHoverChange = false;  // a row that slides under a resting pointer isn't chosen
    bool m_CreatePending = false;           // the editor holds a campaign that has no file yet
};
