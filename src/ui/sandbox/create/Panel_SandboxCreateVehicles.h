#pragma once

#include "records/level/SandboxItemType.h"
#include "ui/sandbox/SandboxDropPanel.h"

namespace engine {
class Label;
}

// The tray with a tile for each vehicle. The line below the tiles describes the vehicle that the pointer is
// over.
class Panel_SandboxCreateVehicles : public SandboxDropPanel {
    FIELDS(Panel_SandboxCreateVehicles)
    engine::Ref<engine::SceneObject> m_TilePrefab;
    engine::Ref<engine::SceneObject> m_Tiles;
    engine::Ref<engine::Label> m_Hint, m_Description;  // only one of the two is visible

    void Created() override;

  private:
    void AddTile(engine::SceneObject& prefab, SandboxItemType kind);
    void Describe(const engine::SceneObject* prefab);
};
