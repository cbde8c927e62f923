#pragma once

#include "engine/ui/Listeners.h"
#include "engine/ui/controls/Control.h"

namespace engine {

// Can be clicked with the left mouse button or a finger.
class Button : public Control, public ClickListener {
    FIELDS(Button)
  public:
    Listeners<> m_OnClick;

    void Clicked(PointerEvent& event) override;
};

}  // namespace engine
