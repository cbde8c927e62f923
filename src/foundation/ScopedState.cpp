#include "foundation/ScopedState.h"

constinit ScopedField* ScopedField::m_First = nullptr;

ScopedField::ScopedField(StateScope scope, std::source_location location)
    : m_Next(std::exchange(m_First, this)), m_Scope(scope), m_Location(location) {}

// Copies are in no list. Otherwise only temporaries are destroyed before the program ends, and a temporary is
// always the newest field, which m_First points to.
ScopedField::~ScopedField() {
    if (m_First == this) m_First = m_Next;
}

// A new level also ends the run and the editor visit, so StateScope::Level resets every field.
void ResetScopedState(StateScope scope) {
    for (ScopedField* field = ScopedField::m_First; field; field = field->m_Next)
        if (scope == StateScope::Level || field->m_Scope == scope) field->Reset();
}

void ScopedField::VisitAll(const Visitor& visit) {
    for (const ScopedField* field = m_First; field; field = field->m_Next) {
        const std::string file = field->m_Location.file_name();
        visit(file.substr(file.rfind('/') + 1) + ':' + std::to_string(field->m_Location.line()) + ':' +
                  std::to_string(field->m_Location.column()),
              field->Text());
    }
}
