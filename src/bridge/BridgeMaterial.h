#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "physics/bodies/EdgeMaterial.h"
#include "records/bridge/BridgeMaterialType.h"

// What an edge is made of: its price, how long one piece may be, and how it behaves under load.
class BridgeMaterial : public engine::Component {
    FIELDS(BridgeMaterial)

    BridgeMaterialType m_MaterialType = BridgeMaterialType::INVALID;
    float m_PricePerMeter = 0.0f;
    float m_MaxLength = 0.0f;  // metres; above 1000: no limit
    std::shared_ptr<const KeloPhysics::EdgeMaterial> m_EdgeMaterial;

    bool HasUnlimitedLength() const { return m_MaxLength > 1000.0f; }
};
