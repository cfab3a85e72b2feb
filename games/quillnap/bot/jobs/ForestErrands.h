#pragma once

#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// What leads into the enchanted forest, and what waits there: the wisp's trail, the tree, the lute, the mushrooms' game.
class ForestErrands final : public JobFamily
{
public:
    explicit ForestErrands(EggBotBrain& brain) : JobFamily(brain) {}

    bool WispNow();
    bool WispStill() const;
    void WispAct();

    bool TreeNow();
    bool TreeStill() const;
    void TreeAct();

    bool LuteNow();
    bool LuteStill() const;
    void LuteAct();

    bool MushroomNow();
    bool MushroomStill() const;
    void MushroomAct();

    /// A test wants it to go there from wherever it is.
    bool Anywhere() const { return (_self.Options.Qa & EggBotQa::Forest) || (_self.Options.Qa & EggBotQa::Butterflies); }

private:
    bool LeavesToPeople() const { return _self.Options.PoolBot && _view.PeopleHere(); }
    bool ForestOpen() const { return _view.BiomeOpen(ValleyLayout::ForestBiome); }
    void GiveUp(double& notBefore, double pause, std::string_view why);
    void StartGame();
    void PlayGame();
    void StepOn(int mushroom);

    // No such errand before these times
    double _wispAt = 0.0, _treeAt = 0.0, _luteAt = 0.0, _mushroomAt = 0.0;
    std::optional<double> _thereSince;

    Vec3 _treeStand = Zero;
    std::array<Vec3, 2> _luteWay{};    ///< In front of its roots, then beside it.
    size_t _luteStep = 0;

    int _round = 0, _gamesLost = 0;
    bool _toMiddle = true;             ///< Between two mushrooms it goes back there, or it would touch others.
    std::optional<double> _onMushroomSince;
    int _stepped = 0;                  ///< Steps of this round that it has made.
};

}
