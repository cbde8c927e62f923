/*
 * Edits UTF-8 text and keeps the caret in view. m_Caret and m_Anchor are byte indices into m_Text,
 * and the bytes between them are the selection. Keys and the clipboard lead to Insert() and
 * Erase(), which build a new string and hand it to SetText(); that places the caret, refreshes the
 * label and calls the listeners. Clicks, drags and arrow keys change no text: they look up a caret
 * stop in the label's layout and pass its index to MoveCaret(). LateUpdate() then shifts the label
 * to the caret and brings the scroll bar into line with it.
 */
#include "engine/ui/controls/TextField.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/core/Utf8.h"
#include "engine/platform/Window.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/ScreenKeyboard.h"
#include "engine/ui/controls/ScrollBar.h"
#include "engine/ui/controls/ScrollView.h"

namespace engine {

FIELDS_OF_DERIVED(TextField, Control, m_CharacterLimit, m_IsMultiline, m_Keyboard, m_CaretWidth, m_CaretColor,
                  m_SelectionColor, m_Text, Optional, m_Label, m_Hint, m_Bar)

namespace {

// In seconds: how long a key has to be held until it repeats, and the time between two repeats.
constexpr float RepeatDelay = 0.4f;
constexpr float RepeatInterval = 0.035f;

bool IsHeldEither(KeyCode a, KeyCode b) {
    return Input::IsHeld(a) || Input::IsHeld(b);
}

// AltGr is excluded because Windows reports it as Ctrl and Alt together. Without this, characters
// typed with AltGr would be taken for shortcuts.
bool IsShortcutHeld() {
    return (IsHeldEither(KeyCode::LeftControl, KeyCode::RightControl) && !Input::IsHeld(KeyCode::AltGr)) ||
           IsHeldEither(KeyCode::LeftCommand, KeyCode::RightCommand);
}

// Relies on the key codes of letters being equal to their character codes; the callers pass
// lower-case letters.
KeyCode Letter(char letter) {
    return static_cast<KeyCode>(letter);
}

}  // namespace

bool TextField::HasFocus() const {
    return FocusedWidget() == this;
}

void TextField::Focus() {
    if (IsActiveAndEnabled() && IsInteractable()) SetFocus(this);
}

// Setting an equal text does nothing, which also ends the recursion when a listener sets the text
// again. An example for the caret: "abXc" with the caret at 3 has one byte behind it, so if a
// listener sets "abc", the caret goes to 2.
void TextField::SetText(const std::string& text) {
    if (m_Text == text) return;
    // The caret keeps its distance from the end of the text. So if a listener removes a character that was
    // typed in the middle, the caret is back where it was.
    const int behind = static_cast<int>(m_Text.size()) - m_Caret;
    m_Text = text;
    // If the new text is shorter than the old distance from the end, the caret goes to 0.
    m_Caret = std::clamp(static_cast<int>(text.size()) - behind, 0, static_cast<int>(text.size()));
    m_Anchor = m_Caret;
    ShowText();
    m_OnChange.Invoke(std::string(text));  // a copy, because a listener may change m_Text
}

void TextField::ShowText() {
    if (m_Label) m_Label->SetText(m_Text);
    if (m_Hint) m_Hint->SetActive(m_Text.empty());
}

void TextField::Created() {
    // This only redraws the bar at its new position. The label follows in UpdateBar(), which reads
    // the bar's position while it is dragged.
    if (m_Bar) m_Bar->m_OnMove.Add(this, [this](float position) { m_Bar->Show(position, m_Bar->Size()); });
    ShowText();
}

void TextField::Disabled() {
    if (HasFocus()) SetFocus(nullptr);
    Control::Disabled();
}

// The first call puts both ends of the selection at 0, and the second moves only the caret, so the
// caret ends up behind the text.
void TextField::SelectAll() {
    MoveCaret(0, false);
    MoveCaret(static_cast<int>(m_Text.size()), true);
}

void TextField::FocusGained() {
    // ProcessClick() then treats the next click as the first one, even if the focus came from the
    // Tab key and not from a click.
    m_LastPress.reset();
    SelectAll();
    ScreenKeyboard::Show(GetElement());
}

void TextField::FocusLost() {
    ScreenKeyboard::Hide();
    // Drops the selection but leaves the caret where it is. Clearing the held key keeps it from
    // repeating when the field gets the focus again.
    m_Anchor = m_Caret;
    m_HeldKey = KeyCode::None;
    m_OnEndEdit.Invoke(std::string(m_Text));
}

void TextField::PointerDown(PointerEvent& event) {
    Control::PointerDown(event);
    // A mouse acts as soon as it is pressed. A finger has to wait for PointerUp(), where
    // Input::IsTap() tells a tap from a swipe that only began on the field.
    if (!event.isFinger) ProcessClick(event);
}

void TextField::PointerUp(PointerEvent& event) {
    Control::PointerUp(event);
    if (Input::IsTap()) ProcessClick(event);
}

void TextField::ProcessClick(const PointerEvent& event) {
    if (event.button != 0) return;
    // Has to be read before Focus(), which can change the answer.
    const bool hadFocus = HasFocus();
    Focus();
    const float now = Time::RealNow();
    // Stores this click and takes out the one before it, which is empty if there was none since
    // the field gained the focus.
    const std::optional<float> before = std::exchange(m_LastPress, now);
    // The first click leaves the whole text selected, even if the field already had the focus. A player who
    // clicks a field to write into it may not know that.
    if (!hadFocus || !before) return;
    // In a field with many lines a quick second click places the caret like any later click.
    if (now - *before < DoubleClickSeconds && !m_IsMultiline) return SelectAll();
    MoveCaret(CharacterAt(event.position), false);
}

// Climbs from the field's parent to the nearest ancestor with at least two usable fields, and
// moves within that group. If there is none, the focus stays.
void TextField::FocusNextField(int direction) {
    const auto isClosed = [](const TextField* field) {
        return !field->IsActiveAndEnabled() || !field->IsInteractable();
    };
    // The outermost object contains all panels, so its fields don't belong together.
    for (const SceneObject* group = Object().Parent(); group && group->Parent(); group = group->Parent()) {
        std::vector<TextField*> fields = group->GetAllBelow<TextField>();
        // Closed fields are removed before counting, so a group in which only one field can be
        // used is passed over.
        std::erase_if(fields, isClosed);
        if (fields.size() < 2) continue;
        const auto own = std::ranges::find(fields, this) - fields.begin();
        const auto count = std::ssize(fields);
        // Adding count keeps the left side of % from being negative. With three fields, going back
        // from 0 gives (0 - 1 + 3) % 3 = 2, and going on from 2 gives (2 + 1 + 3) % 3 = 0.
        TextField& next = *fields[static_cast<size_t>((own + direction + count) % count)];
        if (auto* list = next.Object().GetInParents<ScrollView>()) list->ScrollTo(next.GetElement());
        return next.Focus();
    }
}

void TextField::DragStarted(PointerEvent& event) {
    // A finger's press hasn't placed the caret, so the fixed end of the selection is set here.
    // Dragged() then moves only the caret.
    if (event.isFinger && HasFocus()) MoveCaret(CharacterAt(event.position), false);
}

void TextField::Dragged(PointerEvent& event) {
    if (event.button == 0 && HasFocus()) MoveCaret(CharacterAt(event.position), true);
}

bool TextField::AcceptsDrag(Vector2 offset) const {
    // Accepts only drags that are at least as wide as they are high: (5, -3) is accepted, (3, 5)
    // is not.
    return HasFocus() && std::fabs(offset.x) >= std::fabs(offset.y);
}

bool TextField::IsPressedOrRepeating(KeyCode key) {
    const float now = Time::UnscaledNow();
    if (Input::WentDown(key)) {
        m_HeldKey = key;
        m_NextRepeat = now + RepeatDelay;
        return true;
    }
    if (m_HeldKey != key || !Input::IsHeld(key) || now < m_NextRepeat) return false;
    // Counted from now and not from the planned time, so a slow frame isn't followed by a burst of
    // repeats.
    m_NextRepeat = now + RepeatInterval;
    return true;
}

void TextField::ReadKeys() {
    if (!IsInteractable()) return;
    // While a shortcut is held, typed text is ignored, so that pasting with Ctrl+V can't also
    // write a "v".
    if (IsShortcutHeld())
        ReadShortcuts();
    else
        Insert(Input::TypedText());
    ReadCaretKeys();
    // Without a selection this erases one code point, while the arrow keys move by caret stops.
    // After an "e" followed by a combining accent, Backspace takes away just the accent.
    if (IsPressedOrRepeating(KeyCode::Backspace))
        Erase(m_Caret == m_Anchor ? NextCharacter(-1) : m_Anchor, m_Caret);
    if (IsPressedOrRepeating(KeyCode::Delete))
        Erase(m_Caret == m_Anchor ? NextCharacter(1) : m_Anchor, m_Caret);
    if (Input::WentDown(KeyCode::Tab))
        return FocusNextField(IsHeldEither(KeyCode::LeftShift, KeyCode::RightShift) ? -1 : 1);
    if (!Input::WentDown(KeyCode::Return) && !Input::WentDown(KeyCode::KeypadEnter)) return;
    // The edits above call listeners, which may have moved the focus already. HasFocus() keeps
    // Return from taking it away from another widget.
    if (m_IsMultiline)
        Insert("\n");
    else if (HasFocus())
        SetFocus(nullptr);
}

void TextField::ReadShortcuts() {
    if (Input::WentDown(Letter('a'))) SelectAll();
    const bool cuts = Input::WentDown(Letter('x'));
    // Has to come before the erasing, which empties the selection. If nothing is selected, the
    // clipboard keeps its content.
    if ((cuts || Input::WentDown(Letter('c'))) && m_Caret != m_Anchor) Window::SetClipboardText(Selection());
    if (cuts) EraseSelection();
    // Pasted text goes through Insert(), so the character limit and the removal of control
    // characters apply to it as well.
    if (Input::WentDown(Letter('v'))) Insert(Window::ClipboardText());
}

void TextField::ReadCaretKeys() {
    const bool selects = IsHeldEither(KeyCode::LeftShift, KeyCode::RightShift);
    if (IsPressedOrRepeating(KeyCode::LeftArrow)) MoveCaret(CharacterBeside(-1), selects);
    if (IsPressedOrRepeating(KeyCode::RightArrow)) MoveCaret(CharacterBeside(1), selects);
    if (IsPressedOrRepeating(KeyCode::UpArrow)) MoveCaret(CharacterInNextLine(-1), selects);
    if (IsPressedOrRepeating(KeyCode::DownArrow)) MoveCaret(CharacterInNextLine(1), selects);
    if (IsPressedOrRepeating(KeyCode::Home)) MoveCaret(EndOfLine(-1), selects);
    if (IsPressedOrRepeating(KeyCode::End)) MoveCaret(EndOfLine(1), selects);
}

// The index has to be the start of a character, since it is only clamped to the text. Unless
// `selects` is true, the anchor follows and the selection is gone.
void TextField::MoveCaret(int index, bool selects) {
    m_Caret = std::clamp(index, 0, static_cast<int>(m_Text.size()));
    if (!selects) m_Anchor = m_Caret;
    m_LastMove = Time::UnscaledNow();
}

std::string TextField::Selection() const {
    const int from = std::min(m_Caret, m_Anchor), to = std::max(m_Caret, m_Anchor);
    return m_Text.substr(static_cast<size_t>(from), static_cast<size_t>(to - from));
}

void TextField::EraseSelection() {
    Erase(m_Anchor, m_Caret);
}

void TextField::Erase(int from, int to) {
    if (from > to) std::swap(from, to);
    if (from == to) return;
    std::string text = m_Text;
    text.erase(static_cast<size_t>(from), static_cast<size_t>(to - from));
    // An example: erasing 1 to 3 from "abcd" starts with the caret at 3, one byte before the end.
    // The new text "ad" has two bytes, so the caret goes to 1, where the gap was.
    m_Caret = to;  // SetText() keeps the caret's distance from the end of the text
    SetText(text);
    m_LastMove = Time::UnscaledNow();
}

void TextField::Insert(std::string_view typed) {
    std::string added;
    // Counted in characters, not bytes. The selection will be replaced, so its characters are free
    // again: with a limit of 5 and "bc" selected in "abcd", there is room for 5 - 4 + 2 = 3.
    const int room = m_CharacterLimit - CountCharacters(m_Text) + CountCharacters(Selection());
    int count = 0;
    for (const char byte : typed) {
        // The cast matters where char is signed: the bytes of characters beyond ASCII would be
        // negative there, and would count as control characters.
        const bool isControl = static_cast<unsigned char>(byte) < 32 || byte == 127;
        if (isControl && !(byte == '\n' && m_IsMultiline)) continue;
        // Counting at the first byte of a character means that the limit stops before a whole
        // character and never splits one.
        if (BeginsCharacter(byte)) count++;
        if (m_CharacterLimit > 0 && count > room) break;
        added += byte;
    }
    // ReadKeys() also calls this when nothing was typed. Going on with an empty string would erase
    // the selection.
    if (added.empty()) return;
    const int from = std::min(m_Caret, m_Anchor), to = std::max(m_Caret, m_Anchor);
    std::string text = m_Text;
    text.replace(static_cast<size_t>(from), static_cast<size_t>(to - from), added);
    // An example: "xyz" replaces 1 to 3 in "abcd". The caret starts at 3, one byte before the end,
    // and lands at 4 in "axyzd". The anchor is set too, because SetText() returns early if the
    // selection is replaced by the same text.
    m_Caret = m_Anchor = to;  // SetText keeps the caret's distance from the end, and so moves it along
    SetText(text);
    m_LastMove = Time::UnscaledNow();
}

// Takes one step and then skips the remaining bytes of a UTF-8 character. In "aé" (three bytes),
// going back from 3 passes 2, which is inside the "é", and stops at 1.
int TextField::NextCharacter(int direction) const {
    const int size = static_cast<int>(m_Text.size());
    int index = m_Caret + direction;
    while (index > 0 && index < size && !BeginsCharacter(m_Text[static_cast<size_t>(index)]))
        index += direction;
    return std::clamp(index, 0, size);
}

namespace {

using CaretStop = TextLayout::CaretStop;

// Takes the nearest stop, because the caret can stand at a byte without one, such as between a
// letter and its accent. The result is null if there are no stops, and points into `layout`, which
// has to outlive it.
const CaretStop* FindStop(const TextLayout& layout, int character) {
    const CaretStop* found = nullptr;
    for (const CaretStop& stop : layout.caretStops)
        if (!found || std::abs(stop.character - character) < std::abs(found->character - character))
            found = &stop;
    return found;
}

// Returns `otherwise` if the line has no stops, as with line -1 above the first one. So the up
// arrow leaves the caret in place there.
int NearestInLine(const TextLayout& layout, int line, float x, int otherwise) {
    const CaretStop* nearest = nullptr;
    for (const CaretStop& stop : layout.caretStops)
        if (stop.line == line && (!nearest || std::abs(stop.x - x) < std::abs(nearest->x - x)))
            nearest = &stop;
    return nearest ? nearest->character : otherwise;
}

}  // namespace

int TextField::CharacterInNextLine(int direction) const {
    if (!m_Label) return m_Caret;
    const Label::Letters letters = m_Label->GetLetters();
    const CaretStop* stop = FindStop(letters.layout, m_Caret);
    return stop ? NearestInLine(letters.layout, stop->line + direction, stop->x, m_Caret) : m_Caret;
}

int TextField::EndOfLine(int direction) const {
    if (!m_Label) return m_Caret;
    const Label::Letters letters = m_Label->GetLetters();
    const CaretStop* stop = FindStop(letters.layout, m_Caret);
    if (!stop) return m_Caret;
    // The search needs the stops to be sorted by line. The range can't be empty, because it
    // contains at least `stop` itself.
    const auto ends = std::ranges::equal_range(letters.layout.caretStops, stop->line, {}, &CaretStop::line);
    return direction < 0 ? ends.front().character : ends.back().character;
}

int TextField::CharacterBeside(int direction) const {
    if (!m_Label) return NextCharacter(direction);
    const Label::Letters letters = m_Label->GetLetters();
    const std::vector<CaretStop>& stops = letters.layout.caretStops;
    const CaretStop* stop = FindStop(letters.layout, m_Caret);
    if (!stop) return m_Caret;
    // The arrow keys mean directions on the screen, but in a right-to-left paragraph the stops run
    // the other way, so the step is reversed.
    const auto next = stop - stops.data() + (stop->isInRightToLeftParagraph ? -direction : direction);
    return next < 0 || next >= std::ssize(stops) ? m_Caret : stops[static_cast<size_t>(next)].character;
}

int TextField::CharacterAt(Vector2 pixels) const {
    if (!m_Label) return m_Caret;
    const Label::Letters letters = m_Label->GetLetters();
    const Vector2 position =
        (m_Label->GetElement().PixelsToLocal(pixels) - letters.upperLeft) * letters.pixelsPerUnit;
    const std::vector<float>& tops = letters.layout.lineTops;
    int line = 0;
    while (line + 2 < static_cast<int>(tops.size()) && position.y < tops[static_cast<size_t>(line) + 1])
        line++;
    return NearestInLine(letters.layout, line, position.x, m_Caret);
}

void TextField::LateUpdate() {
    // Comes first, because UpdateBar() starts from the label's position, and overrides it while
    // the bar is dragged.
    ScrollToCaret();
    if (m_Bar && m_Label) UpdateBar();
}

void TextField::UpdateBar() {
    Element& element = m_Label->GetElement();
    const Vector2 area = element.Size();
    // The height that doesn't fit is also the label's largest shift. With an area of 100 and a
    // text of 400 it is 300; a shift of 75 then gives the bar the position 1 - 75 / 300 = 0.75 and
    // the size 100 / 400 = 0.25.
    const float overflow = std::max(m_Label->PreferredHeight(area.x) - area.y, 0.0f);
    const float wanted = m_Bar->IsDragged() ? (1.0f - m_Bar->Position()) * overflow : element.Position().y;
    const float shift = std::clamp(wanted, 0.0f, overflow);
    if (shift != element.Position().y) element.SetPosition({element.Position().x, shift});
    // The threshold hides the bar for tiny overflows, and keeps the division below from dividing
    // by zero.
    m_Bar->Object().SetActive(overflow > 0.5f);
    if (overflow > 0.5f) m_Bar->Show(1.0f - shift / overflow, area.y / (area.y + overflow));
}

// Moves the label so that the caret is visible. The label is only as large as the visible area, so a longer
// text extends beyond it.
void TextField::ScrollToCaret() {
    if (!m_Label) return;
    Element& element = m_Label->GetElement();
    const Label::Letters letters = m_Label->GetLetters();
    const CaretStop* stop = FindStop(letters.layout, m_Caret);
    Vector2 shift = element.Position();
    if (!HasFocus() || !stop) {
        // Without the focus, the start of the lines is shown again. The vertical shift is kept
        // only if there is a bar to scroll with.
        shift = {0.0f, m_Bar ? shift.y : 0.0f};
    } else {
        const auto line = static_cast<size_t>(stop->line);
        const Vector2 area = element.Size();
        const Rect rect = element.LocalRect();
        const float x = letters.upperLeft.x + stop->x / letters.pixelsPerUnit - rect.x;
        // The text isn't scrolled further than its end.
        const float fullyLeft = area.x - letters.layout.size.x / letters.pixelsPerUnit - m_CaretWidth;
        // The limits put the caret at the left and at the right edge. With an area of 100, a text
        // of 150 and a caret of 2 at its end, the shift becomes 100 - 150 - 2 = -52. If the text
        // then shrinks to 120, fullyLeft pulls the shift back to -22.
        shift.x = std::clamp(std::max(shift.x, std::min(fullyLeft, 0.0f)), -x, area.x - x - m_CaretWidth);
        if (m_IsMultiline && line + 1 < letters.layout.lineTops.size()) {
            const float top = rect.Max().y - letters.upperLeft.y;
            const float above = top - letters.layout.lineTops[line] / letters.pixelsPerUnit;
            const float below = top - letters.layout.lineTops[line + 1] / letters.pixelsPerUnit;
            shift.y = std::clamp(shift.y, std::min(below - area.y, above), above);
        }
    }
    if (!(shift == element.Position())) element.SetPosition(shift);
}

}  // namespace engine
