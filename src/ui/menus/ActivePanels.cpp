/*
 * Keeps the open panels in a list and answers questions about them from the settings in their
 * Window components. The last entry is the top panel. Entries whose object is gone or has no
 * Window stay in the list, but match none of the questions about settings.
 */
#include "ui/menus/ActivePanels.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Animator.h"
#include "ui/Window.h"

namespace {

const Window* WindowOf(const engine::Ref<engine::SceneObject>& panel) {
    return panel ? panel->Get<Window>() : nullptr;
}

bool Any(const auto& matches) {
    return std::ranges::any_of(ActivePanels::m_Panels, [&](const auto& panel) {
        const Window* window = WindowOf(panel);
        return window && matches(*window);
    });
}

}  // namespace

void ActivePanels::Add(engine::SceneObject& panel) {
    // A panel that is already listed keeps its place. Adding A, B and A again leaves B on top.
    if (std::find(m_Panels.begin(), m_Panels.end(), &panel) == m_Panels.end()) m_Panels.emplace_back(&panel);
}

void ActivePanels::Remove(const engine::SceneObject& panel) {
    std::erase_if(m_Panels, [&](const auto& item) { return item == &panel; });
}

bool ActivePanels::None() {
    return m_Panels.empty();
}

bool ActivePanels::AreAllClosing() {
    // The test for None is needed because all_of is true for an empty list. One panel without an
    // Animator is enough to make the answer false.
    return !None() && std::ranges::all_of(m_Panels, [](const auto& panel) {
        const auto* animator = panel ? panel->template Get<engine::Animator>() : nullptr;
        return animator && animator->IsClosing();
    });
}

bool ActivePanels::IsTopPanel(const engine::SceneObject& panel) {
    return !m_Panels.empty() && m_Panels.back() == &panel;
}

bool ActivePanels::AnyBlocksKeys() {
    return Any([](const Window& window) {
        using enum WindowBlocksKeys;
        // A window set to OnTop stops blocking as soon as another panel is opened over it, while
        // Always also counts further down in the list.
        return window.m_BlocksKeys == Always || (window.m_BlocksKeys == OnTop && IsTopPanel(window.Object()));
    });
}

bool ActivePanels::AnyLocksCamera() {
    return Any([](const Window& window) { return window.m_LocksCamera; });
}

bool ActivePanels::AnyInGroup(WindowGroup group) {
    return Any([&](const Window& window) { return window.m_Group == group; });
}

void ActivePanels::Hide(WindowGroup group) {
    for (const auto& panel : std::vector(m_Panels))  // a copy, because closing one window may close others
        if (const Window* window = WindowOf(panel); window && window->m_Group == group)
            panel->SetActive(false);
}
