#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
struct KeloTwitchBan;

// The row of a muted viewer, with a button that lifts the ban.
class KeloTwitchMuteSlot : public engine::Component {
    FIELDS(KeloTwitchMuteSlot)
    engine::Ref<engine::Label> m_Name;  // a label that doesn't interpret markup
    engine::Ref<engine::Label> m_NameSystemFont;
    engine::Ref<engine::Button> m_RemoveButton;
    std::shared_ptr<KeloTwitchBan> m_Ban;

    void Init(std::shared_ptr<KeloTwitchBan> ban);

    void Created() override;

  private:
    void OnRemoveButton();
};
