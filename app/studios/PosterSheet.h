#pragma once

#include <vector>

#include "app/Names.h"
#include "engine/graphics/Picture.h"

namespace Zuvo::Shell
{

/// What players see of posters: a row for each, with a phone's card in English and in Persian, whose badge covers an upper corner,
/// and the narrowest dialog. Whoever matters must be seen in all three.
class PosterSheet
{
public:
    void Add(const Picture& poster);
    /// Everything so far, the first one on top.
    Picture Whole() const;

private:
    std::vector<Picture> _rows;
};

}
