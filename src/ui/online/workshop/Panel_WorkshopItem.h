#pragma once

#include <memory>
#include <optional>
#include <string>

#include "ui/menus/MenuWindow.h"
#include "ui/widgets/DoubleClickDetector.h"

class Panel_WorkshopUpdateItem;
class PointerEvents;
class WorkshopItemSlot;
class WorkshopSlotGrid;
namespace engine {
class Image;
class Label;
struct Picture;
class RawImage;
class ScrollView;
}  // namespace engine
namespace ResponseData {
struct Item;
}

// One level of the workshop, with everything that the player can do with it. Shown above the workshop or the
// gallery.
class Panel_WorkshopItem : public MenuWindow {
    FIELDS(Panel_WorkshopItem)
    using Item = std::shared_ptr<ResponseData::Item>;

    engine::Ref<Panel_WorkshopUpdateItem> m_WorkshopUpdateItemPanel;  // set by GameUI
    // m_DuckingButton is the area around the window; a click there closes the window.
    engine::Ref<engine::Button> m_NextButton, m_PrevButton, m_ImageButton, m_CancelButton, m_DuckingButton;
    engine::Ref<engine::Button> m_EndorseButton, m_FollowButton;
    engine::Ref<engine::Image> m_EndorseIcon, m_FollowIcon;
    std::shared_ptr<const engine::Picture> m_HeartOutlineSprite, m_HeartSolidSprite;
    engine::Ref<engine::Label> m_Title, m_TitleSystemFont, m_CreatedByName, m_CreatedByNameSystemFont;
    engine::Ref<engine::Label> m_Endorsements;
    engine::Ref<engine::SceneObject> m_WaitingAnimation, m_PlayEditButtons;
    engine::Ref<engine::Button> m_PlayButton, m_EditButton, m_TrashButton, m_GalleryButton,
        m_CopyToClipboardButton;
    engine::Ref<engine::Label> m_Description, m_DescriptionSystemFont;
    engine::Ref<engine::ScrollView> m_DescriptionScrollRect;
    engine::Ref<engine::Label> m_AutoplayText, m_Budget, m_Resources, m_WinRateText, m_LevelIDText,
        m_NumDownloadsText;
    engine::Ref<engine::Image> m_WinRateIcon;
    engine::Ref<PointerEvents> m_WinRateIconPointerEvents;
    engine::Ref<engine::RawImage> m_RawImage;

    Item m_Item;
    engine::Ref<WorkshopItemSlot> m_Slot;
    engine::Ref<WorkshopSlotGrid> m_SlotGrid;
    int m_ItemIndex = 0, m_NumItems = 0;  // counted over all pages of the grid

    // A grid passes all five arguments. The gallery passes no grid, and a campaign neither grid nor slot.
    void Open(WorkshopSlotGrid* slotGrid, WorkshopItemSlot* slot, Item item, int itemIndex, int numItems);
    void Close();
    bool IsEditing() const;  // the dialog for title and description is shown instead of this panel
    void UpdateHeader();
    void UpdateFooter();
    bool IsPointerOverCreatedByName() const;
    std::string GetCreatedByToolTipText() const;

    // The index of a tile on its page. Despite the names, `videoIndex` is that of a level, counted over all
    // pages.
    int SlotIndexFromVideoIndex(int videoIndex) const;
    bool IsLastSlot(int slotIndex) const;

    void Created() override;
    void Opened() override;
    void Update() override;
    void OnAnimationEventTransitionedOut() override;

  private:
    void ProcessInput();
    void ProcessHeader();
    void UpdateSubscribersCount();
    std::string FormatNumDownloads() const;
    void UpdateEndorsements(int numEndorsements, bool hasPlayerEndorsed);
    void RefreshFollowButtonIcon();
    void SetWaiting(bool isWaiting);

    // Panel_WorkshopItemActions.cpp
    void OnDuckingClicked();
    void OnEndorse();
    void OnFollow();
    void OnGallery();
    void OnCopyToClipboard();
    void OnEdit();
    void OnTrash();
    void OnTrashConfirm();
    static void OnWorkshopDeleteComplete(const std::string& failureMessage, WorkshopItemSlot* slot);
    void OnNext();
    void OnPrev();
    void OpenNeighbour(int step);

    // Panel_WorkshopItemPlaying.cpp
    void OnImage();
    void OnPlay();
    void DownloadItem();
    void OnPayloadDownloadComplete(const Item& item, const std::string& failure);
    static void DisplayDownloadFailedPopup();
    void Play();

    std::optional<int> m_ShownDownloads;
    DoubleClickDetector m_LastClickTime;  // of a click on the picture
    bool m_PlayAfterDownload = false;
    bool m_FollowStatusOnOpen = false;
};
