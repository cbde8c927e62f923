#pragma once

#include "engine/render/MeshRenderer.h"

class BridgeJoint;

// The two white ends of a joint, or the bolts of a piston there. The mesh is one of them, in its own middle.
// An anchor lies in the ground, which would leave only scraps of them to be seen, so they are drawn in front
// of it.
class JointCap : public engine::MeshRenderer {
  public:
    FIELDS(JointCap)
    engine::Ref<BridgeJoint> m_Joint;  // by default the one to which the cap belongs

    void Created() override;
    engine::Box WorldBounds() const override;
    void Draw(engine::DrawList& list) const override;
};
