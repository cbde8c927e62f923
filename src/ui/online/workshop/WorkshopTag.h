#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Label;
class Toggle;
}  // namespace engine
class PointerEvents;

// A toggle for one of the workshop's tags. No panel contains it at present.
class WorkshopTag : public engine::Component {
    FIELDS(WorkshopTag)
    engine::Ref<engine::Label> m_Text;
    engine::Ref<engine::Toggle> m_Toggle;

    void Created() override;
    void SetText(const std::string& text);

  private:
    void OnToggle();

    engine::Ref<PointerEvents> m_TogglePointerEvents;
};
