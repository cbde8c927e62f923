#pragma once

#include <cstdint>
#include <limits>

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Label;
class Line;
}  // namespace engine

// Water as the editor draws it: a dashed line along the surface, and its measures.
class WaterRuler : public engine::Component {
    FIELDS(WaterRuler)
    engine::Ref<engine::Label> m_Text;
    engine::Ref<engine::Line> m_VectorLine;

    void Destroyed() override;

    void Enable();
    void Disable();
    // The position is the middle of the surface.
    void UpdateManual(engine::Vector3 worldPos, float width, float height, engine::Color color);
    void UpdateVectorLine(engine::Vector3 worldPos, float width, float height, engine::Color color);
    void UpdateText(engine::Vector3 worldPos, float width, float height);

  private:
    void UpdatePlace(engine::Vector3 worldPos);

    float m_LastWidthForText = std::numeric_limits<float>::max();
    float m_LastHeightForText = std::numeric_limits<float>::max();
    uint32_t m_TextsVersion = 0;
};
