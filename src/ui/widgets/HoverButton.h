#pragma once

#include "engine/content/Fields.h"
#include "engine/scene/Ref.h"

namespace engine {
class Button;
class Image;
}  // namespace engine
class PointerEvents;

// An entry of a menu. The menu changes its color while the pointer is over it.
struct HoverButton {
    FIELDS(HoverButton)
    engine::Ref<engine::Button> m_Button;
    engine::Ref<engine::Image> m_Background;
    engine::Ref<PointerEvents> m_PointerEvents;
};
