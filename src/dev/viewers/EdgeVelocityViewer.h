#pragma once

#include "dev/drawing/DrawGuiTextUtil.h"

namespace KeloPhysics::Viewers {

// The speed of each edge that moves, in units a second.
class EdgeVelocityViewer : public LabelViewer {
    FIELDS(EdgeVelocityViewer)
    void Enabled() override;
    void OnGUI(engine::Painter& painter) override;
};

}  // namespace KeloPhysics::Viewers
