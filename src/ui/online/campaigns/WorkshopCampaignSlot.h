/*
 * Declares one tile of the campaign list. WorkshopCampaignSlotGrid copies it from a prefab and
 * gives it a campaign and a link back to the grid. The tile keeps its own selected state, so the
 * grid finds the selection by asking its tiles.
 */
#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Image;
class Label;
class RawImage;
}  // namespace engine
namespace ResponseData {
struct Campaign;
}
class WorkshopCampaignSlotGrid;

// One campaign in the list, with the picture of its first level.
class WorkshopCampaignSlot : public engine::Component {
    FIELDS(WorkshopCampaignSlot)
    engine::Ref<engine::Button> m_BodyButton, m_EndorseButton;
    engine::Ref<engine::SceneObject> m_SelectedObject, m_DownloadedIcon;
    engine::Ref<engine::RawImage> m_RawImage;
    engine::Ref<engine::Label> m_NameText, m_NameTextSystemFont, m_CreatedByText, m_CreatedByTextSystemFont;
    engine::Ref<engine::Label> m_EndorsementsText, m_ProgressText;
    engine::Ref<engine::Image> m_EndorseIcon, m_ProgressBar;

    std::shared_ptr<ResponseData::Campaign> m_Campaign;
    engine::Ref<WorkshopCampaignSlotGrid> m_SlotGrid;

    void SetSelected(bool isSelected);
    bool IsSelected() const;
    void UpdateBody();

    void Created() override;
    // MakeSlot in the grid also calls UpdateBody once, so a new slot doesn't have to wait for its
    // first frame.
    void Update() override { UpdateBody(); }

  private:
    void UpdateEndorsements();
    void OnEndorse();
    void OnBody();
};
