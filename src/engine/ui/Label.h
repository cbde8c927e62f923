#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/text/Font.h"
#include "engine/text/TextKey.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/SizedContent.h"

namespace engine {

// A text, either from the table by its key, in the player's language, or one that the code sets.
class Label : public Graphic, public SizedContent {
    FIELDS(Label)
  public:
    enum class Place { Top, Middle, Bottom };

    Label() { m_TakesHits = false; }

    std::string Text() const;
    void SetText(std::string_view text);
    void SetKey(std::string_view key);

    float m_TextSize = 20.0f;
    float m_LeastTextSize = 0.0f;  // above 0: letters shrink down to this where the text doesn't fit
    TextAlign m_Align = TextAlign::Center;
    Place m_Place = Place::Middle;
    bool m_Wraps = true;
    bool m_IsBold = false;
    bool m_HasMarkup = true;    // off for what players wrote
    bool m_EndsInDots = false;  // where it is too long for its line; only without markup

    void Enabled() override;
    void Paint(const Brush& brush, const Rect& rect) const override;
    float WantedWidth() const override;
    float WantedHeight(float width) const override;

    // In canvas units, as it is shown now.
    Rect TextRect() const;
    bool HasCutWords() const;
    // The size at which it fits, and the largest that it may take meanwhile: for a row that shrinks together.
    float FittingTextSize() const;
    float ShownTextSize() const;
    void LimitTextSize(float largest) { m_LargestTextSize = largest; }
    static int RowChanges();  // grows when another text may have to shrink
    // Where each letter stands, for who writes or marks them.
    struct Letters {
        const TextLayout& layout;  // pixels from the upper left corner
        Vector2 upperLeft;         // canvas units in the label's own space
        float pixelsPerUnit;
    };
    Letters GetLetters() const;
    // The link under a point of the screen, "" without one.
    std::string LinkAt(Vector2 pixels) const;

  private:
    struct Source;
    struct Shown;
    void NoteChange();
    const std::string& Words() const;  // a key stands for its text
    Source SourceFor(Vector2 room, float pixelsPerUnit) const;
    Vector2 Measure(float width) const;
    const Shown& Show(Vector2 room, float pixelsPerUnit) const;
    TextLayout LayOut(const std::string& text, float size, float width, float pixelsPerUnit) const;
    TextLayout LayOutFitting(const std::string& text, float& size, Vector2 room, float pixelsPerUnit) const;
    void Balance(TextLayout& layout, const std::string& text, float size, float pixelsPerUnit) const;
    Vector2 UpperLeft(const Shown& shown, const Rect& rect) const;

    std::string m_Text;
    TextKey m_Key;
    static constexpr float NoLimit = 1000.0f;
    float m_LargestTextSize = NoLimit;
    mutable std::shared_ptr<Shown> m_Shown;
    mutable std::shared_ptr<Shown> m_Fitting;
    mutable std::shared_ptr<Shown> m_Measured;
    mutable std::shared_ptr<Shown> m_MeasuredForWidth;
    mutable float m_PaintedScale = 0.0f;
};

}  // namespace engine
