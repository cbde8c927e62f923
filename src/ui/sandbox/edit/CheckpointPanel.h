/*
 * Declares a row with a checkpoint's name and its two buttons, which do nothing until Show has
 * been called.
 */
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
class Checkpoint;

// One row in the list of Panel_SandboxEditVehicleCheckpoints.
class CheckpointPanel : public engine::Component {
    FIELDS(CheckpointPanel)
    engine::Ref<engine::Label> m_DisplayName;
    engine::Ref<engine::Button> m_EditButton, m_DeleteButton;
    // Set by Show and emptied by OnDelete.
    engine::Ref<Checkpoint> m_Checkpoint;

    void Show(Checkpoint& checkpoint);
    void OnEdit();
    void OnDelete();

    void Created() override;
};
