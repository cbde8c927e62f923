#pragma once

#include "engine/Component.h"

// Runs the hydraulic phases of its scene in turn, for as long as one cares to watch.
class PhaseLoop : public engine::Component {
  public:
    FIELDS(PhaseLoop)
    float m_Pause = 2.0f;  // seconds before each phase

    void FixedUpdate() override;

  private:
    float m_Waited = 0.0f;
};
