#pragma once

#include "engine/describe/Types.h"
#include "support/InterfaceTest.h"

void AddWidgetTypes(Types& types);

/// An `InterfaceTest` whose content can name the widgets.
class WidgetTest : public InterfaceTest {
protected:
    explicit WidgetTest(ProgramOptions options = Unseen()) : InterfaceTest(std::move(options)) {
        AddWidgetTypes(Types::Known());
    }
};
