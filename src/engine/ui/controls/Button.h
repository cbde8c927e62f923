#pragma once

#include "engine/ui/Listeners.h"
#include "engine/ui/controls/Control.h"

namespace engine {

class Button : public Control, public ClickListener {
    FIELDS(Button)
  public:
    Listeners<> m_OnClick;

    void Clicked(PointerEvent& event) override;
};

}  // namespace engine
