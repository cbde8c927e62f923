#include "engine/render/Drawable.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

// All active drawables. Disabled ones leave null until the next call of All(), because a whole bridge can
// disappear at once, and removing each piece by itself would take long.
struct DrawableList {
    std::vector<Drawable*> items;
    bool hasGaps = false;
    size_t numPreloaded = 0;  // so many drawables at the start of `items` were preloaded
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
    m_Index = items.size();
    items.push_back(this);
}

void Drawable::Disabled() {
    TheList().items[m_Index] = nullptr;
    TheList().hasGaps = true;
}

const std::vector<Drawable*>& Drawable::All() {
    auto& [items, hasGaps, numPreloaded] = TheList();
    if (hasGaps) {
        const auto firstNew = items.begin() + static_cast<std::ptrdiff_t>(numPreloaded);
        numPreloaded -= static_cast<size_t>(std::count(items.begin(), firstNew, nullptr));
        std::erase(items, nullptr);
        for (size_t i = 0; i < items.size(); i++) items[i]->m_Index = i;
        hasGaps = false;
    }
    return items;
}

bool Drawable::PreloadAll() {
    const std::vector<Drawable*>& all = All();
    // Asks every drawable instead of stopping at the first one that isn't ready, so that all threads have
    // work.
    const auto isWaiting = [](const Drawable* drawable) { return !drawable->Preload(); };
    if (std::count_if(all.begin() + static_cast<std::ptrdiff_t>(TheList().numPreloaded), all.end(),
                      isWaiting) > 0)
        return false;
    TheList().numPreloaded = all.size();
    return true;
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
