#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

// One tab of a window with several pages. The window decides which one is selected.
class Panel_TabButton : public engine::Component, public engine::HoverListener {
    FIELDS(Panel_TabButton)
    engine::Ref<engine::Button> m_Button;
    engine::Ref<engine::Image> m_Background;
    engine::Ref<engine::SceneObject> m_Separator;
    engine::Ref<engine::Label> m_Text;
    bool m_Selected = false;

    void Select();
    void UnSelect();
    void SetSelected(bool selected) { selected ? Select() : UnSelect(); }

    void PointerEntered() override;
    void PointerLeft() override;
};
