#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "records/level/SandboxItemType.h"

// A tile of the editor's trays. A press on it creates a new object. SandboxItems then moves the object with
// the pointer and places it.
class SandboxCreateObjectListener : public engine::Component,
                                    public engine::PressListener,
                                    public engine::DragListener {
    FIELDS(SandboxCreateObjectListener)
    SandboxItemType m_Category{};
    engine::Ref<engine::SceneObject> m_Prefab;  // used for vehicles and both kinds of pillars

    void PointerDown(engine::PointerEvent& event) override;
    void PressTakenBack() override;
    void Dragged(engine::PointerEvent&) override {}  // keeps the list around the tile from scrolling
};
