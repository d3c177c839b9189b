// Precompiled for every test.
#include "game.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
