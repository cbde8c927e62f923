#include "bridge/tools/PointerDrag.h"

#include "engine/core/Time.h"
#include "engine/platform/Fingers.h"
#include "engine/render/Camera.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

void PointerDrag::Start(engine::Vector3 position) {
    m_Start = engine::Input::PointerPosition();
    m_Offset = OffsetFromPointer(position, m_Start);
    m_HasMoved = false;
    // Without a new press, a long press has just switched from drawing to moving, and can't be a tap any
    // more.
    const bool isPress = engine::Input::AnyKeyWentDown();
    const float seconds = engine::Input::IsFinger() ? MaxTapSeconds : m_MaxClickSeconds;
    m_EndOfTap = engine::Time::RealNow() + (isPress ? seconds : 0.0f);
}

bool PointerDrag::HasMoved() {
    // Less for a mouse than for a finger, and less once the press was too long for a tap.
    const float tapRadius = engine::Fingers::TapRadius() * (engine::Input::IsFinger() ? 1.0f : 0.5f);
    const float radius = engine::Time::RealNow() < m_EndOfTap ? tapRadius : 0.25f * tapRadius;
    const bool isSingle = GameInput::GetNumFingers() <= 1 && !engine::Input::IsPinch();
    m_HasMoved = m_HasMoved || (isSingle && Distance(engine::Input::PointerPosition(), m_Start) > radius);
    return m_HasMoved;
}

engine::Vector3 PointerDrag::Target() const {
    // A second finger makes this a pinch, and the dragged thing returns to its start.
    const engine::Vector2 pointer = engine::Input::IsPinch() ? m_Start : engine::Input::PointerPosition();
    return Utils::GetWorldPointFromScreenPos(pointer + m_Offset);
}

bool PointerDrag::MustEnd() {
    return GameStateCommonInput::IgnoreKeyboardInput();
}

engine::Vector2 OffsetFromPointer(engine::Vector3 position, engine::Vector2 pointer) {
    const engine::Camera* camera = Cameras::MainCamera();
    return camera ? camera->WorldToScreen(position).XY() - pointer : engine::Vector2();
}
