#pragma once

#include "dev/drawing/DrawGuiTextUtil.h"

namespace KeloPhysics::Viewers {

// Shows the mass of each node except anchors, including what the node's edges add to it.
class NodeMassViewer : public LabelViewer {
    FIELDS(NodeMassViewer)
    int fontSize = 24;
    engine::Color backgroundColor = engine::Color::FromBytes(34, 140, 34, 77);

    void Enabled() override;
    void OnValidate() const { DrawGuiTextUtil::InitGuiStyle(backgroundColor, fontSize); }
    void OnGUI(engine::Painter& painter) override;
};

}  // namespace KeloPhysics::Viewers
