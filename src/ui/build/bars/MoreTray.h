#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace engine {
class Button;
}

// A phone's bar has no room for all of its buttons. There the rarer ones hang below it, in a tray behind one
// button.
class MoreTray : public engine::Component {
    FIELDS(MoreTray)
    engine::Ref<engine::Button> m_MoreButton;
    engine::Ref<engine::SceneObject> m_Tray, m_Buttons;    // what can't be undone stands below these
    std::vector<engine::Ref<engine::SceneObject>> m_Rare;  // in the tray's order
    std::vector<engine::Ref<engine::SceneObject>>
        m_StayIfWide;  // those of them that a long phone has room for

    void Created() override;
    void Update() override;
    void Disabled() override;

    void OnMore();

  private:
    enum class Form { Full, Wide, Narrow };
    Form WantedForm() const;
    void Take(Form form);

    struct Moved {
        engine::Ref<engine::SceneObject> object, home;
        size_t place = 0;
    };
    std::vector<Moved> m_Moved;
    Form m_Form = Form::Full;
    size_t m_NumWindows = 0;  // that were open in the last frame
};
