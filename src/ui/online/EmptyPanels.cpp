// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/Button.h"

