#pragma once

#include <string>
#include <vector>

#include "engine/ui/Listeners.h"
#include "engine/ui/controls/Control.h"

namespace engine {

class Label;

// One of several texts. The open list is a copy of the template, a child named "Dropdown List"; behind it a
// child of the canvas named "Blocker" takes the click that closes it. Both may be destroyed from outside.
class DropDown : public Control, public ClickListener, public FocusListener {
    FIELDS(DropDown)
  public:
    Listeners<int> m_OnChange;  // by the player or the code, and only when it really changes

    const std::vector<std::string>& Options() const { return m_Options; }
    void AddOptions(const std::vector<std::string>& options);
    void ClearOptions();  // the value becomes 0, and nobody hears of it
    void SetOptions(const std::vector<std::string>& options, int chosen = 0);  // those two, then SetValue
    int Value() const { return m_Value; }
    void SetValue(int value);                     // -1 chooses none
    Label* Caption() const { return m_Caption; }  // its text may be set apart from the value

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
    Ref<SceneObject> m_Template;  // inactive; somewhere in it stands an "Item" with a button and a label
    float m_MostHeight = 320.0f;
    Ref<SceneObject> m_OpenList;
    Ref<SceneObject> m_Blocker;
};

}  // namespace engine
