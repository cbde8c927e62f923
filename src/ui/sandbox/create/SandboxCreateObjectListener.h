#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "records/level/SandboxItemType.h"

// A picture in a tray, from which the player drags a new object into the level. Creates the object when
// pressed. SandboxItems then moves it with the pointer and places it.
class SandboxCreateObjectListener : public engine::Component,
                                    public engine::PressListener,
                                    public engine::DragListener {
    FIELDS(SandboxCreateObjectListener)
    SandboxItemType m_Category{};
    engine::Ref<engine::SceneObject> m_Prefab;  // only needed for vehicles and pillars

    void PointerDown(engine::PointerEvent& event) override;
    void PressCancelled() override;
    void Dragged(engine::PointerEvent&) override {}  // so that the list doesn't scroll
};
