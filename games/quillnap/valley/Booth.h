#pragma once

#include "games/quillnap/valley/ValleyCanvas.h"

// What all shops share.
namespace Zuvo::Games::Quillnap
{

struct BoothColours
{
    uint32_t Wall, Sides, Counter, Top, Roof;
};
/// Three walls, a counter at the front and a roof.
void Booth(const ModelFrame& stall, float width, float depth, float height, const BoothColours& colours);
void Awning(const ModelFrame& stall, float width, float depth, float height, uint32_t even, uint32_t odd);

}
