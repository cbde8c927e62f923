#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

// What can be done with the selected parts of the bridge, and what they cost.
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
