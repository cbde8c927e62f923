/*
 * Opens the protected list functions of LevelObjects to the rest of the game for pillars, and adds
 * the conversion to records. Pillars enter the list on creation and leave it when they are
 * destroyed.
 */
#pragma once

#include "level/objects/LevelObjects.h"
#include "level/objects/Pillar.h"
#include "records/level/PillarProxy.h"

// All pillars of the level. Creates them and converts them to records and back.
class Pillars : public LevelObjects<Pillar> {
  public:
    static constexpr float MIN_HEIGHT = 1.0f;
    static float MAX_HEIGHT();

    static inline std::vector<Pillar*>& m_Pillars = m_All;

    static Pillar* CreatePillar(const engine::SceneObject* prefab, engine::Vector3 pos,
                                engine::Quaternion rot) {
        // Registers the pillar at once. Pillar::Started does so again, which has no effect because
        // the list ignores duplicates.
        return Create(prefab, pos, rot);
    }
    static void DestroyPillar(Pillar* pillar) { Destroy(pillar); }
    static void OverrideColor(engine::Color topColor, engine::Color middleColor);
    static void RemoveOverrideColor();
    static void Hide(bool hidden);

    static PillarProxy MakeProxy(const Pillar& pillar);
    static Pillar* CreatePillarFromProxy(const PillarProxy& proxy);
    static void ApplyProxyToPillar(Pillar& pillar, const PillarProxy& proxy);
    // Only active pillars are saved, so one deleted in this frame is left out.
    static std::vector<PillarProxy> Serialize() { return MakeProxies(MakeProxy); }
    static void Deserialize(const std::vector<PillarProxy>& proxies);
};
