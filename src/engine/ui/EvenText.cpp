#include "engine/ui/EvenText.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"

namespace engine {

FIELDS_OF(EvenText, m_Labels)

namespace {

template <class Call>
void ForEachLabel(const SceneObject& object, const std::string& name, const Call& call) {
    for (const SceneObject* child : object.Children()) {
        if (!child->IsActive()) continue;
        if (Label* label = child->name == name ? child->Get<Label>() : nullptr) call(*label);
        ForEachLabel(*child, name, call);
    }
}

}  // namespace

void EvenText::LateUpdate() {
    if (m_SeenChanges == Label::RowChanges()) return;
    m_SeenChanges = Label::RowChanges();
    float size = 1000.0f;
    ForEachLabel(Object(), m_Labels,
                 [&](const Label& label) { size = std::min(size, label.FittingTextSize()); });
    ForEachLabel(Object(), m_Labels, [&](Label& label) { label.LimitTextSize(size); });
}

}  // namespace engine
