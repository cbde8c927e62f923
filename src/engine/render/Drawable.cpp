#include "engine/render/Drawable.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

// Those that went leave gaps until somebody reads the list: a whole bridge goes at once.
struct DrawableList {
    std::vector<Drawable*> items;
    bool hasGaps = false;
};

DrawableList& TheList() {
    static DrawableList list;
    return list;
}

}  // namespace

FIELDS_OF(Drawable)

void Drawable::Enabled() {
    std::vector<Drawable*>& items = TheList().items;
    if (items.size() == items.capacity()) {  // or it would grow for ever where nobody draws
        All();
        items.reserve(items.size() * 2);  // room for as many again, so that this stays rare
    }
    m_Place = items.size();
    items.push_back(this);
}

void Drawable::Disabled() {
    TheList().items[m_Place] = nullptr;
    TheList().hasGaps = true;
}

const std::vector<Drawable*>& Drawable::All() {
    auto& [items, hasGaps] = TheList();
    if (hasGaps) {
        std::erase(items, nullptr);
        for (size_t i = 0; i < items.size(); i++) items[i]->m_Place = i;
        hasGaps = false;
    }
    return items;
}

const WorldMatrix& Drawable::CurrentMatrix() const {
    if (m_MatrixVersion != GetTransform().Version()) {
        m_MatrixVersion = GetTransform().Version();
        m_Matrix = WorldMatrix::Of(GetTransform());
    }
    return m_Matrix;
}

Box BoundsIn(const Transform& pose, const Box& local) {
    return WorldMatrix::Of(pose).BoundsOf(local);
}

}  // namespace engine
