#pragma once

#include "dev/drawing/DrawGuiTextUtil.h"

namespace KeloPhysics::Viewers {

// Shows the speed of each moving edge, in units per second.
class EdgeVelocityViewer : public LabelViewer {
    FIELDS(EdgeVelocityViewer)
    void Enabled() override;
    void OnGUI(engine::Painter& painter) override;
};

}  // namespace KeloPhysics::Viewers
