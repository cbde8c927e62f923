#pragma once

#include <memory>
#include <vector>

#include "ui/Window.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
namespace ResponseData {
struct Item;
}
class FileSlot;
class Panel_FileLoader;
class Panel_WorkshopCampaignCreate;

// Lets the author choose which of their published levels to add to the campaign.
class Panel_WorkshopCampaignPickLevel : public Window {
    FIELDS(Panel_WorkshopCampaignPickLevel)
    using Items = std::vector<std::shared_ptr<ResponseData::Item>>;

    engine::Ref<Panel_FileLoader> m_FileLoader;
    engine::Ref<engine::Label> m_NoLevelsText;
    engine::Ref<engine::Button> m_OKButton, m_CancelButton;

    // `whyEmpty` is the key of the text that is shown if there is nothing to choose from.
    void Open(Panel_WorkshopCampaignCreate& editor, const Items& items, int numLevelsInCampaign,
              const char* whyEmpty);
    void Close();
    int NumSelectedSlots() const;

    void Created() override;
    void Update() override;

  private:
    void PopulateSlots(const Items& items);
    void SlotClickedCallback(FileSlot& slot);
    void OnOK();
    void OnCancel();

    engine::Ref<Panel_WorkshopCampaignCreate> m_Editor;
    int m_MaxSelectedSlots = 0;
};
