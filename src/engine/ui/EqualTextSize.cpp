/*
 * Runs in two passes: the first finds the smallest text size that the active labels need, the
 * second limits all of them to it. If a text doesn't fit and there are pictures to stand in, the
 * limit is 0 instead and the pictures move to the middle.
 */
#include "engine/ui/EqualTextSize.h"

#include <algorithm>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"

namespace engine {

FIELDS_OF(EqualTextSize, m_Labels, m_Pictures)

namespace {

// A row within this one, such as an open tray, looks after its own labels and pictures.
template <class T, class Call>
void ForEachInRow(const SceneObject& row, const std::string& name, const Call& call) {
    for (const SceneObject* child : row.Children()) {
        if (child->Get<EqualTextSize>()) continue;
        if (T* found = child->name == name ? child->Get<T>() : nullptr) call(*found);
        ForEachInRow<T>(*child, name, call);
    }
}

template <class Call>
void ForEachLabel(const SceneObject& row, const std::string& name, const Call& call) {
    ForEachInRow<Label>(row, name, [&](Label& label) {
        if (label.Object().IsActiveInTree()) call(label);
    });
}

}  // namespace

void EqualTextSize::LaidOut() {
    Label::Fit all{1000.0f, true};  // larger than any text
    ForEachLabel(Object(), m_Labels, [&](const Label& label) {
        const Label::Fit fit = label.FindFit();
        // Sizes of 20 and 14 give 14, and one text that doesn't fit is enough to clear the flag.
        all = {std::min(all.textSize, fit.textSize), all.fits && fit.fits};
    });
    const bool shows = all.fits || m_Pictures.empty();
    ForEachLabel(Object(), m_Labels, [&](Label& label) { label.LimitTextSize(shows ? all.textSize : 0.0f); });
    // Pictures move only when this changes. Another pass while the texts are hidden would save the
    // shifted height as the normal one.
    if (shows == std::exchange(m_ShowsTexts, shows)) return;
    ForEachInRow<Element>(Object(), m_Pictures, [&](Element& picture) {
        const Vector2 position = picture.Position();
        if (!shows) m_NormalY = position.y;
        // Measured from the picture's center, because its position is that of its pivot.
        const float toMiddle = picture.ParentElement()->LocalRect().Center().y -
                               picture.ParentElement()->PixelsToLocal(picture.PixelRect().Center()).y;
        picture.SetPosition({position.x, shows ? m_NormalY : position.y + toMiddle});
    });
}

}  // namespace engine
