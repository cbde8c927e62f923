#pragma once

#include <algorithm>
#include <vector>

#include "engine/scene/Ref.h"
#include "foundation/Singleton.h"

namespace Common::Base2 {

enum class RegistryOp { Add, Remove };

// Collects the components of one type that were enabled or disabled since the last physics step. The World
// then applies these events in an order that depends only on the components, so that the order in which the
// scene enabled them can't influence the simulation.
template <class TItem>
class Registry : public Singleton<Registry<TItem>> {
  public:
    struct Event {
        RegistryOp type;
        // Keeps the fields of a destroyed component readable, because the World still needs them.
        engine::StrongRef<TItem> item;
        int persistentId;
        // Position in the order of the calls, which decides between otherwise equal events.
        int tempId;

        static int Comparison(const Event& a, const Event& b);
    };

    static void Add(TItem* item) { Record(RegistryOp::Add, item); }
    static void Remove(TItem* item) { Record(RegistryOp::Remove, item); }
    static void Clear() { Events().clear(); }

    static int EventCount() { return static_cast<int>(Events().size()); }
    static const std::vector<Event>& GetAllEvents_DontModify() { return Events(); }
    // Sorts the events for the World, and drops the Add events of destroyed components.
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

// Returns a negative number if a comes first. Destroyed components come before live ones, because they can't
// be compared by their place in the scene any more.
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
