/*
 * Walks the field list of a TypeInfo and of its base classes to find, read, write or copy values
 * through function pointers, without knowing their C++ types. Each step to a base class also
 * converts the owner with toParent, because a field's address counts from the class that declares
 * it. Component types enter a map by name through RegisterComponentType, and FindComponentType
 * looks them up there.
 */
#include "engine/content/Fields.h"

#include <unordered_map>

#include "engine/content/FieldReader.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"

namespace engine {
namespace {

// The map is created on the first call, so registering works even while another file's globals are
// being initialized. Keys point at the type's name and values at the TypeInfo, so both must
// outlive the map.
std::unordered_map<std::string_view, const TypeInfo*>& ComponentTypes() {
    static std::unordered_map<std::string_view, const TypeInfo*> types;
    return types;
}

// Returns the address of the base class that declares the field, from which Field::address() counts.
void* OwnerOf(const TypeInfo& type, const Field* field, void* owner) {
    // Compares addresses, not names, so the field must come from Find() on this type. A copy of a
    // Field would never match, and the search would run past the last base class.
    for (const Field& own : type.fields)
        if (&own == field) return owner;
    return OwnerOf(*type.parent, field, type.toParent(owner));
}

}  // namespace

const char* NameWithoutNamespaces(const char* name) {
    const char* start = name;
    // "engine::Door" gives "Door", and a name without colons comes back whole. The result points
    // into the argument.
    for (const char* c = name; *c; c++)
        if (*c == ':') start = c + 1;
    return start;
}

bool TypeInfo::IsA(const TypeInfo& other) const {
    return this == &other || (parent && parent->IsA(other));
}

const Field* TypeInfo::Find(std::string_view fieldName) const {
    // The class's own fields are searched first, so they hide a base class field of the same name.
    for (const Field& field : fields)
        if (field.name == fieldName) return &field;
    return parent ? parent->Find(fieldName) : nullptr;
}

const TypeInfo* FindComponentType(std::string_view name) {
    const auto found = ComponentTypes().find(name);
    return found == ComponentTypes().end() ? nullptr : found->second;
}

bool RegisterComponentType(const TypeInfo& type) {
    // Abstract types can't be created. They only provide fields for derived types.
    if (!type.make) return false;
    // emplace keeps the first type if the name is taken.
    const bool isNew = ComponentTypes().emplace(type.name, &type).second;
    if (!isNew) LogError(std::string("Two component types are called '") + type.name + "'");
    return isNew;
}

void ReadField(const TypeInfo& type, void* owner, const std::string& key, const Json& value,
               FieldReader& reader) {
    FieldReader::PathScope scope(reader, key);
    const Field* field = type.Find(key);
    // A saved file may hold unknown fields, which are skipped without an error. "type" names the
    // component and is accepted in any file.
    if (field)
        field->type->read(field->address(OwnerOf(type, field, owner)), value, reader);
    else if (!reader.IsSavedFile() && key != "type")
        reader.Error("no such field");
}

void ReadFields(const TypeInfo& type, void* owner, const Json& json, FieldReader& reader) {
    if (!json.IsObject()) return reader.Error("wants an object");
    for (const auto& [key, value] : json.Members()) ReadField(type, owner, key, value, reader);
}

void FindFieldsByName(const TypeInfo& type, void* owner, const Json& json, FieldReader& reader) {
    if (type.parent) FindFieldsByName(*type.parent, type.toParent(owner), json, reader);
    for (const Field& field : type.fields) {
        if (!field.type->findByName || json.Find(field.name)) continue;
        std::string_view widget = field.name;
        // A field m_Title looks for a widget called "Title".
        if (widget.starts_with("m_")) widget.remove_prefix(2);
        FieldReader::PathScope scope(reader, field.name);
        if (field.type->findByName(field.address(owner), widget, reader) || field.optional) continue;
        reader.ReportMissingReference("finds no '" + std::string(widget) +
                                      "' of the wanted type below the panel");
    }
}

namespace {

void AddFields(const TypeInfo& type, void* owner, void* defaults, Json& json, FieldWriter& writer) {
    if (type.parent)
        AddFields(*type.parent, type.toParent(owner), defaults ? type.toParent(defaults) : nullptr, json,
                  writer);
    for (const Field& field : type.fields) {
        Json value = field.type->write(field.address(owner), writer);
        // Values are compared by their JSON text, so `defaults` must point to an owner of the same
        // type.
        if (defaults && value.ToText() == field.type->write(field.address(defaults), writer).ToText())
            continue;
        json.Add(field.name, std::move(value));
    }
}

}  // namespace

Json WriteFields(const TypeInfo& type, const void* owner, FieldWriter& writer, const void* defaults) {
    Json json = Json::NewObject();
    AddFields(type, const_cast<void*>(owner), const_cast<void*>(defaults), json, writer);
    return json;
}

void CopyFields(const TypeInfo& type, void* to, const void* from, const CopyMap& copies) {
    void* source = const_cast<void*>(from);
    if (type.parent) CopyFields(*type.parent, type.toParent(to), type.toParent(source), copies);
    for (const Field& field : type.fields) field.type->copy(field.address(to), field.address(source), copies);
}

}  // namespace engine
