#pragma once

#include "records/level/SandboxItemType.h"
#include "ui/sandbox/SandboxDropPanel.h"

namespace engine {
class Label;
}

// Every vehicle that the game has, as a picture to place. The line below them tells of the one that is
// pointed at.
class Panel_SandboxCreateVehicles : public SandboxDropPanel {
    FIELDS(Panel_SandboxCreateVehicles)
    engine::Ref<engine::SceneObject> m_TilePrefab;
    engine::Ref<engine::SceneObject> m_Tiles;
    engine::Ref<engine::Label> m_Hint, m_Description;  // one of the two is shown

    void Created() override;

  private:
    void AddTile(engine::SceneObject& prefab, SandboxItemType kind);
    void Describe(const engine::SceneObject* prefab);
};
