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

// How the level editor shows water: a dashed line along the surface, and a text with its width and height.
class WaterRuler : public engine::Component {
    FIELDS(WaterRuler)
    engine::Ref<engine::Label> m_Text;
    engine::Ref<engine::Line> m_VectorLine;

    void Destroyed() override;

    void Enable();
    void Disable();
    // `worldPos` is the middle of the surface.
    void UpdateManual(engine::Vector3 worldPos, float width, float height, engine::Color color);
    void UpdateVectorLine(engine::Vector3 worldPos, float width, float height, engine::Color color);
    void UpdateText(engine::Vector3 worldPos, float width, float height);

  private:
    void UpdatePosition(engine::Vector3 worldPos);

    // What the text shows now, and the version of the texts that worded it.
    float m_LastWidthForText = std::numeric_limits<float>::max();
    float m_LastHeightForText = std::numeric_limits<float>::max();
    uint32_t m_TextsVersion = 0;
};
