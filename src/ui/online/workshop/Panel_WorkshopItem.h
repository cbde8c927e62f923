#pragma once

#include <memory>
#include <string>

#include "engine/scene/Component.h"

class WorkshopItemSlot;
class WorkshopSlotGrid;
namespace ResponseData {
struct Item;
}

// One level of the workshop.
class Panel_WorkshopItem : public engine::Component {
    FIELDS(Panel_WorkshopItem)
    using Item = std::shared_ptr<ResponseData::Item>;

    // A grid gives all five, the gallery no grid, and a campaign neither grid nor slot.
    void Open(WorkshopSlotGrid* slotGrid, WorkshopItemSlot* slot, Item item, int itemIndex, int numItems);
    void Close();
    bool IsEditing() const;  // the dialog for title and description stands in its place
    bool IsPointerOverCreatedByName() const { return false; }
    std::string GetCreatedByToolTipText() const { return {}; }
};
