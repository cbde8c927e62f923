#include "bridge/tools/Grip.h"

#include "engine/core/Time.h"
#include "engine/platform/Fingers.h"
#include "engine/render/Camera.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

void Grip::Take(engine::Vector3 place) {
    m_Start = engine::Input::PointerPosition();
    m_Offset = OffsetFromPointer(place, m_Start);
    m_Drags = false;
    // Without a new press, a long press has just switched from drawing to moving, and can't be a tap any
    // more.
    const bool isPress = engine::Input::AnyKeyWentDown();
    const float longest = engine::Input::IsFinger() ? LongestTap : m_LongestClick;
    m_EndOfTap = engine::Time::HandNow() + (isPress ? longest : 0.0f);
}

bool Grip::Drags() {
    // How far the pointer has to move, in pixels: less for a mouse than for a finger, and less once the press
    // was too long for a tap.
    const float slipOfTap = engine::Fingers::Slip() * (engine::Input::IsFinger() ? 1.0f : 0.5f);
    const float slip = engine::Time::HandNow() < m_EndOfTap ? slipOfTap : 0.25f * slipOfTap;
    const bool isAlone = GameInput::GetNumFingers() <= 1 && !engine::Input::IsPinch();
    m_Drags = m_Drags || (isAlone && Distance(engine::Input::PointerPosition(), m_Start) > slip);
    return m_Drags;
}

engine::Vector3 Grip::Target() const {
    // A second finger makes this a pinch, and the dragged thing returns to its start.
    const engine::Vector2 pointer = engine::Input::IsPinch() ? m_Start : engine::Input::PointerPosition();
    return Utils::GetWorldPointFromScreenPos(pointer + m_Offset);
}

bool Grip::IsTaken() {
    return GameStateCommonInput::IgnoreKeyboardInput();
}

engine::Vector2 OffsetFromPointer(engine::Vector3 place, engine::Vector2 pointer) {
    const engine::Camera* camera = Cameras::MainCamera();
    return camera ? camera->WorldToScreen(place).XY() - pointer : engine::Vector2();
}
