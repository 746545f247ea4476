#pragma once

#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Matrix.h"
#include "engine/math/Quat.h"
#include "engine/math/Scalars.h"
#include "engine/math/Shapes.h"
#include "engine/math/Vectors.h"
