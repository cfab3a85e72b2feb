#pragma once

#include <array>
#include <map>
#include <optional>
#include <set>
#include <string>

#include "games/gloamforge/logic/stage/CraftEvent.h"
#include "games/gloamforge/logic/stage/mobs/Mob.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"

namespace Zuvo::Games::Gloamforge::Logic
{
class CraftStage;
}

namespace Zuvo::Games::Gloamforge
{

/// What has happened on a stage, counted for its results and for one line in the server's log: whoever balances the game reads there
/// which dangers were met and which never came.
class StageTally
{
public:
    /// `mob` is the kind of the event's creature, where it is known.
    void Count(const Logic::CraftEvent& event, std::optional<Logic::MobKind> mob);
    /// A creature of the stage as it is now.
    void Saw(const Logic::Mob& mob);

    /// Hostile creatures that a player has beaten.
    int BeatenBy(const std::string& userId) const;
    std::string Summary(const Logic::CraftStage& stage, std::string_view outcome, int editedCells) const;

private:
    int Told(Logic::CraftEventKind kind) const { return _told[static_cast<size_t>(kind)]; }
    void CountBeaten(const Logic::CraftPlayer& by, std::optional<Logic::MobKind> mob);
    std::string BeatenKinds() const;
    std::string Finale(const Logic::CraftStage& stage) const;

    std::array<int, 71> _told{};              ///< Events by kind.
    std::array<int, 5> _shots{};              ///< Projectiles of creatures, by their kind.
    std::map<std::string, int> _beaten;
    std::array<int, Logic::MobKinds::Count> _beatenKinds{};
    std::set<int> _watchers, _flyers, _wailers, _shells;
    int _arrowsInPlayers = 0, _lightningHits = 0, _eyesLanded = 0, _elderTakes = 0;
};

}
