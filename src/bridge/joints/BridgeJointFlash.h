#pragma once

#include <memory>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {
struct Material;
class MeshRenderer;
}  // namespace engine

// A mesh of the joint, and the material that it gets back after the flash.
struct BridgeJointMesh {
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    std::shared_ptr<const engine::Material> m_OriginalMaterial;
};

// The short yellow glow and sound of a split joint whose parts the hydraulics have joined again.
class BridgeJointFlash : public engine::Component {
    FIELDS(BridgeJointFlash)
    static constexpr float FLASH_DURATION_SECONDS = 0.4f;

    std::shared_ptr<const engine::Material> m_FlashMaterial;
    std::vector<BridgeJointMesh> m_BridgeJointMeshes;
    float m_FlashingElapsedSeconds = 0.0f;
    std::shared_ptr<engine::Material> m_InstantiatedFlashMaterial;

    void Created() override;
    void Destroyed() override;
    void Flash();  // restarts a flash that is still going on, without a second sound
    void UpdateManual();
    void StopFlashing();
    bool IsFlashing() const;
    void SetFlashColor(engine::Color color);

  private:
    void RecordMeshes();
};
