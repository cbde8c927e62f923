#pragma once

#include "engine/ui/Listeners.h"
#include "engine/ui/controls/Control.h"

namespace engine {

class Toggle : public Control, public ClickListener {
    FIELDS(Toggle)
  public:
    Listeners<bool> m_OnChange;  // by the player or the code, and only when it really changes

    bool IsOn() const { return m_IsOn; }
    void SetOn(bool on);

    void Created() override;
    void Clicked(PointerEvent& event) override;

  private:
    void ShowMark();

    bool m_IsOn = false;
    Ref<SceneObject> m_Mark;  // shown while it is on
};

}  // namespace engine
