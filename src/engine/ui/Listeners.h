#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Ref.h"

namespace engine {

// Who wants to hear of a widget's event. A listener may remove others, or destroy the widget, while it runs:
// those that were there when the event happened still hear of it.
template <class... Arguments>
class Listeners {
  public:
    using Call = std::function<void(Arguments...)>;

    // With an owner the listener ends with it, and can be removed alone.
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
