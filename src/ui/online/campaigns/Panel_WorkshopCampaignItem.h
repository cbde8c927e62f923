#pragma once

#include <memory>
#include <string>

#include "engine/scene/Component.h"
#include "ui/widgets/DoubleClickDetector.h"

namespace engine {
class Button;
class Image;
class Label;
class RawImage;
class ScrollView;
}  // namespace engine
namespace ResponseData {
struct Campaign;
struct Item;
}  // namespace ResponseData
class FileSlot;
class Panel_FileLoader;
class PointerEvents;

// Shows the campaign in `CampaignWorkshop::m_CampaignData`: its levels, and details of the selected one.
class Panel_WorkshopCampaignItem : public engine::Component {
    FIELDS(Panel_WorkshopCampaignItem)
    using Campaign = std::shared_ptr<ResponseData::Campaign>;
    using Item = std::shared_ptr<ResponseData::Item>;

    engine::Ref<engine::Label> m_CampaignName, m_CampaignNameSystemFont, m_ByName, m_ByNameSystemFont;
    engine::Ref<engine::Label> m_CampaignDescription, m_CampaignDescriptionSystemFont;
    engine::Ref<engine::Label> m_EndorsementsText, m_LevelIDText, m_NumDownloadsText, m_Progress;
    engine::Ref<engine::Image> m_EndorseIcon;
    engine::Ref<engine::Button> m_CancelButton, m_DuckingButton, m_EndorseButton, m_CopyToClipboardButton,
        m_TrashButton, m_DownloadButton, m_PlayButton;
    engine::Ref<engine::SceneObject> m_DownloadingText, m_DownloadedText, m_PanelWaitAnimation;
    engine::Ref<engine::ScrollView> m_CampaignDescriptionFrame;
    engine::Ref<Panel_FileLoader> m_FileLoader;

    // The selected level.
    engine::Ref<engine::SceneObject> m_LevelInfoPanel, m_ThumbnailWaitAnimation, m_ThumbnailHover;
    engine::Ref<engine::RawImage> m_RawImage;
    engine::Ref<engine::Button> m_ThumbnailButton, m_InfoButton;
    engine::Ref<PointerEvents> m_ThumbnailPointerEvents;
    engine::Ref<engine::Label> m_LevelName, m_LevelNameSystemFont, m_LevelDescription,
        m_LevelDescriptionSystemFont, m_LevelBudget;
    engine::Ref<engine::ScrollView> m_LevelDescriptionFrame;
    engine::Ref<engine::SceneObject> m_Materials, m_RoadIcon, m_WoodIcon, m_SteelIcon, m_HydraulicIcon,
        m_RopeIcon, m_CableIcon, m_SpringIcon;

    void Open(Campaign campaignData);
    void Close();  // only plays the sound; the list of campaigns decides whether this panel is visible
    void OnAnimationEventTransitionedOut();
    Item GetSelectedItem() const;

    // Stores the time of the first play. Later plays don't change it.
    static void SetPersistentCampaignAsPlayed(const std::string& campaignId);
    // Deletes the campaign from the workshop, this device and the list. The status dialog shows the result.
    static void DeleteCampaign(const std::string& campaignId);

    void Created() override;
    void Enabled() override;
    void Update() override;

  private:
    // Functions for the campaign as a whole.
    static bool CampaignNeedsRefreshed(const ResponseData::Campaign& campaignData);
    void OnReadComplete(const std::string& id, const Campaign& campaign);
    void OpenInternal();
    void ShowCampaign();
    void UpdateHeader();
    void UpdateFooter();
    void OnDownload();
    void DownloadNextItem(const Campaign& campaign);
    void OnPayloadDownloadComplete(const Campaign& campaign, bool isStored);
    void OnEndorse();
    void OnCopyToClipboard();
    void OnTrash();
    void OnTrashConfirm(const std::string& campaignId);
    void OnCancel();

    // The campaign's levels, in Panel_WorkshopCampaignItemLevels.cpp.
    void PopulateSlots();
    void RefreshSlotStatus();
    void SetSelectedSlot(int index);
    void SlotClickedCallback(FileSlot& slot);
    void ProcessInput();
    void Scroll(int direction);
    void UpdateLevelInfoPanel();
    void EnableMaterialIcons(const ResponseData::Item& item);
    void OnInfo();
    void OnPlay();

    Campaign m_ShownCampaign;  // the campaign whose levels the rows show
    int m_SelectedSlotIndex = -1;
    DoubleClickDetector m_LastClickTime;
    Item m_PendingPayload;  // the level being downloaded, one at a time
};
