#pragma once

#include <memory>
#include <vector>

#include "games/quillnap/logic/map/ValleySides.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

/// What is solid on the wide land beside the valley, by squares of 100 m: too much to build at once on a phone.
class EggSideChunks
{
public:
    static constexpr float Size = 100.0f;

    struct Chunk
    {
        int Column, Row;
        std::vector<int> Props, Landforms;    ///< As the sides list them. A landform is whole in the square of its middle.
        int Colliders = 0;
        // Around all its circles
        float MinX = 1e30f, MinZ = 1e30f, MaxX = -1e30f, MaxZ = -1e30f;
        bool Built = false;

        void Cover(float x, float z, float radius);
        float DistanceSq(float x, float z) const;
    };

    explicit EggSideChunks(const ValleySides& sides);

    /// Those that hold something.
    const std::vector<Chunk*>& All() const { return _all; }
    int Colliders() const { return _colliders; }
    /// Those that come within the radius.
    void Near(float x, float z, float radius, std::vector<Chunk*>& into) const;

private:
    static constexpr int Columns = 33, Rows = 18;
    static int ColumnOf(float x);
    static int RowOf(float z);
    Chunk& Make(float x, float z);

    std::vector<std::unique_ptr<Chunk>> _cells;
    std::vector<Chunk*> _all;
    int _colliders = 0;
    float _reach = 0;    // how far colliders stick out of their squares
};

}
