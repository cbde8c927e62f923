#pragma once

#include <initializer_list>

#include "engine/core/Json.h"

// A JSON object with these members.
inline engine::Json JsonWith(std::initializer_list<engine::Json::Member> members) {
    engine::Json object = engine::Json::NewObject();
    for (const auto& [key, value] : members) object.Add(key, value);
    return object;
}
