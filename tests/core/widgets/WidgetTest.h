#pragma once

#include "engine/describe/Types.h"
#include "support/InterfaceTest.h"

void AddWidgetTypes(Types& types);

/// An `InterfaceTest` whose content can name the widgets.
class WidgetTest : public InterfaceTest {
protected:
    WidgetTest() { AddWidgetTypes(Types::Known()); }
};
