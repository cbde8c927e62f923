#pragma once

#include <optional>
#include <string>

#include "engine/math/Color.h"
#include "engine/platform/Input.h"
#include "engine/ui/Listeners.h"
#include "engine/ui/controls/Control.h"

namespace engine {

class Label;
class ScrollBar;

// A field in which the player writes text. The character limit applies only to what is typed, not to
// SetText().
class TextField : public Control, public DragListener, public FocusListener {
    FIELDS(TextField)
  public:
    // Which keyboard a phone should show. Nothing reads it yet, and it doesn't limit what can be typed.
    enum class Keyboard { Letters, Numbers };

    // Called only if the text has really changed, by the player or by code.
    Listeners<const std::string&> m_OnChange;
    Listeners<const std::string&> m_OnEndEdit;  // called after Return, and whenever the field loses the focus

    int m_CharacterLimit = 0;  // 0 means no limit
    bool m_IsMultiline = false;
    Keyboard m_Keyboard = Keyboard::Letters;
    float m_CaretWidth = 2.0f;
    Color m_CaretColor = Color::White();
    Color m_SelectionColor{0.31f, 0.69f, 0.91f, 0.5f};

    const std::string& Text() const { return m_Text; }
    void SetText(const std::string& text);
    bool HasFocus() const;
    void Focus();

    void Created() override;
    void LateUpdate() override;
    void Disabled() override;
    void PointerDown(PointerEvent& event) override;
    void PointerUp(PointerEvent& event) override;
    void DragStarted(PointerEvent& event) override;
    void Dragged(PointerEvent& event) override;
    bool AcceptsDrag(Vector2 offset) const override;
    void FocusGained() override;
    void FocusLost() override;
    void ReadKeys() override;

  private:
    friend class Caret;
    void ProcessClick(const PointerEvent& event);
    void SelectAll();
    // Goes to the next or previous field of the same panel, and from the last to the first.
    void FocusNextField(int direction);
    // True when the key goes down, and repeatedly while it is held.
    bool IsPressedOrRepeating(KeyCode key);
    void ReadShortcuts();
    void ReadCaretKeys();
    void Insert(std::string_view text);
    void EraseSelection();
    void Erase(int from, int to);
    void MoveCaret(int index, bool selects);
    int NextCharacter(int direction) const;
    int CharacterBeside(int direction) const;      // moves past a whole letter with its accents
    int CharacterInNextLine(int direction) const;  // moves to the line above or below
    int EndOfLine(int direction) const;
    int CharacterAt(Vector2 pixels) const;
    std::string Selection() const;
    void ShowText();
    void ScrollToCaret();
    void UpdateBar();

    Ref<Label> m_Label;
    Ref<SceneObject> m_Hint;  // visible while the text is empty
    Ref<ScrollBar> m_Bar;     // for many lines; visible only if they don't all fit
    std::string m_Text;
    int m_Caret = 0;          // index of a byte in m_Text
    int m_Anchor = 0;         // the other end of the selection; the same as m_Caret if nothing is selected
    float m_LastMove = 0.0f;  // time of the caret's last move, on the clock Time::UnscaledNow
    std::optional<float> m_LastPress;  // time of the last click in the field, on the clock Time::RealNow
    KeyCode m_HeldKey = KeyCode::None;
    float m_NextRepeat = 0.0f;  // when m_HeldKey acts again, on the clock Time::UnscaledNow
};

}  // namespace engine
