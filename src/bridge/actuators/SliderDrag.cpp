#include "bridge/actuators/SliderDrag.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "foundation/utils/UtilsLayers.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

void SliderSound::Start(std::string_view id) {
    if (!m_Loop) m_Loop = engine::Sound::Play(id);
}

void SliderSound::Update(float movedShare) {
    constexpr float DecayPerFrame = 0.07f;
    const bool turned = movedShare * m_Loudness < 0.0f;
    if (turned || std::fabs(movedShare) > std::fabs(m_Loudness)) m_Loudness = movedShare;
    if (m_Loop) m_Loop.SetVolume(engine::Lerp(m_Loop.Volume(), std::fabs(m_Loudness), 0.5f));
    m_Loudness = engine::MoveTowards(m_Loudness, 0.0f, DecayPerFrame);
}

void SliderSound::Stop() {
    m_Loop.Stop();
    m_Loop = {};
}

std::span<engine::PolygonCollider2D* const> SlidersUnderMouse(std::span<engine::PolygonCollider2D*> hits,
                                                              uint32_t layerMask) {
    const engine::Camera* camera = Cameras::MainCamera();
    const engine::Vector2 pointer = engine::Input::PointerPosition();
    if (!camera) return {};
    const engine::Ray ray = camera->ScreenRay(pointer);
    const size_t count = engine::Picking::CastRay(ray.origin.XY(), ray.direction.XY(), hits, layerMask);
    if (count == 0 || Utils::GetClosestRaycastHit(pointer, Utils::JOINT_SELECTOR_LAYER_MASK)) return {};
    return hits.first(count);
}

engine::Vector2 OffsetFromPointer(engine::Vector3 sliderPosition, engine::Vector2 pointer) {
    const engine::Camera* camera = Cameras::MainCamera();
    return camera ? camera->WorldToScreen(sliderPosition).XY() - pointer : engine::Vector2();
}
