/*
 * Converts support pillars to proxies and back. Loading skips a record that CreateForProxy
 * rejects, and Place then sets the scale and rebuilds the shapes.
 */
#include "level/objects/SupportPillars.h"

SupportPillarProxy SupportPillars::MakeProxy(const SupportPillar& supportPillar) {
    const engine::Transform& pose = supportPillar.GetTransform();
    return {pose.Position(), pose.LocalScale(), supportPillar.Object().name};
}

void SupportPillars::Deserialize(const std::vector<SupportPillarProxy>& proxies) {
    for (const SupportPillarProxy& proxy : proxies)
        if (SupportPillar* supportPillar = CreateForProxy(proxy))
            supportPillar->Place(proxy.m_Pos, proxy.m_Scale);
}
