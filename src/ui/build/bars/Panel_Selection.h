#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

// The buttons that delete, copy and cut the selected parts of the bridge, and the cost of these parts.
class Panel_Selection : public engine::Component {
    FIELDS(Panel_Selection)
    engine::Ref<engine::Button> m_Delete, m_Copy, m_Cut, m_Close;
    engine::Ref<engine::Label> m_Cost;

    void Created() override;
    void Enabled() override;
    void Update() override;

    void OnDelete();
    void OnCopy();
    void OnCut();
    void OnClose();

  private:
    void UpdateCost();
};
