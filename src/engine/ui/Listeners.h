#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Ref.h"

namespace engine {

// The callbacks for an event of a widget. A callback may remove others, or destroy the widget. All callbacks
// that existed when the event happened are still called, except for those whose owner was destroyed.
template <class... Arguments>
class Listeners {
  public:
    using Call = std::function<void(Arguments...)>;

    // A callback with an owner is removed when the owner is destroyed, and can be removed with RemoveOf().
    void Add(Call call) { m_Items.push_back({std::move(call), nullptr, false}); }
    void Add(Entity* owner, Call call) { m_Items.push_back({std::move(call), owner, true}); }
    void RemoveOf(const Entity* owner) {
        std::erase_if(m_Items, [&](const Item& item) { return item.isOwned && item.owner == owner; });
    }
    void RemoveAll() { m_Items.clear(); }
    bool IsEmpty() const { return m_Items.empty(); }

    void Invoke(Arguments... arguments) const {
        const std::vector<Item> items = m_Items;
        for (const Item& item : items)
            if (!item.isOwned || item.owner) item.call(arguments...);
    }

  private:
    struct Item {
        Call call;
        Ref<Entity> owner;
        bool isOwned;
    };
    std::vector<Item> m_Items;
};

}  // namespace engine
