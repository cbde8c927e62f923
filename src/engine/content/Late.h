#pragma once

#include <concepts>
#include <cstddef>
#include <memory>
#include <string>
#include <string_view>

#include "engine/content/Content.h"
#include "engine/core/Json.h"

namespace engine {

// An asset that is loaded only when someone uses it, because templates refer to far more than a player gets
// to see. Code can also assign an asset that it has made itself.
template <class T>
class Late {
  public:
    Late() = default;
    Late(std::nullptr_t) {}
    explicit Late(std::string_view contentName);  // null if there is no such file
    template <class Made>
    requires std::convertible_to<std::shared_ptr<Made>, std::shared_ptr<const T>> Late(
        std::shared_ptr<Made> made)
        : m_Made(std::move(made)) {}

    explicit operator bool() const { return m_Waiting || m_Made; }
    const T& operator*() const { return *Get(); }
    const T* operator->() const { return Get().get(); }
    // Loads the asset if necessary. If the file has errors, they are logged, and the asset is an empty one.
    const std::shared_ptr<const T>& Get() const {
        if (m_Waiting) {
            m_Made = LoadAsset<T>(*m_Waiting);
            if (!m_Made) m_Made = std::make_shared<T>();
            m_Waiting = nullptr;
        }
        return m_Made;
    }
    // Starts loading the asset on another thread. Returns true once Get() no longer has to wait.
    bool Prepare() const {
        if (m_Waiting && T::Prepare(*m_Waiting)) Get();
        return !m_Waiting;
    }
    std::string Name() const { return m_Waiting ? *m_Waiting : AssetName(m_Made.get()); }

  private:
    // The name of an asset that isn't loaded yet; otherwise null.
    mutable const std::string* m_Waiting = nullptr;
    mutable std::shared_ptr<const T> m_Made;
};

// Returns a permanent copy of the name, or null if content/<name>.json doesn't exist.
const std::string* FindContentName(std::string_view name);

template <class T>
Late<T>::Late(std::string_view contentName) : m_Waiting(FindContentName(contentName)) {}

template <class T>
void ReadValue(Late<T>& value, const Json& json, FieldReader& reader) {
    value = nullptr;
    if (json.IsNull()) return;
    if (!json.IsText()) return reader.Error("wants the name of a content file");
    value = Late<T>(json.AsText());
    if (!value) MissingAsset(json.AsText(), &reader);
}

template <class T>
Json WriteValue(const Late<T>& value, FieldWriter&) {
    return value ? Json(value.Name()) : Json();
}

}  // namespace engine
