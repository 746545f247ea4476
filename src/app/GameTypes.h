#pragma once

class Types;

/// Everything of the game that content can name.
void AddGameTypes(Types& types);
