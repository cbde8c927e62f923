#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

// One entry of a menu that can be used with the pointer and with keys (MenuSlots).
class MenuSlot : public engine::Component, public engine::HoverListener {
    FIELDS(MenuSlot)
    using OnPointerEnterDelegate = std::function<void(MenuSlot&)>;

    engine::Ref<engine::Button> m_Button;
    engine::Ref<engine::Image> m_Background;
    engine::Ref<engine::Label> m_Text;

    void SetPointerEnterCallback(OnPointerEnterDelegate callback);

    void PointerEntered() override;
    void PointerLeft() override {}  // the entry stays selected

  private:
    OnPointerEnterDelegate m_OnPointerEnterCallback;
};
