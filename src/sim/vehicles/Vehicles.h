#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}
namespace KeloPhysics {
struct PolygonShape;
class Vehicle;
}  // namespace KeloPhysics

// The cars of the level. Each run gets fresh ones, where the level puts them.
class Vehicles {
  public:
    struct Spawn {
        engine::Ref<engine::SceneObject> prefab;
        engine::Vector3 position;
        float targetSpeed = 0.0f;
    };
    static inline std::vector<Spawn> m_Spawns;
    static inline std::vector<engine::Ref<KeloPhysics::Vehicle>> m_Vehicles;

    static void Clear();
    static void ResetCheckpoints() {}
    static void EnablePhysics();
    static void UpdateManual();  // draws them between two steps
    static bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape);
};
