#pragma once

#include "level/objects/LevelObjects.h"
#include "level/ramps/Ramp.h"
#include "records/level/RampProxy.h"

// All ramps of the level. Creates them and converts them to records and back.
class Ramps : public LevelObjects<Ramp> {
  public:
    static constexpr float THICKNESS = 0.2f;
    static constexpr float MIN_WIDTH = 0.5f;
    static constexpr float MIN_HEIGHT = 0.0f;
    static constexpr int MIN_NUM_SEGMENTS = 1;

    static inline std::vector<Ramp*>& m_Ramps = m_All;

    static Ramp* CreateRamp(engine::Vector3 pos, engine::Quaternion rot);  // without control points
    static void DestroyRamp(Ramp* ramp) { Destroy(ramp); }
    static void AddToSimulation() { ForEachActive(&Ramp::AddToSimulation); }

    static RampProxy MakeProxy(const Ramp& ramp);
    // Updates the record's m_LinePoints if the ramp that it was made from still exists.
    static void MaybeUpdateLinePoints(RampProxy& proxy);
    static Ramp* CreateRampFromProxy(const RampProxy& proxy);
    static void ApplyProxyToRamp(Ramp& ramp, const RampProxy& proxy);
    static std::vector<RampProxy> Serialize() { return MakeProxies(MakeProxy); }
    static void Deserialize(const std::vector<RampProxy>& proxies);
};
