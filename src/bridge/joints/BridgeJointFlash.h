#pragma once

#include <memory>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {
struct Material;
class MeshRenderer;
}  // namespace engine

struct BridgeJointMesh {
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    std::shared_ptr<const engine::Material> m_OriginalMaterial;
};

// The short glow of a joint that hydraulics have put together.
class BridgeJointFlash : public engine::Component {
    FIELDS(BridgeJointFlash)
    static constexpr float FLASH_DURATION_SECONDS = 0.4f;

    std::shared_ptr<const engine::Material> m_FlashMaterial;
    std::vector<BridgeJointMesh> m_BridgeJointMeshes;
    float m_FlashingElapsedSeconds = 0.0f;
    std::shared_ptr<engine::Material> m_InstantiatedFlashMaterial;

    void Created() override;
    void Destroyed() override;
    void Flash();  // again before it ended: from the start, without a second sound
    void UpdateManual();
    void StopFlashing();
    bool IsFlashing() const;
    void SetFlashColor(engine::Color color);
};
