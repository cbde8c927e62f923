/*
 * Applies changes to all pillars of the level at once and converts pillars to records and back. A
 * record is checked before anything is created, then its template is copied, and position and
 * height are applied last.
 */
#include "level/objects/Pillars.h"

#include "engine/render/MeshRenderer.h"
#include "foundation/GameSettings.h"
#include "level/SandboxItem.h"

float Pillars::MAX_HEIGHT() {
    constexpr float RoomAbove = 50.0f;
    // With a world top of 200, pillars could be up to 150 high.
    return GameSettings::WorldMaxY() - RoomAbove;
}

void Pillars::OverrideColor(engine::Color topColor, engine::Color middleColor) {
    for (Pillar* pillar : m_Pillars) pillar->OverrideColor(topColor, middleColor);
}

void Pillars::RemoveOverrideColor() {
    for (Pillar* pillar : m_Pillars) pillar->RemoveOverrideColor();
}

void Pillars::Hide(bool hidden) {
    // Inactive meshes are included because the editor switches them off while it shows outlines.
    // Without that, they would miss the change.
    for (const Pillar* pillar : m_Pillars)
        for (auto* mesh : pillar->Object().GetAllBelow<engine::MeshRenderer>(engine::InactiveToo))
            mesh->SetEnabled(!hidden);
}

PillarProxy Pillars::MakeProxy(const Pillar& pillar) {
    return {pillar.GetTransform().Position(), pillar.m_Height, pillar.Object().name,
            pillar.m_SandboxItem->m_UndoGuid};
}

Pillar* Pillars::CreatePillarFromProxy(const PillarProxy& proxy) {
    if (!AcceptRecord(IsSane(proxy.m_Pos) && IsSane(proxy.m_Height), "pillar")) return nullptr;
    // An unknown template gives null here, which CreatePillar passes on.
    Pillar* pillar = CreatePillar(FindPrefabOfRecord(proxy.m_PrefabName), proxy.m_Pos, {});
    if (pillar) ApplyProxyToPillar(*pillar, proxy);
    return pillar;
}

void Pillars::ApplyProxyToPillar(Pillar& pillar, const PillarProxy& proxy) {
    pillar.GetTransform().SetPosition(proxy.m_Pos);
    // Set directly, so both refreshes have to follow.
    pillar.m_Height = proxy.m_Height;
    pillar.RefreshMeshes();
    pillar.RefreshCollider();
}

void Pillars::Deserialize(const std::vector<PillarProxy>& proxies) {
    for (const PillarProxy& proxy : proxies) CreatePillarFromProxy(proxy);
}
