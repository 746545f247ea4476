// Eyes and mouth, lit like the skin that they lie on.

#define CUTOUT
#include "Standard.glsl"
