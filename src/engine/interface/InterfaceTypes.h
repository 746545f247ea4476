/*
 * Declares the call that registers the interface's types with `Types`.
 */
#pragma once

class Types;

void AddInterfaceTypes(Types& types);
