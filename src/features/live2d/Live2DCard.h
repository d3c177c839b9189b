#pragma once
#include "features/live2d/effects/Live2DAudioPlay.h"
#include "features/live2d/views/Live2DCardGyroscope.h"
