#pragma once

#include "engine/ui/Listeners.h"
#include "engine/ui/controls/Control.h"

namespace engine {

// Switches something on or off with a click.
class Toggle : public Control, public ClickListener {
    FIELDS(Toggle)
  public:
    Listeners<bool> m_OnChange;  // called only if the toggle has really changed, by the player or by code

    bool IsOn() const { return m_IsOn; }
    void SetOn(bool on);

    void Created() override;
    void Clicked(PointerEvent& event) override;

  private:
    void ShowMark();

    bool m_IsOn = false;
    Ref<SceneObject> m_Mark;  // visible while the toggle is on
};

}  // namespace engine
