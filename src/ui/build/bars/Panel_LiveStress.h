#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

// The gauge that shows the stress of the bridge during a run.
class Panel_LiveStress : public engine::Component {
    FIELDS(Panel_LiveStress)
    engine::Ref<engine::Label> m_StressLabel;
    engine::Ref<engine::Image> m_StressFill;
    engine::Ref<engine::Label> m_Caption;
    engine::Ref<engine::Image> m_Shield;  // replaces the caption in levels where bridges can't break

    void Update() override;
};
