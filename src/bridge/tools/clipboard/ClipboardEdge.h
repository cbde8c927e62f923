#pragma once

#include "engine/scene/Component.h"

class BridgeEdge;

// An edge of the floating copy: one unit long, and stretched to the length of its source. One that a paste
// would leave out is only a red shade.
class ClipboardEdge : public engine::Component {
    FIELDS(ClipboardEdge)

    engine::Ref<engine::SceneObject> m_Body, m_Glow, m_BadGlow;
    engine::Ref<BridgeEdge> m_SourceBridgeEdge;

    void SetBad(bool bad);
    bool IsBad() const { return m_IsBad; }

  private:
    bool m_IsBad = false;
};
