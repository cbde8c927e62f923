#pragma once

#include "level/objects/SolidObjects.h"
#include "level/objects/SupportPillar.h"
#include "records/level/SupportPillarProxy.h"

// All support pillars of the level. Creates them and converts them to records and back. Unlike the other
// lists, it has no function that applies a record to an existing object: the editor's undo brings deleted
// support pillars back, but never changes those that stand.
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
