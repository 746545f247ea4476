// Clothes and skin.

#include "CharacterItem.inc"
