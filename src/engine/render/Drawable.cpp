#include "engine/render/Drawable.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

// All active drawables. Disabled ones leave null until the next call of All(), because a whole bridge can
// disappear at once, and removing each piece by itself would take long.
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
    // All() removes the gaps; otherwise the list would grow forever while nothing is drawn.
    if (items.size() == items.capacity()) {
        All();
        items.reserve(items.size() * 2);  // double the room, so that this rarely happens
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
