#include "tests/game/StaticFields.h"

#include <cxxabi.h>
#include <elf.h>
#include <link.h>

#include <cstring>
#include <memory>
#include <regex>
#include <span>
#include <stdexcept>
#include <utility>

#include "engine/core/Files.h"
#include "engine/core/Limits.h"

namespace {

// Bytes. Larger fields are pointers or contain some, and pointers differ between runs of the program.
constexpr size_t MaxFieldSize = 4;

struct StaticField {
    std::string name;
    const char* address;
    size_t size;
};

// The address at which the program was loaded. The symbol table counts from there.
const char* ProgramStart() {
    const char* start = nullptr;
    dl_iterate_phdr(
        [](dl_phdr_info* program, size_t, void* result) {
            *static_cast<const char**>(result) = reinterpret_cast<const char*>(program->dlpi_addr);
            return 1;
        },
        &start);
    return start;
}

// Returns for example "BridgeCheat::m_Cheated", or nothing if the symbol is no static field of a game class.
std::string NameOfField(const char* symbol) {
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr),
                                                      std::free);
    static const std::regex field("[A-Z]\\w*::\\w+");
    return name && std::regex_match(name.get(), field) ? name.get() : "";
}

// Reads the symbol table of the running program (an ELF file).
std::vector<StaticField> FindFields() {
    // A program built with sanitizers is larger than any file that the game would read.
    const size_t limit = std::exchange(engine::Limits::fileBytes, size_t{1} << 30);
    const auto file = engine::ReadFile("/proc/self/exe");
    engine::Limits::fileBytes = limit;
    if (!file) throw std::runtime_error("The program can't read itself");
    const auto* bytes = reinterpret_cast<const char*>(file->data());
    const auto& header = *reinterpret_cast<const Elf64_Ehdr*>(bytes);
    const std::span sections(reinterpret_cast<const Elf64_Shdr*>(bytes + header.e_shoff), header.e_shnum);
    std::vector<StaticField> fields;
    for (const Elf64_Shdr& table : sections) {
        if (table.sh_type != SHT_SYMTAB) continue;
        const char* names = bytes + sections[table.sh_link].sh_offset;
        for (const Elf64_Sym& symbol : std::span(reinterpret_cast<const Elf64_Sym*>(bytes + table.sh_offset),
                                                 table.sh_size / sizeof(Elf64_Sym))) {
            if (ELF64_ST_TYPE(symbol.st_info) != STT_OBJECT || symbol.st_size > MaxFieldSize ||
                symbol.st_shndx >= sections.size() || !(sections[symbol.st_shndx].sh_flags & SHF_WRITE))
                continue;
            if (std::string name = NameOfField(names + symbol.st_name); !name.empty())
                fields.push_back({std::move(name), ProgramStart() + symbol.st_value, symbol.st_size});
        }
    }
    return fields;
}

}  // namespace

std::map<std::string, std::string> SmallStaticFields() {
    static const std::vector<StaticField> fields = FindFields();
    std::map<std::string, std::string> values;
    for (const StaticField& field : fields) {
        int32_t number = 0;
        std::memcpy(&number, field.address, field.size);
        values[field.name] = std::to_string(number);
    }
    return values;
}
