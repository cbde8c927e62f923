#pragma once

#include "engine/scene/Component.h"

class BridgeEdge;

// Shows an edge of the copy in the clipboard (see ClipboardManager). Its model is 1 m long and gets stretched
// to the length of the source. An edge that a paste would leave out is only a red shade.
class ClipboardEdge : public engine::Component {
    FIELDS(ClipboardEdge)

    engine::Ref<engine::SceneObject> m_Body, m_Glow, m_BadGlow;
    engine::Ref<BridgeEdge> m_SourceBridgeEdge;

    void SetBad(bool bad);
    bool IsBad() const { return m_IsBad; }

  private:
    bool m_IsBad = false;
};
