#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/text/TextKey.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/SizedContent.h"

namespace engine {

// Shows a text. This is either a text from content/texts/ in the player's language, chosen by its key, or one
// that the code sets.
class Label : public Graphic, public SizedContent {
    FIELDS(Label)
  public:
    enum class VerticalAlign { Top, Middle, Bottom };

    Label() { m_TakesHits = false; }

    std::string Text() const;
    void SetText(std::string_view text);
    void SetKey(std::string_view key);

    float m_TextSize = 20.0f;
    float m_MinTextSize = 0.0f;  // above 0: a text that doesn't fit gets smaller, down to this size
    TextAlign m_Align = TextAlign::Center;
    VerticalAlign m_VerticalAlign = VerticalAlign::Middle;
    bool m_Wraps = true;
    bool m_IsBold = false;
    bool m_HasMarkup = true;          // false for texts by players
    bool m_HasTabularDigits = false;  // for numbers that change while the player looks at them
    // Shows one line in any case: line breaks become spaces, and a text that is too long is shortened and
    // gets a "…". Only for texts without markup.
    bool m_HasEllipsis = false;

    void Paint(const Brush& brush, const Rect& rect) const override;
    float PreferredWidth() const override;
    float PreferredHeight(float width) const override;

    // The area that the text covers, in the label's local units.
    Rect TextRect() const;
    // Whether a word was too long for its line and had to be cut.
    bool HasCutWords() const;
    // For labels that shrink together (see EqualTextSize): FindFit() returns the size at which this text
    // fits, or its smallest size and false, and LimitTextSize() sets the largest size that it may use.
    struct Fit {
        float textSize;
        bool fits;
    };
    Fit FindFit() const;
    float ShownTextSize() const;
    void LimitTextSize(float max) { m_MaxTextSize = max; }
    // The positions of all letters, for the caret and the selection of a TextField.
    struct Letters {
        const TextLayout& layout;  // in pixels, from the upper left corner of the text
        Vector2 upperLeft;         // in the label's local units
        float pixelsPerUnit;
    };
    Letters GetLetters() const;
    // Returns the id of the link at a point of the screen, or "".
    std::string LinkAt(Vector2 pixels) const;

  private:
    struct Source;
    struct CachedLayout;
    const std::string& TextOrKey() const;  // the key, or the text if there is no key
    Source SourceFor(Vector2 room, float pixelsPerUnit) const;
    Vector2 Measure(float width) const;
    const CachedLayout& GetLayout(Vector2 room, float pixelsPerUnit) const;
    ShapedText Shape(const std::string& text, float size, float pixelsPerUnit) const;
    TextLayout LayOut(const std::string& text, float size, float width, float pixelsPerUnit) const;
    TextLayout LayOutFitting(const std::string& text, float& size, Vector2 room, float pixelsPerUnit) const;
    void Balance(TextLayout& layout, const std::string& text, float size, float pixelsPerUnit) const;
    Vector2 UpperLeft(const CachedLayout& shown, const Rect& rect) const;

    std::string m_Text;
    TextKey m_Key;
    float m_MaxTextSize = 1000.0f;
    // Cached layouts: as painted, for FindFit(), and for Measure() without and with a width.
    mutable std::shared_ptr<CachedLayout> m_Painted;
    mutable std::shared_ptr<CachedLayout> m_Fitting;
    mutable std::shared_ptr<CachedLayout> m_Measured;
    mutable std::shared_ptr<CachedLayout> m_MeasuredForWidth;
    mutable float m_PaintedScale = 0.0f;  // pixels per unit when the label was last painted
};

}  // namespace engine
