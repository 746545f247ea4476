// Marks the nearest surface of a ghost, just before its glass is drawn.

#pragma blend None
#pragma queue 3100

#include "Common.inc"

#ifdef VERTEX
invariant gl_Position;

void main() {
    gl_Position = OnScreen(WorldPosition());
}
#else
void main() {
    fragment = vec4(0.0);
}
#endif
