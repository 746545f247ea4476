#include "engine/describe/Types.h"
#include "ui/keys/InputHint.h"
#include "ui/keys/KeyShortcut.h"

void AddKeyTypes(Types& types) {
    types.Add<InputHint>();
    types.Add<KeyShortcut>();
}
