#pragma once

#include <algorithm>
#include <vector>

#include "engine/scene/Ref.h"
#include "foundation/Singleton.h"

namespace Common::Base2 {

enum class RegistryOp { Add, Remove };

// What joined and left since the last step, for one type of component. The world applies it in an order that
// depends on the components alone, so the order in which the scene switches them on never reaches the
// simulation.
template <class TItem>
class Registry : public Singleton<Registry<TItem>> {
  public:
    struct Event {
        RegistryOp type;
        engine::Keep<TItem> item;  // the world still reads the fields of destroyed members
        int persistentId;
        int tempId;

        static int Comparison(const Event& a, const Event& b);
    };

    static void Add(TItem* item) { Record(RegistryOp::Add, item); }
    static void Remove(TItem* item) { Record(RegistryOp::Remove, item); }
    static void Clear() { Events().clear(); }

    static int EventCount() { return static_cast<int>(Events().size()); }
    static const std::vector<Event>& GetAllEvents_DontModify() { return Events(); }
    // Without the Add events of items that no longer exist.
    static std::vector<Event>& SortAndGetEvents() {
        std::erase_if(Events(), [](const Event& event) {
            return event.type == RegistryOp::Add && !event.item.IsAlive();
        });
        std::ranges::sort(Events(),
                          [](const Event& a, const Event& b) { return Event::Comparison(a, b) < 0; });
        return Events();
    }

  private:
    static std::vector<Event>& Events() { return Registry::instance().m_Events; }
    static void Record(RegistryOp type, TItem* item) {
        Events().push_back({type, item, item->persistentId(), EventCount()});
    }

    std::vector<Event> m_Events;
};

// Destroyed items come first: they have lost the places in the scene that live ones are ordered by.
template <class TItem>
int Registry<TItem>::Event::Comparison(const Event& a, const Event& b) {
    if (a.item.IsAlive() != b.item.IsAlive()) return a.item.IsAlive() ? 1 : -1;
    if constexpr (requires { a.item->CompareTo(*b.item); }) {
        const int byItem = a.item.IsAlive() ? a.item->CompareTo(*b.item) : 0;
        if (byItem != 0) return byItem;
    }
    if (a.persistentId != b.persistentId) return a.persistentId < b.persistentId ? -1 : 1;
    return a.tempId - b.tempId;
}

}  // namespace Common::Base2
