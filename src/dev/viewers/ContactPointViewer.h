#pragma once

#include "physics/glue/listeners/StepListener.h"

namespace KeloPhysics::Viewers {

// Draws every contact of a step: a white and a red cross on the two surfaces, the normal in blue, and a
// magenta circle whose distance shows the strength of the impulse.
class ContactPointViewer : public StepListener {
    FIELDS(ContactPointViewer)
    float impulseScale = 10.0f;
    bool onlyShowImpulses = false;
    bool drawNormalArrows = false;

    void AfterSolve(std::span<const CollisionInfo> contacts) override;
    void Draw(const CollisionInfo& info) const;
};

}  // namespace KeloPhysics::Viewers
