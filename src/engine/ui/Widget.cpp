/*
 * Gives a widget the element of its object and adds one if it is missing, so even this const call
 * can change the object.
 */
#include "engine/ui/Widget.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Element.h"

namespace engine {

Element& Widget::GetElement() const {
    Element* element = Object().Get<Element>();
    return element ? *element : Object().Add<Element>();
}

FIELDS_OF(Widget)

}  // namespace engine
