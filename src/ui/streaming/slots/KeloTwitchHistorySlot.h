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

// A row of the history: one of the streamer's own bridges. A click loads it again.
class KeloTwitchHistorySlot : public engine::Component {
    FIELDS(KeloTwitchHistorySlot)
    engine::Ref<engine::Button> m_Button;
    engine::Ref<engine::Label> m_Name;
    engine::Ref<engine::Image> m_Underline;  // its object is active for the bridge that was loaded again
    engine::Ref<PointerEvents> m_PointerEvents;
    std::shared_ptr<KeloTwitchAutoSave> m_AutoSave;

    void Init(std::shared_ptr<KeloTwitchAutoSave> autoSave);

    void Created() override;

  private:
    void OnHoverChange(bool hover);
    void OnLoadAutoSave();
};
