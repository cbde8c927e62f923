#pragma once

#include "level/objects/SolidObjects.h"
#include "level/objects/SupportPillar.h"
#include "records/level/SupportPillarProxy.h"

// The editor's undo leaves these alone, so no record is ever applied to one that stands.
class SupportPillars : public SolidObjects<SupportPillar> {
  public:
    static inline std::vector<SupportPillar*>& m_SupportPillars = m_All;

    static SupportPillar* CreateSupportPillar(const engine::SceneObject* prefab, engine::Vector3 pos,
                                              engine::Quaternion rot) {
        return Create(prefab, pos, rot);
    }
    static void DestroySupportPillar(SupportPillar* supportPillar) { Destroy(supportPillar); }

    static SupportPillarProxy MakeProxy(const SupportPillar& supportPillar);
    static std::vector<SupportPillarProxy> Serialize() { return MakeProxies(MakeProxy); }
    static void Deserialize(const std::vector<SupportPillarProxy>& proxies);
};
