#pragma once

#include <string_view>
#include <vector>

#include "bridge/actuators/SliderDrag.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "records/bridge/PistonProxy.h"

class BridgeEdge;
class BridgeJoint;
class Piston;
class PistonSlider;
namespace engine {
class SceneObject;
}

// The registry of all pistons, in the order of their creation.
class Pistons : public SliderDrag {
  public:
    // Of the physics of every piston: metres per second, and metres per second squared.
    static constexpr float MAX_SPEED = 1.0f;
    static constexpr float MAX_ACCELERATION = 0.25f;

    static inline LevelScoped<std::vector<Piston*>> m_Pistons{};

    // Returns null if there is no hydraulic edge between the joints. `normalizedValue` is the value of the
    // PistonSlider.
    static Piston* CreatePiston(BridgeJoint* jointA, BridgeJoint* jointB, float normalizedValue,
                                std::string_view guid);
    static Piston* CreatePistonFromProxy(const PistonProxy& proxy);
    static PistonProxy MakeProxy(const Piston& piston);
    static void DestroyPiston(Piston* piston);
    static void DestroyAll();
    static Piston* GetPistonOnEdge(const BridgeEdge* edge);
    // A deleted edge is only hidden, so that undo can bring it back. Its piston has to be hidden with it.
    static void EnableOnEdge(const BridgeEdge* edge);
    static void DisableOnEdge(const BridgeEdge* edge);
    static Piston* FindByGuid(std::string_view guid);
    static int GetNumPistons();
    static std::vector<PistonProxy> Serialize();
    static void Deserialize(const std::vector<PistonProxy>& proxies);

    static void UpdateManual();
    static PistonSlider* GetPistonSliderUnderMouse();
    static bool MouseIsOverPistonSlider();
    static void HideAllUI();
    static void UnHideAllUI();
    // The pinions are the bolts at a piston's ends. One is shown at each joint, even where several pistons
    // meet.
    static void EnablePinions();
    static void DisablePinions();
    static bool PinionIsActiveOnJoint(const BridgeJoint* joint);

  private:
    static inline engine::Ref<engine::SceneObject> m_PistonsContainer;
};
