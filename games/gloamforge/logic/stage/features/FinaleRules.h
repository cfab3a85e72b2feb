#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The last stage: its beacon lights only when every heart is broken, and while they beat the Elder walks at night.
class FinaleRules final : public StageFeature
{
public:
    explicit FinaleRules(CraftStage& stage);

    int HeartsLeft() const;
    bool Quiet() const;
    void Tick();
    void Broken(CraftPlayer* by, const Cell& c);
    CraftPlayer* BlastedBy(const Cell& c);
    bool BeaconMayLight() const { return HeartsLeft() == 0; }

    bool ElderFallen() const { return _elderFell; }
    int HeartsBroken() const { return _heartsBroken; }

private:
    void HeartBreaks(size_t i, CraftPlayer* by);
    void ElderFalls(CraftPlayer* by, const Cell& lastHeart);

    std::vector<bool> _beats;
    int _heartsBroken = 0;
    bool _elderFell = false;
    int _quietNight = 0;
};

}
