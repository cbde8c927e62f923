/*
 * Lets a joint light up and fade by lending its meshes a glowing material. Flash swaps the
 * material in and enters the joint in BridgeJoints::m_FlashingJoints, UpdateManual fades it, and
 * StopFlashing puts the recorded materials back. Being in that list is what counts as flashing.
 */
#include "bridge/joints/BridgeJointFlash.h"

#include <algorithm>

#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/render/MeshRenderer.h"
#include "view/audio/SimAudio.h"

FIELDS_OF(BridgeJointFlash, m_FlashMaterial)

void BridgeJointFlash::Created() {
    RecordMeshes();
}

void BridgeJointFlash::RecordMeshes() {
    m_BridgeJointMeshes.clear();
    for (engine::MeshRenderer* renderer : Object().GetAllBelow<engine::MeshRenderer>(engine::InactiveToo))
        m_BridgeJointMeshes.push_back({renderer, renderer->m_Material});
}

void BridgeJointFlash::Destroyed() {
    StopFlashing();
}

void BridgeJointFlash::Flash() {
    const bool wasFlashing = IsFlashing();
    // Must not happen during a flash, or the flash material would be recorded as the original.
    if (!wasFlashing) RecordMeshes();  // the joint may have got some of its parts since it was created
    if (!m_InstantiatedFlashMaterial && m_FlashMaterial)
        m_InstantiatedFlashMaterial = std::make_shared<engine::Material>(*m_FlashMaterial);
    for (const BridgeJointMesh& mesh : m_BridgeJointMeshes)
        if (mesh.m_MeshRenderer && m_InstantiatedFlashMaterial)
            mesh.m_MeshRenderer->m_Material = m_InstantiatedFlashMaterial;
    // A repeated call restarts the fade, without a second list entry or sound.
    m_FlashingElapsedSeconds = 0.0f;
    if (wasFlashing) return;
    BridgeJoints::m_FlashingJoints.push_back(this);
    SimAudio::Play("sfx_simulation_hydraulic_connect", GetTransform().Position(), true);
}

void BridgeJointFlash::UpdateManual() {
    m_FlashingElapsedSeconds += engine::Time::FrameTime();
    // This removes the joint from m_FlashingJoints, so a loop over that list must allow for it.
    if (m_FlashingElapsedSeconds > FLASH_DURATION_SECONDS) return StopFlashing();
    constexpr engine::Color Yellow = engine::Color::FromBytes(255, 235, 4);
    // Fades slowly at both ends: after a quarter of the time the fraction is about 0.16, after
    // half 0.5.
    const float fraction = engine::SmoothStep(0.0f, 1.0f, m_FlashingElapsedSeconds / FLASH_DURATION_SECONDS);
    SetFlashColor(Lerp(Yellow, engine::Color::Black(), fraction));
}

void BridgeJointFlash::StopFlashing() {
    SetFlashColor(engine::Color::Black());
    std::erase(BridgeJoints::m_FlashingJoints, this);
    for (const BridgeJointMesh& mesh : m_BridgeJointMeshes)
        if (mesh.m_MeshRenderer) mesh.m_MeshRenderer->m_Material = mesh.m_OriginalMaterial;
}

bool BridgeJointFlash::IsFlashing() const {
    const auto& flashing = BridgeJoints::m_FlashingJoints;
    return std::find(flashing.begin(), flashing.end(), this) != flashing.end();
}

void BridgeJointFlash::SetFlashColor(engine::Color color) {
    if (m_InstantiatedFlashMaterial) m_InstantiatedFlashMaterial->m_EmissionColor = color;
}
