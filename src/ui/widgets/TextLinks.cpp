/*
 * Makes the links in a label visible and usable. AddLinkMarkup prepares the text, Paint fills the
 * area behind the link under the pointer, and Clicked passes a link to Follow, which opens a tip
 * of the game or an outside link.
 */
#include "ui/widgets/TextLinks.h"

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/platform/Window.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Label.h"
#include "foundation/ParseNumber.h"
#include "foundation/utils/Utils.h"
#include "ui/GameUI.h"
#include "ui/build/help/Panel_Tip.h"

FIELDS_OF_DERIVED(TextLinks, engine::Widget, m_Label, m_HighlightColor)

std::string TextLinks::AddLinkMarkup(std::string text) {
    // The link tag stays in the result, so a second call on the same text would wrap it again. The
    // closing tags follow in reverse order.
    text = Utils::ReplaceAll(std::move(text), "<link=", "<#4FB0E8><u><link=");
    return Utils::ReplaceAll(std::move(text), "</link>", "</link></u></color>");
}

void TextLinks::Follow(std::string_view link) {
    constexpr std::string_view TipPrefix = "tip_";
    if (!link.starts_with(TipPrefix)) {
        engine::Window::OpenLink(std::string(link));
        return;
    }
    // Links count tips from 1 and the index from 0: "tip_3" opens index 2. Without a valid number
    // the value is 0, and nothing happens.
    const int number = ParseWholeNumber(link.substr(TipPrefix.size())).value_or(0);
    if (number > 0) GameUI::m_Instance->m_Tip->GoToTipIndex(number - 1);
}

std::string TextLinks::HoveredLink() const {
    return m_IsHovered ? m_Label->LinkAt(engine::Input::PointerPosition()) : "";
}

void TextLinks::Paint(const engine::Brush& brush, const engine::Rect&) const {
    constexpr float Radius = 4.0f;
    const std::string hovered = HoveredLink();
    if (hovered.empty()) return;
    const engine::Label::Letters letters = m_Label->GetLetters();
    const auto toLabel = [&](engine::Vector2 pixels) {
        return letters.upperLeft + pixels * (1.0f / letters.pixelsPerUnit);
    };
    // Goes on after a match, so every rectangle with the hovered id is filled.
    for (const auto& [id, rect] : letters.layout.links)
        if (id == hovered)
            brush.Fill(engine::Rect::FromCorners(toLabel(rect.Min()), toLabel(rect.Max())), m_HighlightColor,
                       Radius);
}

void TextLinks::Clicked(engine::PointerEvent& event) {
    const std::string link = m_Label->LinkAt(event.position);
    if (event.button == 0 && !link.empty()) Follow(link);
}
