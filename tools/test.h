// Precompiled for every test.
#include "std.h"
#include <gmock/gmock.h>
#include <gtest/gtest.h>
