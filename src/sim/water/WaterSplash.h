#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"

class WaterBlock;
namespace engine {
class ParticleSystem;
}

enum class WaterSplashSize { BIG, MEDIUM, SMALL };

// The effects when something falls into the water: spray, a wave and a sound.
class WaterSplash {
  public:
    static inline std::vector<engine::Ref<engine::ParticleSystem>> m_Splashes;

    static void Play(engine::Vector3 pos, engine::Color color, WaterSplashSize splashSize,
                     WaterBlock* waterBlock);
    static void StopAll();
    static void DestroyAll();
    static float GetSplashForce(WaterSplashSize splashSize);
    static const char* GetSplashAudioGroup(WaterSplashSize splashSize);
};
