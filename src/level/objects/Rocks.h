#pragma once

#include "level/objects/Rock.h"
#include "level/objects/SolidObjects.h"
#include "records/level/RockProxy.h"

// All rocks of the level. Creates them and converts them to records and back.
class Rocks : public SolidObjects<Rock> {
  public:
    static inline std::vector<Rock*>& m_Rocks = m_All;

    static Rock* CreateRock(const engine::SceneObject* prefab, engine::Vector3 pos, engine::Quaternion rot) {
        return Create(prefab, pos, rot);
    }
    static void DestroyRock(Rock* rock) { Destroy(rock); }
    static void Hide(bool hidden);  // hidden rocks stay solid

    static RockProxy MakeProxy(const Rock& rock);
    static Rock* CreateRockFromProxy(const RockProxy& proxy);
    static void ApplyProxyToRock(Rock& rock, const RockProxy& proxy);
    static std::vector<RockProxy> Serialize() { return MakeProxies(MakeProxy); }
    static void Deserialize(const std::vector<RockProxy>& proxies);
};
