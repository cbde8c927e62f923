#pragma once

#include <string>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {
class BoxCollider;
class Collider;
class Image;
class Label;
}  // namespace engine

// The letters that float above a vehicle, its flag and its checkpoints, on a dark plate. They show which of
// these belong together.
class SandboxItemLabel : public engine::Component {
    FIELDS(SandboxItemLabel)
    engine::Ref<engine::Image> m_Background;
    engine::Ref<engine::Label> m_Text;
    engine::Color m_TextColor = engine::Color::White();
    engine::Color m_TextColorDesaturated{1.0f, 1.0f, 1.0f, 0.5f};
    engine::Color m_BackgroundColor = engine::Color::FromBytes(0, 0, 0, 80);
    engine::Color m_BackgroundColorDesaturated = engine::Color::FromBytes(0, 0, 0, 40);
    engine::Ref<engine::BoxCollider> m_Collider;  // only used to keep labels apart

    void Created() override;

    void UpdateManual(const std::string& text);  // hides the label if `text` is empty
    // Call every frame. Moves the visible part next to the item with this collider, to a place where it
    // covers neither the bridge nor the interface.
    void MoveToFreeSpot(const engine::Collider& collider);
    void SetDesaturated(bool desaturated);
    static float GetScaleX(size_t numChars);

  private:
    ptrdiff_t m_Spot = 0;  // index of the place that MoveToFreeSpot has chosen; 0 is above the item
    int m_FramesOfBuilding = 0;
};
