#pragma once

#include <array>

#include "engine/graphics/Renderer.h"
#include "games/quillnap/valley/ValleyCanvas.h"

namespace Zuvo::Games::Quillnap
{

/// What a farm looks like at the moment.
struct PlotLook
{
    bool Owned = false;
    bool Loading = false;    ///< Owned, but its farm isn't there yet.
    bool Mine = false;
    bool Locked = false;
    bool Cooling = false;     ///< Its lock can't be closed yet.
    uint8_t Treadmill = 0;    ///< Its level; 0 for none.
    uint8_t Incubators = 0;
    uint8_t Belt = 0;        ///< 0 still, 1 idle, 2 with a runner on it.
    int Portrait = 0;        ///< On the treadmill's screen.
    bool Sakura = false;     ///< The first incubator is the sakura one.

    bool operator==(const PlotLook&) const = default;
};

/// The parts of the farms that follow their owners. Whatever changes on one farm is built anew for all, which is one small mesh
/// of eight; what doesn't change costs nothing.
class PlotView
{
public:
    static constexpr int Plots = 8;

    PlotView(Object& root, EggArtKit& kit);

    /// Once a frame is fine. Numbers of no farm are ignored.
    void Set(int plot, const PlotLook& look);
    const PlotLook& LookOf(int plot) const;
    void Rebuild();
    void Show(bool on) { _root.SetActive(on); }

private:
    struct Group;
    static const std::array<Group, 8> Groups;

    Object& _root;
    EggArtKit& _kit;
    PaletteMesh _scratch;
    std::array<PlotLook, Plots> _looks;
    std::array<MeshRenderer*, 8> _renderers{};
    std::array<bool, 8> _dirty{};
};

}
