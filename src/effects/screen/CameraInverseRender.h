#pragma once
#include "engine/render/ImageEffect.h"

// Draws a camera's picture through a material.
class CameraInverseRender : public Engine::ImageEffect {
  public:
    std::string matPath;
    bool updateMat = false; // the material is loaded again before the next picture

    DESCRIBE(CameraInverseRender, (Engine::ImageEffect), matPath, updateMat)
};
