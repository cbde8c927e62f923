#pragma once

#include <optional>

#include "engine/scene/Ref.h"
#include "records/bridge/BridgeEdgeProxy.h"

class BridgeSpringSlider;
class PistonSlider;

class GameStateBuild {
  public:
    static inline bool m_CameraInTransition = false;
    static inline engine::Ref<BridgeSpringSlider> m_HoverBridgeSpringSlider;
    static inline engine::Ref<PistonSlider> m_HoverPistonSlider;
    static inline std::optional<BridgeEdgeProxy> m_FirstBreakEdgeProxy;

    // The edge that gave way first, to be shown to the player after the run.
    static bool FirstBreakHasBeenSet() { return m_FirstBreakEdgeProxy.has_value(); }
    static void SetFirstBreakEdge(const BridgeEdgeProxy& proxy) { m_FirstBreakEdgeProxy = proxy; }
    static void ClearFirstBreakEdge() { m_FirstBreakEdgeProxy.reset(); }
};
