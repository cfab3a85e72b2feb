#pragma once

#include "games/quillnap/hud/HudText.h"
#include "games/quillnap/hud/TrainNews.h"

namespace Zuvo::Games::Quillnap
{

class EggAnswers;

/// A line under the others, for as long as it has something to say.
class EventPin
{
public:
    explicit EventPin(std::string key, bool danger = false) : _key(std::move(key)), _danger(danger) {}

    template <typename Make>
    void Show(const HudText::Values& values, const Make& make)
    {
        Put(_text.Of(values, make));
    }
    void Hide() { Put(_text.None()); }

private:
    void Put(const std::string& text);

    const std::string _key;
    const bool _danger;
    HudText _text;
    std::string _shown;
};

/// What goes on around the player, and what is after them: the way there, and the time that is left.
class EventPins
{
public:
    /// Each frame: what strikes within a second.
    void Warn(const HudMoment& m);
    void Refresh(const HudMoment& m, const TrainNews& train, const EggAnswers& told);

private:
    void ShowStrikes(const HudMoment& m);
    void ShowBoost(const HudMoment& m);
    void ShowChase(const HudMoment& m);
    void ShowAlarm(const HudMoment& m);
    void ShowRift(const HudMoment& m);
    void ShowRaid(const HudMoment& m);
    void ShowRace(const HudMoment& m);
    void ShowGathering(const HudMoment& m, const RacerNet* mine);
    void ShowForest(const HudMoment& m);
    void ShowBloom(const HudMoment& m);
    void ShowPumpkins(const HudMoment& m);
    void ShowValley(const HudMoment& m);
    void ShowFarm(const HudMoment& m, const EggAnswers& told);

    EventPin _ring{"quillnap.ring", true}, _zap{"quillnap.zap", true}, _head{"quillnap.head", true};
    EventPin _chase{"quillnap.chase", true}, _alarm{"quillnap.alarm", true};
    EventPin _race{"quillnap.race"}, _train{"quillnap.train"}, _rift{"quillnap.rift"}, _raid{"quillnap.raid"}, _bloom{"quillnap.bloom"};
    EventPin _butterflies{"quillnap.butterflies"}, _star{"quillnap.star"}, _wisp{"quillnap.wisp"}, _pumpkins{"quillnap.pumpkins"};
    EventPin _valley{"quillnap.valley"}, _road{"quillnap.road"}, _boost{"quillnap.boost"}, _loading{"quillnap.loading"};
    EventPin _temporary{"quillnap.temporary", true}, _elsewhere{"quillnap.elsewhere", true};
};

}
