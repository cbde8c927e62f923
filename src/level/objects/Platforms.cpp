/*
 * Creates platforms, and converts them to records and back. Deserialize first charges each width
 * to a shared quota, then CreatePlatformFromProxy checks the numbers and builds the platform.
 */
#include "level/objects/Platforms.h"

#include <cmath>

#include "foundation/Prefabs.h"
#include "level/SandboxItem.h"

Platform* Platforms::CreatePlatform(engine::Vector3 pos, engine::Quaternion rot) {
    return Create(Prefabs::Instance().m_Platform, pos, rot);
}

engine::SceneObject& Platforms::GetPlatformNodesContainerTransform() {
    // Made on first use and then shared by later calls.
    if (!m_PlatformNodesContainer) m_PlatformNodesContainer = &engine::SceneObject::Make("SimPlatforms");
    return *m_PlatformNodesContainer;
}

PlatformProxy Platforms::MakeProxy(const Platform& platform) {
    return {platform.GetTransform().Position().XY(),
            platform.m_Width,
            platform.m_Height,
            platform.m_Flipped,
            platform.m_Solid,
            platform.m_SandboxItem->m_UndoGuid};
}

Platform* Platforms::CreatePlatformFromProxy(const PlatformProxy& proxy) {
    const engine::Vector3 pos(proxy.m_Pos, 0.0f);
    // The width only has to be finite because it is cut to MAX_WIDTH later. The height has no such
    // cut.
    if (!AcceptRecord(IsSane(pos) && std::isfinite(proxy.m_Width) && IsSane(proxy.m_Height), "platform"))
        return nullptr;
    Platform* platform = CreatePlatform(pos, {});
    if (platform) ApplyProxyToPlatform(*platform, proxy);
    return platform;
}

// Leaves the position alone: CreatePlatform has set it, and Platform::Duplicate relies on its copy
// staying at the offset.
void Platforms::ApplyProxyToPlatform(Platform& platform, const PlatformProxy& proxy) {
    platform.m_Height = proxy.m_Height;
    platform.m_Width = std::min(proxy.m_Width, MAX_WIDTH);
    platform.m_Flipped = proxy.m_Flipped;
    platform.m_Solid = proxy.m_Solid;
    platform.RefreshMesh();
}

void Platforms::Deserialize(const std::vector<PlatformProxy>& proxies) {
    // Widths up to 20 are free. A platform 25 wide takes 5 from the quota.
    SizeQuota widths("platforms", 20.0f, 10.0f * MAX_WIDTH);
    for (const PlatformProxy& proxy : proxies)
        if (widths.TryUse(std::min(proxy.m_Width, MAX_WIDTH))) CreatePlatformFromProxy(proxy);
}
