// Hair and beards, which are painted white and get their colour from _Color.

#include "CharacterItem.inc"
