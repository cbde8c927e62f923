/*
 * Keeps the level's platforms in the one list that LevelObjects provides, and gives the size
 * limits and default size of a platform. Serialize turns the list into proxies through MakeProxy,
 * and Deserialize takes such proxies back. All members are static, so the whole program shares one
 * list.
 */
#pragma once

#include "level/objects/LevelObjects.h"
#include "level/objects/Platform.h"
#include "records/level/PlatformProxy.h"

// All platforms of the level. Creates them and converts them to records and back.
class Platforms : public LevelObjects<Platform> {
  public:
    static constexpr float THICKNESS = 0.2f;
    static constexpr float MIN_WIDTH = 1.0f;
    static constexpr float MAX_WIDTH = 1000.0f;
    static constexpr float MIN_HEIGHT = 0.0f;
    static constexpr float DEFAULT_WIDTH = 4.0f;
    static constexpr float DEFAULT_HEIGHT = 4.0f;

    // A second name for m_All, not a copy: a platform added to or removed from either is changed
    // in both.
    static inline std::vector<Platform*>& m_Platforms = m_All;

    static Platform* CreatePlatform(engine::Vector3 pos, engine::Quaternion rot);
    static void DestroyPlatform(Platform* platform) { Destroy(platform); }
    static void AddToSimulation() { ForEachActive(&Platform::AddToSimulation); }
    // The parent of the physics nodes of platforms and ramps.
    static engine::SceneObject& GetPlatformNodesContainerTransform();

    static PlatformProxy MakeProxy(const Platform& platform);
    static Platform* CreatePlatformFromProxy(const PlatformProxy& proxy);
    static void ApplyProxyToPlatform(Platform& platform, const PlatformProxy& proxy);
    static std::vector<PlatformProxy> Serialize() { return MakeProxies(MakeProxy); }
    static void Deserialize(const std::vector<PlatformProxy>& proxies);

  private:
    static inline engine::Ref<engine::SceneObject> m_PlatformNodesContainer;
};
