/*
 * Keeps players' names by the object id of their agent, so a name can still be told after its
 * agent has gone, and holds who took each place in the latest race.
 */
#include "games/quillnap/hud/NameBook.h"

#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"

namespace Zuvo::Games::Quillnap
{

void NameBook::Meet(const EggRunner& room)
{
    for (const EggAgent* agent : EggAgent::All())
        if (agent->IsSpawned() && agent->Player() && !_names.contains(agent->ObjectId()))
            if (std::string name = agent->Player()->NameWithTag(); !name.empty())
                _names[agent->ObjectId()] = std::move(name);

    const RaceNet& race = room.Race;
    // A new race number empties the places first, so that nobody from the race before is told as a
    // finisher of this one.
    if (std::exchange(_race, race.Number) != race.Number)
        _finishers = {};
    for (const RacerNet& racer : race.Racers)
        if (racer.Agent != 0 && racer.Place > 0 && racer.Place <= Places)
            _finishers[racer.Place - 1] = racer.Agent;
}

const std::string& NameBook::Of(uint64_t agent) const
{
    // Static because a reference goes out: a local string would be gone by then.
    static const std::string nobody;
    const auto known = _names.find(agent);
    return known == _names.end() ? nobody : known->second;
}

const std::string& NameBook::OfFinisher(int place) const { return Of(place > 0 && place <= Places ? _finishers[place - 1] : 0); }

}
