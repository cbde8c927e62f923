/*
 * Finds the smallest fitting text size among the active labels below, then limits all of them to
 * it. As this may be called after layouts that changed nothing, a snapshot of the inputs decides
 * whether to measure again.
 */
#include "engine/ui/EvenText.h"

#include <algorithm>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Texts.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"

namespace engine {

FIELDS_OF(EvenText, m_Labels)

namespace {

template <class Call>
void ForEachLabel(const SceneObject& object, const std::string& name, const Call& call) {
    for (const SceneObject* child : object.Children()) {
        // Leaves out the whole branch, so a hidden label can't shrink the visible ones.
        if (!child->IsActive()) continue;
        if (Label* label = child->name == name ? child->Get<Label>() : nullptr) call(*label);
        ForEachLabel(*child, name, call);
    }
}

}  // namespace

void EvenText::LaidOut() {
    const Seen now{Label::RowChanges(), Layout::Resizings(), Texts::Version(), Screen::Size()};
    // The exchange stores the new snapshot before comparing.
    if (now == std::exchange(m_Seen, now)) return;
    float size = 1000.0f;  // larger than any text
    ForEachLabel(Object(), m_Labels,
                 [&](const Label& label) { size = std::min(size, label.FittingTextSize()); });
    ForEachLabel(Object(), m_Labels, [&](Label& label) { label.LimitTextSize(size); });
}

}  // namespace engine
