#pragma once

class Types;

void AddRenderTypes(Types& types);
