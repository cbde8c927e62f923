#pragma once

#include <string>

#include "engine/math/Box.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {
class BoxCollider;
class Image;
class Label;
}  // namespace engine

// The label that floats above a vehicle, its flag and its checkpoints. It is a text on a plate.
class SandboxItemLabel : public engine::Component {
    FIELDS(SandboxItemLabel)
    engine::Ref<engine::Image> m_Background;
    engine::Ref<engine::Label> m_Text;
    engine::Color m_TextColor = engine::Color::White();
    engine::Color m_TextColorDesaturated{1.0f, 1.0f, 1.0f, 0.5f};
    engine::Color m_BackgroundColor = engine::Color::FromBytes(0, 0, 0, 80);
    engine::Color m_BackgroundColorDesaturated = engine::Color::FromBytes(0, 0, 0, 40);
    engine::Ref<engine::BoxCollider> m_Collider;  // used only to keep labels from overlapping

    void Created() override;

    void UpdateManual(const std::string& text);  // an empty text hides the label
    void KeepClear(const engine::Box& item);     // keeps the plate from covering the bridge and the bars
    void SetDesaturated(bool desaturated);
    static float GetScaleX(size_t numChars);
};
