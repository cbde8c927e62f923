#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/ForEach.h"

// A record or component declares FIELDS(Its Name) in its header and lists them once in its .cpp, after
// including engine/content/FieldValues.h:
//
//     FIELDS_OF(Rock, m_Height, m_Material, Optional, m_Shadow)
//
// That one list serves content files, saved objects and the copying of objects and components. A class
// that builds on another one with fields names it first: FIELDS_OF_DERIVED(Toggle, Widget, m_IsOn).
// References that stand after the word Optional may stay empty in a panel.
namespace engine {

class Component;
class Json;
class FieldReader;
class FieldWriter;
class CopyMap;

// What can be done with a value whose C++ type is known only to the .cpp that lists it.
struct FieldValueType {
    void (*read)(void* value, const Json& json, FieldReader& reader);
    Json (*write)(const void* value, FieldWriter& writer);
    void (*copy)(void* to, const void* from, const CopyMap& copies);
    // For references left out of a panel file: the widget of this name. Null for all other types.
    bool (*findByName)(void* value, std::string_view name, FieldReader& reader);
};

struct Field {
    const char* name;
    void* (*address)(void* owner);
    const FieldValueType* type;
    bool optional = false;
};

enum Passes { FixedUpdatePass = 1, UpdatePass = 2, LateUpdatePass = 4 };

struct TypeInfo {
    const char* name = "";             // without namespaces
    const TypeInfo* parent = nullptr;  // whose fields come first
    void* (*toParent)(void*) = nullptr;
    std::vector<Field> fields;
    Component* (*make)() = nullptr;       // none for records and abstract components
    void* (*self)(Component&) = nullptr;  // the address that the fields of a component are counted from
    int passes = 0;                       // which updates a component overrides

    bool IsA(const TypeInfo& other) const;
    const Field* Find(std::string_view fieldName) const;  // also among the parents'
};

const TypeInfo* FindComponentType(std::string_view name);
bool RegisterComponentType(const TypeInfo& type);

const char* NameWithoutNamespaces(const char* name);

// For a panel: each reference that the file leaves out finds the widget of its own name.
void FindFieldsByName(const TypeInfo& type, void* owner, const Json& json, FieldReader& reader);

// Everything the list names, parents first.
void ReadFields(const TypeInfo& type, void* owner, const Json& json, FieldReader& reader);
// What equals the fields of `fresh`, if one is given, is left out.
Json WriteFields(const TypeInfo& type, const void* owner, FieldWriter& writer, const void* fresh = nullptr);
void CopyFields(const TypeInfo& type, void* to, const void* from, const CopyMap& copies);

struct OptionalFields {};

}  // namespace engine

#define FIELDS(Type)                                                     \
  public:                                                                \
    static const engine::TypeInfo& StaticType();                         \
    [[maybe_unused]] static constexpr engine::OptionalFields Optional{}; \
    using TypeWithFields = Type;
