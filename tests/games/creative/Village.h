#pragma once

#include <vector>

#include "games/creative/logic/PlotState.h"
#include "games/creative/session/BlockNet.h"

namespace Zuvo::Games::Creative::Testing
{

/// What somebody has built in a few evenings: a cottage, a tower, a greenhouse and a garden.
class Village
{
public:
    Village()
    {
        Cottage(5, 9);
        Tower(16, 13);
        Greenhouse(1, 3);
        for (int x = 13; x <= 19; ++x)
            Put(x, 0, 6, "fence");
        for (int z = 3; z <= 5; ++z)
        {
            Put(13, 0, z, "fence", 1);
            Put(19, 0, z, "fence", 1);
        }
        for (const Int2 spot : {Int2(14, 4), Int2(16, 3), Int2(17, 5), Int2(15, 5)})
            Put(spot.x, 0, spot.y, "pumpkin", 2);
        for (const Int2 spot : {Int2(7, 4), Int2(11, 4), Int2(7, 7), Int2(12, 7)})
        {
            Put(spot.x, 0, spot.y, "stone");
            Put(spot.x, 1, spot.y, "lantern");
        }
    }

    std::vector<Logic::PlotBlock> Blocks() const { return _state.Blocks(); }

private:
    void Put(int x, int y, int z, const char* kind, int rot = 0)
    {
        _state.Apply(Logic::PlotOp::Place({++_id, x, y, z, kind, rot}, "ada"), Logic::EverybodyMay);
    }
    void Take(int x, int y, int z) { _state.Apply(Logic::PlotOp::Remove(_state.At(x, y, z), "ada"), Logic::EverybodyMay); }
    /// Empty takes away.
    void Box(int x0, int y0, int z0, int x1, int y1, int z1, const char* kind)
    {
        for (int y = y0; y <= y1; ++y)
            for (int z = z0; z <= z1; ++z)
                for (int x = x0; x <= x1; ++x)
                    *kind ? Put(x, y, z, kind) : Take(x, y, z);
    }

    void Cottage(int x, int z)
    {
        for (int y = 0; y < 3; ++y)
            for (int i = 0; i < 7; ++i)
            {
                const char* wall = i % 6 == 0 ? "dark_plank" : y == 0 ? "stone" : "plank";
                for (const int side : {z, z + 5})
                    Put(x + i, y, side, wall);
                if (i < 6)
                    for (const int side : {x, x + 6})
                        Put(side, y, z + i, y == 0 ? "stone" : "plank");
            }
        Box(x + 3, 0, z, x + 3, 1, z, "");
        for (const int window : {x + 1, x + 5})
        {
            Take(window, 1, z);
            Put(window, 1, z, "glass");
        }
        Take(x + 6, 1, z + 2);
        Put(x + 6, 1, z + 2, "glass");
        Put(x + 3, 1, z + 3, "lantern");
        for (int step = 0; step < 3; ++step)
            for (int i = 0; i < 7; ++i)
            {
                Put(x + i, 3 + step, z + step, "roof");
                Put(x + i, 3 + step, z + 5 - step, "roof", 2);
                if ((i == 0 || i == 6) && step < 2)
                    for (int inner = z + step + 1; inner < z + 5 - step; ++inner)
                        Put(x + i, 3 + step, inner, "dark_plank");
            }
        Box(x + 5, 4, z + 4, x + 5, 6, z + 4, "brick");
    }

    void Tower(int x, int z)
    {
        for (int y = 0; y < 8; ++y)
            for (int i = 0; i < 4; ++i)
                for (int k = 0; k < 4; ++k)
                    if ((i % 3 == 0 || k % 3 == 0) && !(y < 2 && k == 0 && i == 1) && !(y == 5 && i == 2 && k == 0))
                        Put(x + i, y, z + k, i % 3 == 0 && k % 3 == 0 ? "stone" : "brick");
        Put(x + 2, 5, z, "glass");
        for (int i = 0; i < 4; i += 3)
            for (int k = 0; k < 4; k += 3)
                Put(x + i, 8, z + k, "lantern");
        Box(x + 1, 8, z + 1, x + 2, 8, z + 2, "glass");
        Put(x + 1, 7, z + 1, "lantern");
    }

    void Greenhouse(int x, int z)
    {
        Box(x, 0, z, x + 3, 0, z + 2, "grass");
        for (int i = 0; i < 4; ++i)
            for (int k = 0; k < 3; ++k)
                if (i % 3 == 0 || k == 2)
                    Put(x + i, 1, z + k, "glass");
        Put(x + 1, 1, z + 1, "pumpkin", 2);
        Put(x + 2, 1, z, "crate");
    }

    Logic::PlotState _state;
    int _id = 0;
};

}
