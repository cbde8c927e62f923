#pragma once

#include "records/level/SandboxItemType.h"
#include "ui/sandbox/SandboxDropdownPanel.h"

namespace engine {
class Label;
}

// The tray from which the player drags vehicles, ships and aircraft into the level. Below their pictures
// stands a description of the one under the pointer, or a hint.
class Panel_SandboxCreateVehicles : public SandboxDropdownPanel {
    FIELDS(Panel_SandboxCreateVehicles)
    engine::Ref<engine::SceneObject> m_TilePrefab;
    engine::Ref<engine::SceneObject> m_Tiles;
    engine::Ref<engine::Label> m_Hint, m_Description;  // only one of the two is shown

    void Created() override;
    // A tile that is hidden under the pointer doesn't tell that the pointer has left it.
    void Opened() override { ShowDescription(nullptr); }

  private:
    void AddTile(engine::SceneObject& prefab, SandboxItemType type);
    void ShowDescription(const engine::SceneObject* prefab);
};
