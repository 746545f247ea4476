/*
 * Declares the one call that registers the engine's types.
 */
#pragma once

class Types;

void AddEngineTypes(Types& types);
