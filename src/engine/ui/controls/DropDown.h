#pragma once

#include <string>
#include <vector>

#include "engine/ui/Listeners.h"
#include "engine/ui/controls/Control.h"

namespace engine {

class Label;

// Lets the player choose one of several texts. The open list is a copy of the template, and a child with the
// name "Dropdown List". Behind it, a child of the canvas with the name "Blocker" closes the list when it is
// clicked. Other code may destroy both.
class DropDown : public Control, public ClickListener, public FocusListener {
    FIELDS(DropDown)
  public:
    Listeners<int> m_OnChange;  // called only if the value has really changed, by the player or by code

    const std::vector<std::string>& Options() const { return m_Options; }
    void AddOptions(const std::vector<std::string>& options);
    void ClearOptions();  // sets the value to 0 without calling m_OnChange
    // Replaces the options, then calls SetValue.
    void SetOptions(const std::vector<std::string>& options, int chosen = 0);
    int Value() const { return m_Value; }
    void SetValue(int value);                     // -1 chooses none
    Label* Caption() const { return m_Caption; }  // other code may change its text

    void Open();
    void Close();
    bool IsOpen() const { return static_cast<bool>(m_OpenList); }

    void Created() override;
    void Disabled() override;
    void Clicked(PointerEvent& event) override;
    void FocusGained() override {}
    void FocusLost() override {}
    void ReadKeys() override;

  private:
    void ShowCaption();
    void AddItems(SceneObject& list);
    void PlaceList();
    void AddBlocker();

    std::vector<std::string> m_Options;
    int m_Value = 0;
    Ref<Label> m_Caption;
    Ref<SceneObject> m_Template;  // inactive; contains an object "Item" with a button and a label
    float m_MaxHeight = 320.0f;   // of the open list; a longer one can be scrolled
    Ref<SceneObject> m_OpenList;
    Ref<SceneObject> m_Blocker;
};

}  // namespace engine
