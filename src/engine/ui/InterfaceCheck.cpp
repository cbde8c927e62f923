/*
 * Looks for faults in the interface and describes each in a line that begins with an object's
 * path. CheckInterface() runs a Check, which goes through the shown widgets from back to front,
 * remembering the texts that aren't covered yet, and then through the controls and the rows.
 * CheckFingertips() is separate and works only on phones: it probes with FindTouchTarget() how far
 * each control reacts, then compares the distances to destructive controls. Both read the current
 * sizes, so the canvases must have been laid out before.
 */
#include "engine/ui/InterfaceCheck.h"

#include <algorithm>
#include <optional>

#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DestructiveControl.h"
#include "engine/ui/Fingertip.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/controls/Control.h"

namespace engine {
namespace {

constexpr float MinControlHeight = 44.0f;  // in canvas units, for a mouse; CheckFingertips checks phones
constexpr float Slack = 1.0f;              // tolerance in pixels

std::string PathOf(const SceneObject& object) {
    return (object.Parent() ? PathOf(*object.Parent()) + "/" : "") + object.name;
}

// The slack widens `outer` on each side: with a slack of 1, an edge at -0.5 is still within one at
// 0, but -1.5 isn't.
bool IsWithin(const Rect& inner, const Rect& outer, float slack) {
    return inner.x >= outer.x - slack && inner.y >= outer.y - slack &&
           inner.Max().x <= outer.Max().x + slack && inner.Max().y <= outer.Max().y + slack;
}

Rect PixelsOf(const Element& element, const Rect& local) {
    return Rect::FromCorners(element.LocalToPixels(local.Min()), element.LocalToPixels(local.Max()));
}

struct ShownText {
    const Label* label;
    Rect pixels;
};

// In pixels, as drawn, also of digits. 0 if there are none.
float MinCapitalHeight(const Label& label) {
    const std::string text = label.Text();
    float minHeight = 0.0f;
    for (const TextLayout::Glyph& glyph : label.GetLetters().layout.glyphs) {
        const char letter = text[static_cast<size_t>(glyph.character)];
        const bool isCapital = (letter >= 'A' && letter <= 'Z') || (letter >= '0' && letter <= '9');
        if (isCapital && (minHeight == 0.0f || glyph.rect.height < minHeight)) minHeight = glyph.rect.height;
    }
    return minHeight;
}

class Check {
  public:
    std::vector<std::string> Run() {
        for (const Canvas* canvas : Canvas::All())
            for (const ShownWidget& shown : ShownWidgets(*canvas))
                if (shown.look.alpha > 0.0f) CheckWidget(shown);
        for (const Canvas* canvas : Canvas::All())
            for (const Control* control : canvas->Object().GetAllBelow<Control>())
                CheckHeight(*control, *canvas);
        // `before` starts as null for each row, so labels of different rows aren't compared. Kinds
        // other than Column and Row get only the comparison of sizes.
        for (const Canvas* canvas : Canvas::All())
            for (const Layout* row : canvas->Object().GetAllBelow<Layout>())
                if (const Label* before = nullptr; row->m_Kind != Layout::Kind::Column) {
                    CheckNeighbours(row->Object(), before);
                    if (row->m_Kind == Layout::Kind::Row) CheckItems(*row);
                }
        // A member isn't moved by itself on return. Afterwards the lists are used up, so a Check
        // is meant for one run.
        return std::move(m_Faults);
    }

  private:
    void Add(const SceneObject& object, const std::string& fault) {
        m_Faults.push_back(PathOf(object) + ": " + fault);
    }

    void CheckWidget(const ShownWidget& shown) {
        const Rect pixels = shown.element->PixelRect();
        // A widget that is partly scrolled out of view is no fault.
        if (shown.look.clip && !IsWithin(pixels, *shown.look.clip, Slack)) return;
        // Label is itself a Graphic, so it must be asked for first.
        if (const auto* label = dynamic_cast<const Label*>(shown.widget))
            CheckLabel(*label, *shown.element);
        else if (const auto* graphic = dynamic_cast<const Graphic*>(shown.widget))
            CheckBounds(*graphic, shown, pixels);
    }

    // An image counts as covering if its own alpha times the inherited one is at least 0.5: 0.8 *
    // 0.7 = 0.56 hides the texts inside it, 0.8 * 0.6 = 0.48 doesn't. A text that sticks out of it
    // by more than the slack stays in the list.
    void CheckBounds(const Graphic& graphic, const ShownWidget& shown, const Rect& pixels) {
        if (graphic.m_Color.a <= 0.0f) return;
        if (!IsWithin(pixels, {0.0f, 0.0f, Screen::Size().x, Screen::Size().y}, Slack))
            Add(graphic.Object(), "reaches off the screen");
        // A window covers the texts behind it, so later texts can't overlap them.
        if (dynamic_cast<const Image*>(&graphic) && graphic.m_Color.a * shown.look.alpha >= 0.5f)
            std::erase_if(m_Texts,
                          [&](const ShownText& text) { return IsWithin(text.pixels, pixels, Slack); });
    }

    void CheckLabel(const Label& label, const Element& element) {
        if (label.Text().empty()) return;
        const Rect letters = PixelsOf(element, label.TextRect());
        const std::string quoted = "'" + label.Text() + "' ";
        // Label::LayOutFitting() accepts a text that is one pixel too large, so a tolerance of one
        // pixel would leave nothing for rounding.
        if (!IsWithin(letters, element.PixelRect(), 2.0f * Slack)) Add(label.Object(), quoted + "is clipped");
        if (!IsWithin(letters, {0.0f, 0.0f, Screen::Size().x, Screen::Size().y}, Slack))
            Add(label.Object(), quoted + "reaches off the screen");
        if (label.HasCutWords()) Add(label.Object(), quoted + "is cut inside a word");
        if (Device::IsPhone() && label.ShownTextSize() > 0.0f) CheckLetters(label, quoted);
        // The letters are shrunk by one pixel on each side, so that texts that merely touch don't
        // count: 50 to 150 is compared as 51 to 149.
        for (const ShownText& other : m_Texts)
            if (other.pixels.Overlaps({letters.x + Slack, letters.y + Slack, letters.width - 2.0f * Slack,
                                       letters.height - 2.0f * Slack}))
                Add(label.Object(), quoted + "overlaps '" + other.label->Text() + "'");
        // Added after the loop, so a label isn't compared with itself, and a pair is reported
        // once, for the one in front.
        m_Texts.push_back({&label, letters});
    }

    void CheckLetters(const Label& label, const std::string& quoted) {
        // A height of 0 skips the check, for texts with a '<' as well as for those without
        // capitals or digits.
        const float height = label.Text().find('<') == std::string::npos ? MinCapitalHeight(label) : 0.0f;
        if (height > 0.0f && height + Slack < CapitalMillimeters * Device::PixelsPerMillimeter())
            Add(label.Object(), quoted + "is too small to read");
    }

    void CheckHeight(const Control& control, const Canvas& canvas) {
        // 88 pixels at 2 per unit are 44 units. The tenth below absorbs rounding, and the message
        // drops decimals: 43.8 is reported as 43.
        const float height = control.GetElement().PixelRect().height / canvas.PixelsPerUnit();
        if (height < MinControlHeight - 0.1f)
            Add(control.Object(), "is only " + std::to_string(static_cast<int>(height)) + " units high");
    }

    // Compares where the layout has put the items: a button that pulses may be a little larger than its row.
    void CheckItems(const Layout& row) {
        const Rect room = row.GetElement().LocalRect();
        for (const SceneObject* child : row.Object().Children()) {
            const Element* item = child->IsActive() ? child->Get<Element>() : nullptr;
            if (!item || item->m_IgnoresLayout) continue;
            const Rect own = item->LocalRect();
            const Vector2 position = child->transform.LocalPosition().XY();
            if (!IsWithin(Rect::FromCorners(position + own.Min(), position + own.Max()), room, Slack))
                Add(*child, "sticks out of its row");
        }
    }

    // In a row, a text that is smaller than its neighbours looks less important. EqualTextSize gives them the
    // same size. `before` is the last label that was visited in the row, or null.
    void CheckNeighbours(const SceneObject& row, const Label*& before) {
        for (const SceneObject* child : row.Children()) {
            // A nested layout is left to Run(), which treats it as a row of its own unless it is a
            // column.
            if (!child->IsActive() || child->Get<Layout>()) continue;
            const Label* label = child->Get<Label>();
            if (label && !label->Text().empty()) {
                // Only labels that ask for the same size are compared: two set to 20, one of them
                // shown at 17, are reported, but a 24 beside a 20 isn't.
                if (before && before->Object().name == child->name &&
                    before->m_TextSize == label->m_TextSize &&
                    before->ShownTextSize() != label->ShownTextSize())
                    Add(*child, "'" + label->Text() + "' differs in size from '" + before->Text() + "'");
                before = label;
            }
            // `before` is a reference, so it carries over from the label inside one button to the
            // label inside the next.
            CheckNeighbours(*child, before);
        }
    }

    std::vector<ShownText> m_Texts;
    std::vector<std::string> m_Faults;
};

// Returns the width and height of the area in which a finger hits this control, in pixels. Returns nothing if
// the control isn't completely visible.
std::optional<Vector2> FingerTarget(const Control& control) {
    const Rect rect = control.GetElement().PixelRect(), screen = Rect::FromCorners({}, Screen::Size());
    const auto isMeant = [&](Vector2 pixels) {
        const SceneObject* meant = screen.Contains(pixels) ? FindTouchTarget(pixels) : nullptr;
        return meant && (meant == &control.Object() || meant->IsBelow(control.Object()));
    };
    // The corners are probed one pixel inside: a control of 100 x 40 is tested at 49 and 19 from
    // its middle.
    const Vector2 corner{0.5f * rect.width - Slack, 0.5f * rect.height - Slack};
    for (const Vector2 side : {Vector2(), Vector2(-1, -1), Vector2(-1, 1), Vector2(1, -1), Vector2(1, 1)})
        if (!isMeant(rect.Center() + Scale(corner, side))) return std::nullopt;

    // Counts pixel by pixel until another target or the edge of the screen is met. The limit by
    // the screen's height ends the loop in any case.
    const auto reach = [&](Vector2 direction) {
        float far = 0.0f;
        while (far < Screen::Size().y && isMeant(rect.Center() + direction * (far + 1.0f))) far++;
        return far;
    };
    // The 1 stands for the middle pixel itself: 30 to the right and 29 to the left make 60.
    return Vector2(1.0f + reach({1, 0}) + reach({-1, 0}), 1.0f + reach({0, 1}) + reach({0, -1}));
}

// The gap is 0 on an axis where the two overlap. 30 beside and 40 above give 50.
float Distance(const Control& a, const Control& b) {
    const Rect first = a.GetElement().PixelRect(), second = b.GetElement().PixelRect();
    return Vector2(std::max({first.x - second.Max().x, second.x - first.Max().x, 0.0f}),
                   std::max({first.y - second.Max().y, second.y - first.Max().y, 0.0f}))
        .Length();
}

}  // namespace

std::vector<std::string> CheckFingertips() {
    if (!Device::IsPhone()) return {};
    // FingerTarget counts whole pixels, so it can miss one on each side. The third pixel is the usual
    // tolerance.
    const float fingertip = FingerMillimeters * Device::PixelsPerMillimeter() - 3.0f * Slack;
    std::vector<std::string> faults;
    std::vector<const Control*> pressed;
    for (const Canvas* canvas : Canvas::All())
        for (const Control* control : canvas->Object().GetAllBelow<Control>()) {
            const std::optional<Vector2> size = FingerTarget(*control);
            if (!size) continue;
            pressed.push_back(control);
            if (std::min(size->x, size->y) < fingertip)
                faults.push_back(PathOf(control->Object()) + ": " +
                                 std::to_string(static_cast<int>(size->x)) + " x " +
                                 std::to_string(static_cast<int>(size->y)));
        }
    // The neighbour is named first. Two destructive controls that are too close are reported once
    // for each of them.
    for (const Control* control : pressed)
        for (const Control* other : pressed)
            if (control != other && control->Object().Get<DestructiveControl>() &&
                Distance(*control, *other) < fingertip)
                faults.push_back(PathOf(other->Object()) + ": is too near to " + PathOf(control->Object()));
    return faults;
}

std::vector<std::string> CheckInterface() {
    return Check().Run();
}

}  // namespace engine
