#include "foundation/Lives.h"

constinit LifeField* LifeField::m_First = nullptr;

LifeField::LifeField(Life life, std::source_location place)
    : m_Next(std::exchange(m_First, this)), m_Life(life), m_Place(place) {}

// Copies are in no list. Otherwise only temporaries are destroyed before the program ends, and a temporary is
// always the newest field, which m_First points to.
LifeField::~LifeField() {
    if (m_First == this) m_First = m_Next;
}

// A new level also ends the run and the editor visit, so Life::Level resets every field.
void BeginLife(Life life) {
    for (LifeField* field = LifeField::m_First; field; field = field->m_Next)
        if (life == Life::Level || field->m_Life == life) field->BeginAnew();
}

void LifeField::VisitAll(const Visitor& visit) {
    for (const LifeField* field = m_First; field; field = field->m_Next) {
        const std::string file = field->m_Place.file_name();
        visit(file.substr(file.rfind('/') + 1) + ':' + std::to_string(field->m_Place.line()) + ':' +
                  std::to_string(field->m_Place.column()),
              field->Text());
    }
}
