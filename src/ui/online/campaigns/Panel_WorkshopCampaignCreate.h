#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ui/Window.h"

namespace engine {
class Button;
class ScrollView;
class TextField;
}  // namespace engine
namespace ResponseData {
struct Campaign;
struct Item;
struct ItemList;
}  // namespace ResponseData
struct CampaignLayoutData;
class FileSlotCampaign;
class EmptyListMessage;

// The editor for the player's own campaigns. The author picks some of their published levels, saves the
// campaign and publishes it. Edits `CampaignLayout::m_CurrentLayout`, or a new campaign if that is empty.
class Panel_WorkshopCampaignCreate : public Window {
    FIELDS(Panel_WorkshopCampaignCreate)
    static constexpr size_t MIN_LEVELS_TO_SUBMIT = 3;

    engine::Ref<engine::SceneObject> m_InputFields, m_WaitAnimation, m_SlotPrefab, m_SlotsParent;
    engine::Ref<engine::SceneObject> m_GoneSlotPrefab;  // for a level that is no longer in the workshop
    engine::Ref<engine::TextField> m_TitleInputField, m_DescriptionInputField, m_WinMessageInputField;
    engine::Ref<engine::Button> m_AddLevelButton, m_RemoveLevelButton, m_MoveUpButton, m_MoveDownButton,
        m_SaveButton, m_DeleteButton, m_SubmitToWorkshopButton;
    engine::Ref<engine::ScrollView> m_LevelList;
    engine::Ref<EmptyListMessage> m_NoItemsMessage;

    std::vector<engine::Ref<FileSlotCampaign>> m_Slots;

    void Open();
    bool HasUnsavedChanges() const;
    void PopulateSlots();  // once the service has listed the player's levels

    // The ids of all levels in their order. Some have no row until the service has listed all of the player's
    // levels, but they stay in the campaign.
    const std::vector<std::string>& GetItemIds() const { return m_ItemIds; }
    bool SlotsContainLevelId(const std::string& levelId) const;
    void AddLevelToCampaign(const std::string& levelId, const std::string& title);

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    using Campaign = std::shared_ptr<ResponseData::Campaign>;

    void UpdateWidgets();

    // Saving, publishing and deleting. A submission keeps its own copy of the campaign, because the player
    // may open another one meanwhile.
    CampaignLayoutData CreateDraft();
    bool CheckTitle() const;
    void TrySave();
    void Write(const CampaignLayoutData& draft);
    void TrySubmit();
    void Submit(const CampaignLayoutData& draft);
    void OnSubmitComplete(CampaignLayoutData draft, const Campaign& campaign,
                          const std::string& failureMessage);
    void OnDelete();
    void DeleteAfterConfirmation(const CampaignLayoutData& layout);

    // The list of levels, in Panel_WorkshopCampaignCreateLevels.cpp.
    void DownloadMyItemsAsync(int page);
    void OnMyItemsDownloaded(int page, const ResponseData::ItemList* list);
    void DisplayLevelsInCampaign();
    const ResponseData::Item* GetMyItem(const std::string& id) const;  // null if it isn't in the list
    size_t CountLevelsLeft() const;
    void DestroySlots();
    void AddSlot(engine::SceneObject& prefab, const std::string& levelId, const std::string& title);
    void RenumberSlotDisplayNames();
    void SelectSlotUnderPointer();
    void SelectSlot(const FileSlotCampaign& selectedSlot);
    int SelectedIndex() const;  // -1 if no row is selected
    std::vector<std::string>::iterator IdOfSlot(int index);
    void OnAddLevel();
    void OpenLevelPicker();
    void RemoveSelectedSlot();
    void MoveSelectedLevel(int direction);

    std::string m_Filename;  // empty until a new campaign is saved for the first time
    std::vector<std::string> m_ItemIds;
    std::vector<std::shared_ptr<ResponseData::Item>> m_MyItems;
    bool m_Downloading = false;
    bool m_DownloadFailed = false;
};
