#pragma once

#include <memory>
#include <optional>

#include "engine/scene/Component.h"
#include "online/client/ResponseData.h"

namespace engine {
class Button;
class Image;
class Label;
class RawImage;
}  // namespace engine
class PointerEvents;
class WorkshopSlotGrid;

// The tile of one workshop level.
class WorkshopItemSlot : public engine::Component {
    FIELDS(WorkshopItemSlot)
    engine::Ref<engine::RawImage> m_RawImage;
    engine::Ref<PointerEvents> m_PointerEvents;
    engine::Ref<engine::Button> m_BodyButton, m_EndorseButton;
    engine::Ref<engine::SceneObject> m_Border, m_DownloadedIcon, m_WinIcon;
    engine::Ref<engine::Label> m_NameText, m_CreatedByText, m_EndorsementsText;
    engine::Ref<engine::Image> m_EndorseIcon;

    std::shared_ptr<ResponseData::Item> m_Item;
    engine::Ref<WorkshopSlotGrid> m_SlotGrid;  // null if another panel made the tile
    bool m_ForceShowPanel = false;             // opens Panel_WorkshopItem as soon as the tile is shown

    void Started() override;
    void Enabled() override { UpdateFooter(); }  // the language may have changed
    void Update() override;

    void UpdateFooter();  // call this after setting or renaming the item
    void UpdateEndorsements(int numEndorsements, bool hasPlayerEndorsed);

  private:
    void OnEndorse();
    void OnBody();
    void OnPointerHoverEvent(bool hover);

    std::optional<int> m_ShownEndorsements;
};
