#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine
class PointerEvents;
struct KeloTwitchAutoSave;

// The row of a bridge that the streamer has put aside. A click brings it back.
class KeloTwitchHistorySlot : public engine::Component {
    FIELDS(KeloTwitchHistorySlot)
    engine::Ref<engine::Button> m_Button;
    engine::Ref<engine::Label> m_Name;
    engine::Ref<engine::Image> m_Underline;  // its object is on for the one that was brought back
    engine::Ref<PointerEvents> m_PointerEvents;
    std::shared_ptr<KeloTwitchAutoSave> m_AutoSave;

    void Init(std::shared_ptr<KeloTwitchAutoSave> autoSave);

    void Created() override;

  private:
    void OnHoverChange(bool hover);
    void OnLoadAutoSave();
};
