/*
 * Converts rocks to proxies and back, and hides their meshes. Loading creates the rock from its
 * prefab first, then applies mirroring, position and scale.
 */
#include "level/objects/Rocks.h"

#include "engine/render/MeshRenderer.h"
#include "level/SandboxItem.h"

void Rocks::Hide(bool hidden) {
    for (const Rock* rock : m_Rocks) rock->m_MeshRenderer->SetEnabled(!hidden);
}

RockProxy Rocks::MakeProxy(const Rock& rock) {
    return {rock.GetTransform().Position(), rock.GetTransform().LocalScale(), rock.Object().name,
            rock.IsFlipped(), rock.m_SandboxItem->m_UndoGuid};
}

Rock* Rocks::CreateRockFromProxy(const RockProxy& proxy) {
    Rock* rock = CreateForProxy(proxy);
    // CreateForProxy returns null for a record that it rejects; such a rock is skipped.
    if (rock) ApplyProxyToRock(*rock, proxy);
    return rock;
}

void Rocks::ApplyProxyToRock(Rock& rock, const RockProxy& proxy) {
    // Flip comes before Place, which rebuilds the polygon shapes at the final position and scale.
    if (proxy.m_Flipped != rock.IsFlipped()) rock.Flip(proxy.m_Flipped);
    rock.Place(proxy.m_Pos, proxy.m_Scale);
}

void Rocks::Deserialize(const std::vector<RockProxy>& proxies) {
    for (const RockProxy& proxy : proxies) CreateRockFromProxy(proxy);
}
