#pragma once

#include <limits>
#include <memory>

#include "ui/online/workshop/WorkshopTextsDialog.h"

class WorkshopItemSlot;
namespace ResponseData {
struct Item;
}

// Changes the title and description of a level that the player has published. Shown instead of
// Panel_WorkshopItem, and closes by itself when the service has confirmed all changes.
class Panel_WorkshopUpdateItem : public WorkshopTextsDialog {
    FIELDS(Panel_WorkshopUpdateItem)
    using Item = std::shared_ptr<ResponseData::Item>;

    engine::Ref<engine::Button> m_UpdateButton;
    engine::Ref<engine::SceneObject> m_WaitingAnimation;

    void Open(WorkshopItemSlot* slot, Item item);
    void Close() override;

    void Created() override;
    void Update() override;

  private:
    static constexpr int NoChangeExpected = std::numeric_limits<int>::max();

    void OnUpdate();
    // When the reply arrives, the dialog may already show another level than `changed`.
    void OnSetTitleComplete(const Item& changed, const Item& reply);
    void OnSetDescriptionComplete(const Item& changed, const Item& reply);
    void ApplyUpdate(const Item& changed, const Item& reply, std::string ResponseData::Item::*text,
                     const char* failureKey);
    void RefreshWaitingState() const;

    Item m_Item;  // the same record that Panel_WorkshopItem and the tile show
    engine::Ref<WorkshopItemSlot> m_Slot;
    bool m_UploadingTitle = false, m_UploadingDescription = false;
    int m_AutoCloseWhenZero = NoChangeExpected;  // number of changes that aren't confirmed yet
};
