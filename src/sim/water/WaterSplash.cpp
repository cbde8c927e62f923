/*
 * Plays a splash as spray, ripples and sound. These are independent: without a usable template
 * only the spray is missing, and without a block of water only the ripples. The particle systems
 * that Play creates stay in m_Splashes until DestroyAll, so that all of them can be stopped
 * together.
 */
#include "sim/water/WaterSplash.h"

#include <string>

#include "engine/core/Log.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Prefabs.h"
#include "sim/water/WaterBlock.h"
#include "view/audio/SimAudio.h"

using engine::ParticleSystem;

namespace {

// The red value of a template's color says how white its drops are: 0 gives the color of the water, 1 is
// white.
void TintSpray(ParticleSystem& spray, engine::Color water) {
    // With a red value of 0.25, water whose red is 0.2 gives 0.2 + 0.25 * 0.8 = 0.4. The result
    // overwrites the red value it was based on, so a spray can be tinted only once. Alpha stays
    // that of the template.
    for (engine::Color* color : {&spray.m_Color, &spray.m_EndColor})
        *color = Lerp(water, engine::Color::White(), color->r).WithAlpha(color->a);
}

void WarnOfSize(const char* function, WaterSplashSize splashSize) {
    engine::LogWarning(std::string("Unexpected splash size in ") + function + ": " +
                       std::to_string(static_cast<int>(splashSize)));
}

}  // namespace

void WaterSplash::Play(engine::Vector3 pos, engine::Color color, WaterSplashSize splashSize,
                       WaterBlock* waterBlock) {
    const Prefabs& prefabs = Prefabs::Instance();
    const engine::SceneObject* prefab =
        splashSize == WaterSplashSize::BIG ? prefabs.m_SplashBig : prefabs.m_SplashSmall;
    // The template itself needs a particle system, because the one on the copy is stored and
    // played below.
    if (prefab && prefab->Get<ParticleSystem>()) {
        engine::SceneObject& splash = engine::SceneObject::CopyAt(*prefab, pos, prefab->transform.Rotation());
        // Works on the copy, so the template keeps its red values for the next splash. It comes
        // before Play, so that the first drops have the right color already.
        for (ParticleSystem* spray : splash.GetAllBelow<ParticleSystem>()) TintSpray(*spray, color);
        m_Splashes.emplace_back(splash.Get<ParticleSystem>())->Play();
    }
    // The first node of the water's grid lies half a metre to the left of the mesh's origin.
    if (waterBlock) waterBlock->CreateSplash(pos.x + 0.5f, GetSplashForce(splashSize));
    SimAudio::Play(GetSplashAudioGroup(splashSize), pos, true);
}

void WaterSplash::StopAll() {
    for (ParticleSystem* splash : m_Splashes)
        if (splash) splash->Stop();
}

void WaterSplash::DestroyAll() {
    StopAll();
    for (const ParticleSystem* splash : m_Splashes)
        if (splash) splash->Object().Destroy();
    // Destroying the objects doesn't shorten the list. Without this, it would grow from run to
    // run.
    m_Splashes.clear();
}

float WaterSplash::GetSplashForce(WaterSplashSize splashSize) {
    switch (splashSize) {
        case WaterSplashSize::BIG:
            return 2.5f;
        case WaterSplashSize::MEDIUM:
            return 1.5f;
        case WaterSplashSize::SMALL:
            return 0.6f;
    }
    // Only a value outside the enum's three sizes gets here. It is logged, and gets a force
    // between small and medium.
    WarnOfSize("GetSplashForce", splashSize);
    return 1.0f;
}

const char* WaterSplash::GetSplashAudioGroup(WaterSplashSize splashSize) {
    switch (splashSize) {
        case WaterSplashSize::BIG:
            return "sfx_water_splash_large";
        case WaterSplashSize::MEDIUM:
            return "sfx_water_splash_med";
        case WaterSplashSize::SMALL:
            return "sfx_water_splash_small";
    }
    WarnOfSize("GetSplashAudioGroup", splashSize);
    // The fallback is the medium sound, so a splash of unexpected size can still be heard.
    return "sfx_water_splash_med";
}
