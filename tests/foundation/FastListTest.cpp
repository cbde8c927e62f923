/*
 * Checks a list that keeps its count and its capacity apart: how it grows, what stays in the slots
 * beyond the count, and how items are removed. An index is checked against the capacity, not the
 * count, so some checks read slots behind the last item.
 */
#include "foundation/FastList.h"

#include <gtest/gtest.h>

#include <numeric>

namespace {

FastList<int> ListOf(std::initializer_list<int> values, int16_t capacity = 16) {
    FastList<int> list(capacity);
    for (const int value : values) list.Add(value);
    return list;
}

std::vector<int> Contents(const FastList<int>& list) {
    return {list.begin(), list.end()};
}

}  // namespace

// A list grows to the requested size plus `extra`. At -1 it chooses the extra space itself.
TEST(FastList, GrowsByItsRules) {
    struct Case {
        int16_t capacity;
        int request, extra, expected;
    };
    for (const auto& [capacity, request, extra, expected] : std::initializer_list<Case>{
             {4, 5, 3, 8}, {16, 17, -1, 48}, {0, 1, -1, 32}, {16, 32, -1, 64}, {10, 10, -1, 10}}) {
        FastList<int> list(capacity);
        list.Reserve(request, extra);
        EXPECT_EQ(list.Capacity(), expected) << request;
    }
    FastList<int> full(20);
    full.SetSize(20);
    std::iota(full.begin(), full.end(), 0);
    // The argument lies in the list's own storage, which has to grow from 20 to 40 during this
    // call. The value must survive that.
    full.Add(full[7]);
    EXPECT_EQ(full.Capacity(), 40);
    EXPECT_EQ(full[19], 19);
    EXPECT_EQ(full[20], 7);
    EXPECT_EQ(ListOf({1}, 0).Capacity(), 16);
}

TEST(FastList, UnusedSlotsKeepTheirValuesUntilAnEmptyListGrows) {
    FastList<int> list = ListOf({1, 2, 3});
    list.Clear();
    EXPECT_EQ(list[2], 3);
    list.SetSize(3);
    EXPECT_EQ(Contents(list), (std::vector{1, 2, 3}));
    list.Clear();
    list.ReserveMore(40, 32);  // this one keeps the values; SetSize doesn't, if it has to grow the list
    EXPECT_EQ(list.Capacity(), 72);
    EXPECT_EQ(list[1], 2);
    list.SetSize(80);
    EXPECT_EQ(list[1], 0);
    EXPECT_THROW(list[list.Capacity()], std::out_of_range);
    EXPECT_THROW(list[-1], std::out_of_range);
    // Also cuts the count from 80 to 2. The list is then full, and the unchecked add throws
    // instead of growing it.
    list.SetCapacity(2);
    EXPECT_EQ(list.Count(), 2);
    EXPECT_THROW(list.Add_Unchecked(1), std::out_of_range);
}

TEST(FastList, Removes) {
    FastList<int> list = ListOf({1, 2, 3});
    // Returns the item from the end, which has filled the gap.
    EXPECT_EQ(list.RemoveAtAndSwap(0), 3);
    EXPECT_EQ(Contents(list), (std::vector{3, 2}));
    EXPECT_EQ(&list.RemoveAtAndSwap_Faster_Unchecked(1), &list[1]);
    EXPECT_EQ(list[1], 2);
    EXPECT_EQ(list.RemoveAtAndSwap(0), 3);
    EXPECT_EQ(list.Count(), 0);

    list = ListOf({7, 8, 7});
    // Takes out the first 7 and keeps the order of the rest; a swap with the last item would leave
    // 7, 8.
    EXPECT_TRUE(list.Remove_Slow(7));
    EXPECT_FALSE(list.Remove_Slow(9));
    EXPECT_EQ(Contents(list), (std::vector{8, 7}));
}
