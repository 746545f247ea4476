#include "engine/describe/Types.h"
#include "ui/keys/InputHint.h"
#include "ui/keys/KeyPointer.h"
#include "ui/keys/KeyShortcut.h"
#include "ui/keys/MousePointer.h"

void AddKeyTypes(Types& types) {
    types.Add<InputHint>();
    types.Add<KeyPointer>().Order(Pass::Frame, -10).Order(Pass::Late, 300);
    types.Add<KeyShortcut>();
    types.Add<MousePointer>();
}
