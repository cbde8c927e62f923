#include <algorithm>

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/platform/Window.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "game/input/GameInput.h"
#include "ui/GameUI.h"

namespace {

// Hot spots of the cursors, in pixels from the upper left corner of the picture.
constexpr engine::Vector2 TipOfArrow{2.0f, 2.0f};
constexpr engine::Vector2 MiddleOfCross{16.0f, 16.0f};

bool HasComponent(const engine::SceneObject& object, const engine::TypeInfo& type) {
    return std::ranges::any_of(object.Components(), [&](const auto* part) { return part->Type().IsA(type); });
}

bool AnyUnderPointer(const auto& matches) {
    static std::vector<engine::SceneObject*> hits;
    engine::HitTest(GameInput::GetMousePosition(), GameUI::m_Instance->m_RectTransform, hits);
    return std::ranges::any_of(hits, matches);
}

}  // namespace

void GameUI::SetPointerMode(PointerMode mode) {
    if (mode == m_PointerMode) return;
    switch (mode) {
        case PointerMode::MOVE:
            return SetPointerMove();
        case PointerMode::NORMAL:
            return SetPointerNormal();
        case PointerMode::SELECT_TOGGLE:
            return SetPointerSelectToggle();
        case PointerMode::ERASE:
            return SetPointerErase();
        default:
            engine::LogError("Unsupported pointer mode " + engine::NameOf(mode));
    }
}

void GameUI::SetPointerNormal() {
    SetPointer(PointerMode::NORMAL, m_Instance->m_PointerNormalTexture, TipOfArrow);
}

void GameUI::SetPointerMove() {
    SetPointer(PointerMode::MOVE, m_Instance->m_PointerMoveTexture, MiddleOfCross);
}

void GameUI::SetPointerSelectToggle() {
    SetPointer(PointerMode::SELECT_TOGGLE, m_Instance->m_PointerSelectToggleTexture, TipOfArrow);
}

void GameUI::SetPointerErase() {
    SetPointer(PointerMode::ERASE, m_Instance->m_PointerEraseTexture, TipOfArrow);
}

void GameUI::SetPointer(PointerMode mode, const Texture& cursor, engine::Vector2 hotSpot) {
    engine::Window::SetCursor(cursor.get(), hotSpot);
    m_PointerMode = mode;
}

bool GameUI::IsPointerOverGameObject() {
    return engine::IsPointerOverInterface();
}

bool GameUI::PointerOver(const engine::TypeInfo& type) {
    return AnyUnderPointer([&](const engine::SceneObject* hit) {
        while (hit && !HasComponent(*hit, type)) hit = hit->Parent();
        return hit != nullptr;
    });
}

bool GameUI::PointerOverStrict(const engine::TypeInfo& type) {
    return AnyUnderPointer([&](const engine::SceneObject* hit) { return HasComponent(*hit, type); });
}
