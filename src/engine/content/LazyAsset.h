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
class LazyAsset {
  public:
    LazyAsset() = default;
    LazyAsset(std::nullptr_t) {}
    explicit LazyAsset(std::string_view contentName);  // null if there is no such file
    template <class Made>
    requires std::convertible_to<std::shared_ptr<Made>, std::shared_ptr<const T>> LazyAsset(
        std::shared_ptr<Made> made)
        : m_Asset(std::move(made)) {}

    explicit operator bool() const { return m_UnloadedName || m_Asset; }
    const T& operator*() const { return *Get(); }
    const T* operator->() const { return Get().get(); }
    // Loads the asset if necessary. If the file has errors, they are logged, and the asset is an empty one.
    const std::shared_ptr<const T>& Get() const {
        if (m_UnloadedName) {
            m_Asset = LoadAsset<T>(*m_UnloadedName);
            if (!m_Asset) m_Asset = std::make_shared<T>();
            m_UnloadedName = nullptr;
        }
        return m_Asset;
    }
    // Starts loading the asset on another thread. Returns true once Get() no longer has to wait.
    bool Preload() const {
        if (m_UnloadedName && T::Preload(*m_UnloadedName)) Get();
        return !m_UnloadedName;
    }
    std::string Name() const { return m_UnloadedName ? *m_UnloadedName : AssetName(m_Asset.get()); }

  private:
    // Null once the asset is loaded.
    mutable const std::string* m_UnloadedName = nullptr;
    mutable std::shared_ptr<const T> m_Asset;
};

// Returns a permanent copy of the name, or null if content/<name>.json doesn't exist.
const std::string* FindContentName(std::string_view name);

template <class T>
LazyAsset<T>::LazyAsset(std::string_view contentName) : m_UnloadedName(FindContentName(contentName)) {}

template <class T>
void ReadValue(LazyAsset<T>& value, const Json& json, FieldReader& reader) {
    value = nullptr;
    if (json.IsNull()) return;
    if (!json.IsText()) return reader.Error("wants the name of a content file");
    value = LazyAsset<T>(json.AsText());
    if (!value) ReportMissingAsset(json.AsText(), &reader);
}

template <class T>
Json WriteValue(const LazyAsset<T>& value, FieldWriter&) {
    return value ? Json(value.Name()) : Json();
}

}  // namespace engine
