#include "bridge/actuators/SliderDrag.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "bridge/actuators/EdgeSlider.h"
#include "bridge/tools/CurrentTool.h"
#include "bridge/tools/FingerPicking.h"
#include "bridge/tools/Grip.h"
#include "engine/picking/Picking.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/UtilsLayers.h"
#include "sim/hydraulics/PhaseChoice.h"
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

EdgeSlider* SliderUnderMouse(uint32_t layerMask) {
    const engine::Camera* camera = Cameras::MainCamera();
    const engine::Vector2 pointer = engine::Input::PointerPosition();
    if (engine::Input::IsFinger()) {
        const engine::SceneObject* handle = FindNearestHandle(pointer);
        return handle ? handle->Get<EdgeSlider>() : nullptr;
    }
    if (!camera) return nullptr;
    engine::PolygonCollider2D* hits[32];
    const engine::Ray ray = camera->ScreenRay(pointer);
    const size_t count = engine::Picking::CastRay(ray.origin.XY(), ray.direction.XY(), hits, layerMask);
    if (count == 0 || Utils::GetClosestRaycastHit(pointer, Utils::JOINT_SELECTOR_LAYER_MASK)) return nullptr;
    const auto distanceTo = [&](const EdgeSlider& slider) {
        return OffsetFromPointer(slider.GetTransform().Position(), pointer).Length();
    };
    EdgeSlider* nearest = nullptr;
    for (const engine::PolygonCollider2D* hit : std::span(hits, count)) {
        auto* slider = hit->Object().GetInParents<EdgeSlider>();
        const bool isShown = slider && slider->m_Handle && slider->m_Handle->IsOn();
        if (isShown && (!nearest || distanceTo(*slider) < distanceTo(*nearest))) nearest = slider;
    }
    return nearest;
}

EdgeSlider* PressedSlider() {
    const bool canTake =
        Grip::CanTakeHold() && CurrentTool::GetMode() == GameToolModeType::BUILD && !PhaseChoice::IsOpen();
    return canTake ? SliderUnderMouse(Utils::PISTON_LAYER_MASK | Utils::SPRING_LAYER_MASK) : nullptr;
}

engine::Vector2 OffsetFromPointer(engine::Vector3 sliderPosition, engine::Vector2 pointer) {
    const engine::Camera* camera = Cameras::MainCamera();
    return camera ? camera->WorldToScreen(sliderPosition).XY() - pointer : engine::Vector2();
}
