/*
 * Names the three fields of HoverButton for the content; it has no behaviour.
 */
#include "ui/widgets/HoverButton.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Image.h"
#include "engine/ui/controls/Button.h"
#include "input/PointerEvents.h"

FIELDS_OF(HoverButton, m_Button, m_Background, m_PointerEvents)
