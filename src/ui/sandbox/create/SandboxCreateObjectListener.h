#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "records/level/SandboxItemType.h"

// A picture that new objects are dragged out of. It only makes them, at the press: following the pointer and
// being placed is the business of SandboxItems.
class SandboxCreateObjectListener : public engine::Component,
                                    public engine::PressListener,
                                    public engine::DragListener {
    FIELDS(SandboxCreateObjectListener)
    SandboxItemType m_Category{};
    engine::Ref<engine::SceneObject> m_Prefab;  // of vehicles and of both kinds of pillar

    void PointerDown(engine::PointerEvent& event) override;
    void PressTakenBack() override;
    void Dragged(engine::PointerEvent&) override {}  // so that the list around it stays where it is
};
