#pragma once

#include <utility>
#include <vector>

namespace Common::Extension {

template <class T>
T PopLast(std::vector<T>& list) {
    T last = std::move(list.back());
    list.pop_back();
    return last;
}

// The last element moves into the hole, an order that the simulation relies on. Returns what stands there
// now; for the last index, the removed element itself.
template <class T>
T RemoveAtAndSwap(std::vector<T>& list, int removeIndex) {
    T last = PopLast(list);
    if (removeIndex < static_cast<int>(list.size())) list[removeIndex] = last;
    return last;
}

}  // namespace Common::Extension
