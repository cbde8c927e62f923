#pragma once

#include <span>
#include <string>

// Joins the words like this: "Wood, Steel, Rope".
inline std::string CommaList(std::span<const std::string> words) {
    std::string list;
    for (size_t i = 0; i < words.size(); i++) list.append(i > 0 ? ", " : "").append(words[i]);
    return list;
}
