#pragma once

#include <limits>
#include <memory>

#include "ui/online/workshop/WorkshopTextsDialog.h"

class WorkshopItemSlot;
namespace ResponseData {
struct Item;
}

// Changes the title and the description of a level that the player has shared. It stands in for the item
// view, and closes by itself when the service has confirmed every change.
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
    // The answer may come when the dialog has gone on to another level than the one that was changed.
    void OnSetTitleComplete(const Item& changed, const Item& answer);
    void OnSetDescriptionComplete(const Item& changed, const Item& answer);
    void TakeChange(const Item& changed, const Item& answer, std::string ResponseData::Item::*text,
                    const char* failureKey);
    void ShowWhetherWaiting() const;

    Item m_Item;  // the very one that the item view and the tile show
    engine::Ref<WorkshopItemSlot> m_Slot;
    bool m_UploadingTitle = false, m_UploadingDescription = false;
    int m_AutoCloseWhenZero = NoChangeExpected;  // changes that are not confirmed yet
};
