#pragma once

#include "engine/scene/Component.h"

class BridgeEdge;

// An edge of the floating copy: one unit long, and stretched to the length of its source.
class ClipboardEdge : public engine::Component {
    FIELDS(ClipboardEdge)

    engine::Ref<BridgeEdge> m_SourceBridgeEdge;
    engine::Ref<BridgeEdge> m_PastedBridgeEdge;  // only during a paste
};
