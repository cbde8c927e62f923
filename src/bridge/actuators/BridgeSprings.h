/*
 * Keeps the springs in one static list and offers the calls that create, find, update, save and
 * remove them. Saved springs travel as BridgeSpringProxy, in both directions.
 */
#pragma once

#include <string_view>
#include <vector>

#include "bridge/actuators/SliderDrag.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "records/bridge/BridgeSpringProxy.h"

class BridgeEdge;
class BridgeSpring;
class BridgeSpringSlider;

// The registry of all springs, in the order of their creation.
class BridgeSprings : public SliderDrag {
  public:
    // Limits of the free length divided by the edge's length. The slider runs the other way: its
    // value 0 means 2.0 and its value 1 means 0.5.
    static constexpr float MIN_FREELENGTH_MULTIPLIER = 0.5f;
    static constexpr float MAX_FREELENGTH_MULTIPLIER = 2.0f;
    static constexpr int SPRING_SLIDER_INTERVAL = 5;  // percent; the slider moves in steps of this size

    // These are plain pointers that own nothing, so a spring has to leave the list when it is
    // destroyed.
    static inline LevelScoped<std::vector<BridgeSpring*>> m_BridgeSprings{};

    // `normalizedValue` is the value of the BridgeSpringSlider.
    static BridgeSpring* CreateSpring(BridgeEdge& edge, float normalizedValue, std::string_view guid);
    // Returns null if no enabled spring edge fits or the edge already has a spring.
    static BridgeSpring* CreateSpringFromProxy(const BridgeSpringProxy& proxy);
    static BridgeSpringProxy MakeProxy(const BridgeSpring& spring);
    static void Remove(BridgeEdge& edge);
    static void DestroyAll();
    static BridgeSpring* FindByGuid(std::string_view guid);
    static std::vector<BridgeSpringProxy> Serialize();
    static void Deserialize(const std::vector<BridgeSpringProxy>& proxies);

    static void UpdateManual();
    static void FixedUpdateManual();
    static void SetStressColorForEdge(const BridgeEdge& edge, float stressNormalized);

    static BridgeSpringSlider* GetSpringSliderUnderMouse();
    static bool MouseIsOverSpringSlider();
    static void HideAllUI();
    static void UnHideAllUI();
};
