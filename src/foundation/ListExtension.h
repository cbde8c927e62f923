#pragma once

#include <utility>
#include <vector>

namespace Common::Extension {

// Removes the last element and returns it. The list must not be empty.
template <class T>
T PopLast(std::vector<T>& list) {
    T last = std::move(list.back());
    list.pop_back();
    return last;
}

// Removes an element and fills the gap with the last one. The simulation relies on the resulting order.
// Returns the moved element, or the removed one if that was the last.
template <class T>
T RemoveAtAndSwap(std::vector<T>& list, int removeIndex) {
    T last = PopLast(list);
    if (removeIndex < static_cast<int>(list.size())) list[removeIndex] = last;
    return last;
}

}  // namespace Common::Extension
