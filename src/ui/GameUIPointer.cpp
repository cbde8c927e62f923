/*
 * Answers whether the pointer is over the interface at all, or over an object with a component of
 * a given type. The typed queries hit-test GameUI's rectangle at the mouse position and differ in
 * whether a hit's ancestors count too.
 */
#include <algorithm>

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/platform/Window.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "input/GameInput.h"
#include "ui/GameUI.h"

// The part of GameUI that tells what is under the pointer.

namespace {

bool HasComponent(const engine::SceneObject& object, const engine::TypeInfo& type) {
    return std::ranges::any_of(object.Components(), [&](const auto* part) { return part->Type().IsA(type); });
}

bool AnyUnderPointer(const auto& matches) {
    static std::vector<engine::SceneObject*> hits;
    engine::HitTest(GameInput::GetMousePosition(), GameUI::m_Instance->m_RectTransform, hits);
    return std::ranges::any_of(hits, matches);
}

}  // namespace

bool GameUI::IsPointerOverGameObject() {
    return engine::IsPointerOverInterface();
}

bool GameUI::PointerOver(const engine::TypeInfo& type) {
    // Climbs from each hit towards the root, so a label inside a button also counts as the button.
    // hit ends as null when no ancestor matches.
    return AnyUnderPointer([&](const engine::SceneObject* hit) {
        while (hit && !HasComponent(*hit, type)) hit = hit->Parent();
        return hit != nullptr;
    });
}

bool GameUI::PointerOverStrict(const engine::TypeInfo& type) {
    return AnyUnderPointer([&](const engine::SceneObject* hit) { return HasComponent(*hit, type); });
}
