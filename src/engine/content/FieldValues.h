/*
 * Lets code that knows nothing of a field's C++ type read, write and copy it. FIELDS_OF builds a
 * class's TypeInfo when StaticType is first called, and AddField enters each listed member with
 * its name, its address function and the functions for its type. ValueTypeOf wraps ReadValue,
 * WriteValue and CopyValue in functions that take void pointers. These choose a case by the
 * concepts below and call themselves for the items of lists and maps, while records go back
 * through their own TypeInfo. The FieldReader is handed down all the way, so that errors at any
 * depth have their path and are counted in one place.
 */
#pragma once

#include <array>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/content/Content.h"
#include "engine/content/FieldReader.h"
#include "engine/content/Fields.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Json.h"
#include "engine/math/Box.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"
#include "engine/scene/SceneObject.h"

// How each type of field is read, written and copied. Include this only in .cpp files with FIELDS_OF. To
// support another type, declare ReadValue and WriteValue for it beside that type.
namespace engine {

void ReadValue(bool& value, const Json& json, FieldReader& reader);
// Also takes "infinity" or the name of a number in content/style.json. The version for double
// knows no style names.
void ReadValue(float& value, const Json& json, FieldReader& reader);
void ReadValue(double& value, const Json& json, FieldReader& reader);
void ReadValue(std::string& value, const Json& json, FieldReader& reader);
void ReadValue(Vector2& value, const Json& json, FieldReader& reader);
void ReadValue(Vector3& value, const Json& json, FieldReader& reader);
// A number (degrees about z), three angles in degrees, or the four numbers of the quaternion.
void ReadValue(Quaternion& value, const Json& json, FieldReader& reader);
// "#RRGGBB" or a name from content/style.json.
void ReadValue(Color& value, const Json& json, FieldReader& reader);
void ReadValue(Rect& value, const Json& json, FieldReader& reader);
// Reports an error and returns `otherwise` if the value isn't a whole number within the limits.
int64_t ReadInteger(const Json& json, int64_t min, int64_t max, int64_t otherwise, FieldReader& reader);
// Reads up to `count` numbers from an array. Anything else is an error, and then `numbers` doesn't change.
bool ReadNumbers(float* numbers, size_t count, const Json& json, FieldReader& reader);
Json WriteNumbers(const float* numbers, size_t count);

// bool, the floating-point types and std::string need functions of their own, because the general
// WriteValue below has no case for them. They would end up in its last branch, which writes a
// list.
inline Json WriteValue(bool value, FieldWriter&) {
    return Json(value);
}
inline Json WriteValue(float value, FieldWriter&) {
    return Json(value);
}
inline Json WriteValue(double value, FieldWriter&) {
    return Json(value);
}
inline Json WriteValue(const std::string& value, FieldWriter&) {
    return Json(value);
}
Json WriteValue(const Vector2& value, FieldWriter& writer);
Json WriteValue(const Vector3& value, FieldWriter& writer);
Json WriteValue(const Quaternion& value, FieldWriter& writer);
Json WriteValue(const Color& value, FieldWriter& writer);
Json WriteValue(const Rect& value, FieldWriter& writer);

// True for records and components alike, since FIELDS_OF defines StaticType for both.
template <class T>
concept HasFields = requires {
    T::StaticType();
};
// bool counts as an integral type in C++, but has its own kind in JSON.
template <class T>
concept IsInteger = std::is_integral_v<T> && !std::is_same_v<T, bool>;
// std::string has push_back too and would otherwise be taken for a list of characters.
template <class T>
concept IsList = requires(T list) {
    list.push_back(typename T::value_type());
}
&&!std::is_same_v<T, std::string>;
// A map can also insert a value_type, which is a pair, so types with a mapped_type are excluded.
template <class T>
concept IsSet = requires(T set) {
    set.insert(typename T::value_type());
}
&&!IsList<T> && !requires {
    typename T::mapped_type;
}
&&!std::is_same_v<T, std::string>;
template <class T>
concept IsMap = requires {
    typename T::mapped_type;
};

// Has no definition except for Ref. For other types, RefTarget<T>::Type is therefore invalid, and
// this makes IsRef false instead of stopping the build.
template <class T>
struct RefTarget;
template <class T>
struct RefTarget<Ref<T>> {
    using Type = T;
};
template <class T>
concept IsRef = requires {
    typename RefTarget<T>::Type;
};

template <class T>
struct AssetTarget;
// The const is removed because LoadAsset creates a T and fills its fields before it hands it out
// as const.
template <class T>
struct AssetTarget<std::shared_ptr<T>> {
    using Type = std::remove_const_t<T>;
};
template <class T>
concept IsAsset = requires {
    typename AssetTarget<T>::Type;
};

// Gets what a Ref<T> should hold from the object that was found. A null object gives null, so the
// result of a search can be passed on unchecked.
template <class T>
T* ComponentOf(SceneObject* object) {
    if constexpr (std::is_same_v<T, SceneObject>)
        return object;
    else
        return object ? object->Get<T>() : nullptr;
}

// The general case. If one of the plain functions above fits a type exactly, C++ prefers it to
// this template, which is also how a newly supported type gets its own treatment.
template <class T>
void ReadValue(T& value, const Json& json, FieldReader& reader);

// Replaces the content of a list or set. If the JSON isn't an array, the old content stays,
// because the check comes before clear. In a vector of int, [1, "x", 3] becomes 1, 0, 3 from a
// content file, but 1, 3 from a saved file.
template <class T>
void ReadItems(T& list, const Json& json, FieldReader& reader) {
    if (!json.IsArray()) return reader.Error("wants a list");
    list.clear();
    for (size_t i = 0; i < json.Items().size(); i++) {
        FieldReader::PathScope scope(reader, i);
        // The count before the item, to notice errors at any depth inside of it.
        const int mistakes = reader.ErrorCount();
        typename T::value_type item{};
        ReadValue(item, json.Items()[i], reader);
        // An item of a saved file is dropped as a whole, even if it is a record with just one
        // unsuitable field. A content file keeps it, since its error is already logged.
        if (reader.IsSavedFile() && reader.ErrorCount() > mistakes) continue;
        if constexpr (IsList<T>)
            list.push_back(std::move(item));
        else
            list.insert(std::move(item));
    }
}

// Replaces the content of a map. JSON keys are always texts, so other types of keys are converted
// from the text first. If two texts give the same key, insert keeps the first entry.
template <class T>
void ReadMap(T& map, const Json& json, FieldReader& reader) {
    if (!json.IsObject()) return reader.Error("wants an object");
    map.clear();
    for (const Json::Member& member : json.Members()) {
        FieldReader::PathScope scope(reader, member.first);
        const int mistakes = reader.ErrorCount();
        typename T::key_type key{};
        if constexpr (std::is_same_v<typename T::key_type, std::string>) {
            key = member.first;
        } else if constexpr (std::is_enum_v<typename T::key_type>) {
            // The text is wrapped in a Json, so that the case for enums below looks up the name
            // and reports an unknown one.
            ReadValue(key, Json(member.first), reader);
        } else {
            std::string error;
            // Parsing the key "12" as JSON gives the number 12, which ReadValue can check against
            // the limits of the key's type.
            ReadValue(key, Json::Parse(member.first, error), reader);
        }
        // In a saved file, an entry with an unsuitable key is skipped before its value is read, so
        // it adds no mistakes from the value.
        if (reader.IsSavedFile() && reader.ErrorCount() > mistakes) continue;
        typename T::mapped_type item{};
        ReadValue(item, member.second, reader);
        // A record that is the value of a map is kept even if one of its fields couldn't be read.
        const bool isRecord = HasFields<typename T::mapped_type> && member.second.IsObject();
        // In a saved file, other values are dropped after an error. If the value should be a
        // record but isn't an object, it is dropped as well.
        if (isRecord || reader.ErrorCount() == mistakes || !reader.IsSavedFile())
            map.insert({std::move(key), std::move(item)});
    }
}

// The reference is cleared first, so after any error it is null and doesn't keep its old target. A
// null in the file is a valid way to say that there is no target.
template <class T>
void ReadRef(Ref<T>& value, const Json& json, FieldReader& reader) {
    value = nullptr;
    if (json.IsNull()) return;
    if (!json.IsText()) return reader.Error("wants the path of an object");
    SceneObject* object = reader.Resolve(json.AsText());
    // Resolve has already reported this.
    if (!object) return;
    value = ComponentOf<T>(object);
    // The object exists but lacks the component. This counts as a missing reference too, unlike a
    // value that isn't a text at all.
    if (!value)
        reader.ReportMissingReference("'" + json.AsText() +
                                      "' is there but has no component of the wanted type");
}

// Chooses the case while compiling, so each type contains only its own branch. A type that fits
// none of the concepts is treated as an array of fixed size.
template <class T>
void ReadValue(T& value, const Json& json, FieldReader& reader) {
    if constexpr (std::is_enum_v<T>) {
        // WriteValue writes a number for a value without a name, and this reads it back.
        if (json.IsInteger()) {
            value = static_cast<T>(json.AsInteger());
        } else if (const auto named = EnumFromName<T>(json.AsText())) {
            value = *named;
        } else {
            reader.Error("knows no '" + json.AsText() + "'");
        }
    } else if constexpr (IsInteger<T>) {
        using Limits = std::numeric_limits<T>;
        // ReadInteger works with int64_t, which can't hold the largest uint64_t. Types of 8 bytes
        // therefore end at the maximum of int64_t, while a uint8_t ends at 255.
        constexpr int64_t Max =
            sizeof(T) < 8 ? static_cast<int64_t>(Limits::max()) : std::numeric_limits<int64_t>::max();
        // The current value is passed as `otherwise`, so an unsuitable number leaves it unchanged.
        value = static_cast<T>(
            ReadInteger(json, static_cast<int64_t>(Limits::min()), Max, static_cast<int64_t>(value), reader));
    } else if constexpr (IsRef<T>) {
        ReadRef(value, json, reader);
    } else if constexpr (IsAsset<T>) {
        // A name that can't be loaded makes the pointer null. The reader is passed along so that
        // the error can be reported with the path of this field.
        if (json.IsNull())
            value = nullptr;
        else if (json.IsText())
            value = LoadAsset<typename AssetTarget<T>::Type>(json.AsText(), &reader);
        else
            reader.Error("wants the name of a content file");
    } else if constexpr (IsMap<T>) {
        ReadMap(value, json, reader);
    } else if constexpr (IsList<T> || IsSet<T>) {
        ReadItems(value, json, reader);
    } else if constexpr (requires { value.has_value(); }) {
        // An optional. null empties it, and anything else is read into a new default value, so its
        // old value has no influence.
        if (json.IsNull())
            value.reset();
        else
            ReadValue(value.emplace(), json, reader);
    } else if constexpr (HasFields<T>) {
        ReadFields(T::StaticType(), &value, json, reader);
    } else {
        // An array of fixed size.
        if (!json.IsArray() || json.Items().size() != std::size(value))
            return reader.Error("wants another number of items");
        // Nothing is dropped here, even from saved files, because an item's index has a meaning.
        // The number of items has to match exactly, unlike in ReadNumbers.
        for (size_t i = 0; i < std::size(value); i++) {
            FieldReader::PathScope scope(reader, i);
            ReadValue(value[i], json.Items()[i], reader);
        }
    }
}

// The counterpart to the conversion of keys in ReadMap: the number 12 becomes the key "12", and an
// enum value becomes its name.
template <class T>
std::string MapKeyText(const T& key) {
    if constexpr (std::is_same_v<T, std::string>)
        return key;
    else if constexpr (std::is_enum_v<T>)
        return NameOf(key);
    else
        return std::to_string(key);
}

// Has the same cases as ReadValue and must produce what that accepts, so change the two together.
template <class T>
Json WriteValue(const T& value, FieldWriter& writer) {
    if constexpr (std::is_enum_v<T>) {
        const std::string name = NameOf(value);
        // The name is used only if it can be looked up again. Otherwise the number is written,
        // such as for a combination of flags that has no name.
        return EnumFromName<T>(name) ? Json(name) : Json(static_cast<int64_t>(value));
    } else if constexpr (IsInteger<T>) {
        return Json(static_cast<int64_t>(value));
    } else if constexpr (IsRef<T>) {
        if (!value) return {};
        // For a component, the path of its object is enough. The type isn't written, because the
        // field's own type tells ReadRef which component to get.
        if constexpr (std::is_same_v<typename RefTarget<T>::Type, SceneObject>)
            return writer.PathTo(value.Get());
        else
            return writer.PathTo(&value->Object());
    } else if constexpr (IsAsset<T>) {
        // Only the name is written. The content stays in the asset's file.
        return value ? Json(AssetName(value.get())) : Json();
    } else if constexpr (IsMap<T>) {
        Json json = Json::NewObject();
        for (const auto& [key, item] : value) json.Add(MapKeyText(key), WriteValue(item, writer));
        return json;
    } else if constexpr (requires { value.has_value(); }) {
        return value ? WriteValue(*value, writer) : Json();
    } else if constexpr (HasFields<T>) {
        // The comparison needs an object with default values. Types that can't be created without
        // arguments are written with all their fields.
        if constexpr (std::is_default_constructible_v<T>) {
            if (writer.leavesOutDefaults) {
                // Nested records are compared with a new object of their own type, not with the
                // defaults of the record around them.
                const T defaults{};
                return WriteFields(T::StaticType(), &value, writer, &defaults);
            }
        }
        return WriteFields(T::StaticType(), &value, writer);
    } else {
        // Lists, sets and arrays of fixed size all end here, as they need nothing but a loop.
        Json json = Json::NewArray();
        for (const auto& item : value)
            json.Add(WriteValue(static_cast<const std::decay_t<decltype(item)>&>(item), writer));
        return json;
    }
}

// Assigns a value. References to objects in the tree that is being copied lead to the copies afterwards.
template <class T>
void CopyValue(T& to, const T& from, const CopyMap& copies) {
    // An object outside of the copied tree isn't in the map, so the copy refers to the same object
    // as the original. All objects and components have to be added to the map before any fields
    // are copied, or references to later ones would still lead to the originals.
    if constexpr (IsRef<T>) {
        // Original and copy have the same class, so the copy can be cast to the reference's type.
        if (Entity* copy = from ? copies.Find(*from) : nullptr)
            to = static_cast<typename RefTarget<T>::Type*>(copy);
        else
            to = from;
    } else if constexpr (HasFields<T>) {
        CopyFields(T::StaticType(), &to, &from, copies);
    } else if constexpr (std::is_array_v<T>) {
        // C++ can't assign built-in arrays as a whole.
        for (size_t i = 0; i < std::size(to); i++) CopyValue(to[i], from[i], copies);
    } else if constexpr (IsList<T>) {
        // The assignment gives the list its size and plain content. The second pass is needed only
        // where items can contain references, which still lead to the originals at this point.
        to = from;
        if constexpr (IsRef<typename T::value_type> || HasFields<typename T::value_type>)
            for (size_t i = 0; i < to.size(); i++) CopyValue(to[i], from[i], copies);
    } else {
        // Assets are shared: only the pointer is copied.
        to = from;
    }
}

// Fills a reference from a name alone, for fields that a file leaves out. It returns false if
// nothing fits, without reporting that, so the caller has to decide whether it is an error.
template <class T>
bool FindValueByName(T& value, std::string_view name, FieldReader& reader) {
    using Target = typename RefTarget<T>::Type;
    // Captures nothing, because FindNearest takes a plain function pointer. Objects with the right
    // name but without the component are passed over, and the search goes on further down.
    const auto fits = [](SceneObject& object) { return ComponentOf<Target>(&object) != nullptr; };
    value = ComponentOf<Target>(reader.FindNearest(name, fits));
    return static_cast<bool>(value);
}

// There is one static object for each type, shared by all fields of that type, so the pointer
// stays valid for the whole run. The void pointers given to its functions must point to exactly a
// T, since nothing checks this.
template <class T>
const FieldValueType* ValueTypeOf() {
    static constexpr FieldValueType type = [] {
        // The functions are matched to the members of FieldValueType by position, so their order
        // has to stay the same in both.
        FieldValueType made{[](void* value, const Json& json, FieldReader& reader) {
                                ReadValue(*static_cast<T*>(value), json, reader);
                            },
                            [](const void* value, FieldWriter& writer) {
                                return WriteValue(*static_cast<const T*>(value), writer);
                            },
                            [](void* to, const void* from, const CopyMap& copies) {
                                CopyValue(*static_cast<T*>(to), *static_cast<const T*>(from), copies);
                            },
                            nullptr};
        // For all other types findByName stays null, which shows that they can't be filled by
        // name.
        if constexpr (IsRef<T>) {
            made.findByName = [](void* value, std::string_view name, FieldReader& reader) {
                return FindValueByName(*static_cast<T*>(value), name, reader);
            };
        }
        return made;
    }();
    return &type;
}

// Adds one entry of the list in FIELDS_OF. Member is usually a pointer to a member, but an entry
// can also be the address of an OptionalFields object.
template <class Owner, auto Member>
void AddField(TypeInfo& info, const char* name, bool& optional) {
    if constexpr (std::is_same_v<decltype(Member), const OptionalFields*>) {
        // The marker adds no field itself. It makes every field after it in the same list
        // optional, so the order of the list matters.
        optional = true;
    } else {
        using Value = std::remove_reference_t<decltype(std::declval<Owner&>().*Member)>;
        // Member is a template argument, so the lambda needs no capture and can be stored as a
        // plain function. The owner must be passed as a pointer to Owner itself, not to a class
        // derived from it.
        const auto address = [](void* owner) -> void* { return &(static_cast<Owner*>(owner)->*Member); };
        info.fields.push_back({name, address, ValueTypeOf<Value>(), optional});
    }
}

}  // namespace engine

// The member's spelling becomes the field's name, as in "m_Mass", so renaming a member also
// changes the key in files. `info` and `optional` are local variables of FIELDS_IMPLEMENT.
#define FIELDS_ENTRY(Type, member) engine::AddField<Type, &Type::member>(info, #member, optional);

// Defines Type::StaticType and belongs in one .cpp file. The pass flags come from comparing types:
// &T::Update is a void (Component::*)() only while neither T nor a class between it and Component
// declares its own Update. An abstract component gets no `make`, because it can't be created.
#define FIELDS_OF(Type, ...) FIELDS_IMPLEMENT(Type, , __VA_ARGS__)
// Hands over statements that run before the fields are added. Parent::StaticType() is called
// there, so the parent's information is complete first. toParent casts by way of Type, because the
// parent's part may start at another address. The statements must not contain a comma outside of
// parentheses, or the preprocessor would split them.
#define FIELDS_OF_DERIVED(Type, Parent, ...)                                                                \
    FIELDS_IMPLEMENT(                                                                                       \
        Type, info.parent = &Parent::StaticType();                                                          \
        info.toParent = [](void* self) -> void* { return static_cast<Parent*>(static_cast<Type*>(self)); }; \
        , __VA_ARGS__)

// The pass flags are determined inside of a member function, because a class may have private update
// functions.
#define FIELDS_IMPLEMENT(Type, setParent, ...)                                                          \
    const engine::TypeInfo& Type::StaticType() {                                                        \
        static const engine::TypeInfo type = [] {                                                       \
            engine::TypeInfo info;                                                                      \
            info.name = engine::NameWithoutNamespaces(#Type);                                           \
            setParent[&]<class T>(T*) {                                                                 \
                if constexpr (std::is_base_of_v<engine::Component, T>) {                                \
                    using Call = void (engine::Component::*)();                                         \
                    if (!std::is_same_v<decltype(&T::FixedUpdate), Call>)                               \
                        info.passes |= engine::FixedUpdatePass;                                         \
                    if (!std::is_same_v<decltype(&T::Update), Call>) info.passes |= engine::UpdatePass; \
                    if (!std::is_same_v<decltype(&T::LateUpdate), Call>)                                \
                        info.passes |= engine::LateUpdatePass;                                          \
                    if constexpr (!std::is_abstract_v<T>)                                               \
                        info.make = []() -> engine::Component* { return engine::Component::New<T>(); }; \
                    info.toOwner = [](engine::Component& component) -> void* {                          \
                        return static_cast<T*>(&component);                                             \
                    };                                                                                  \
                }                                                                                       \
            }                                                                                           \
            (static_cast<Type*>(nullptr));                                                              \
            [[maybe_unused]] bool optional = false;                                                     \
            FOR_EACH(FIELDS_ENTRY, Type, __VA_ARGS__)                                                   \
            return info;                                                                                \
        }();                                                                                            \
        return type;                                                                                    \
    }                                                                                                   \
    FIELDS_REGISTER(Type, __COUNTER__)

// This extra step makes the preprocessor replace __COUNTER__ by its number before ## joins it to
// the name. The number keeps the names apart if a file describes several types.
#define FIELDS_REGISTER(Type, number) FIELDS_REGISTER_AS(Type, number)
// The variable exists for its initialization, which registers component types when the program
// starts. For other records the left side is false, so nothing is registered. StaticType builds
// its object at the first call, so the order in which the .cpp files are initialized doesn't
// matter to it.
#define FIELDS_REGISTER_AS(Type, number)                    \
    [[maybe_unused]] static const bool Registered##number = \
        std::is_base_of_v<engine::Component, Type> && engine::RegisterComponentType(Type::StaticType());
