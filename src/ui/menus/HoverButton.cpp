/*
 * Names the three HoverButton fields that FIELDS_OF makes known to the engine.
 */
#include "ui/menus/HoverButton.h"

#include "engine/FieldValues.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/PointerEvents.h"

FIELDS_OF(HoverButton, m_Button, m_Background, m_PointerEvents)
