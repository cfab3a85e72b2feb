#pragma once

#include "engine/world/Object.h"
#include "games/quillnap/valley/ValleyLight.h"
#include "platform/scenery/Sky.h"

namespace Zuvo::Games::Quillnap
{

/// Overhead and on the horizon of the valley, in colours that follow its air.
class ValleySky
{
public:
    explicit ValleySky(Object& root);

    void Show(bool on) { _sky.SetActive(on); }
    void Paint(const Color& fog, float daylight);

private:
    Object& _sky;
};

}
