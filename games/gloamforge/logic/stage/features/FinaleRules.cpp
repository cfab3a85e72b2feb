/*
 * Follows the finale's hearts and brings down the Elder with the last of them. A heart dug out is
 * reported through Broken, while Tick finds those that vanished otherwise and looks for the blast
 * behind it; both end in HeartBreaks, and _beats lets each heart count once. When none is left,
 * ElderFalls quiets the night and wins the stage if enough crystals are already delivered.
 */
#include "games/gloamforge/logic/stage/features/FinaleRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

FinaleRules::FinaleRules(CraftStage& stage) : StageFeature(stage)
{
    // Shares its index with Gen.FinaleHearts. A cell without a heart at this moment starts as
    // false and is never counted as broken.
    for (const Cell& heart : Gen.FinaleHearts)
        _beats.push_back(World().Get(heart) == Block::Heart);
}

int FinaleRules::HeartsLeft() const
{
    if (Spec.Kind != StageKind::Finale)
        return 0;
    // Reads the world rather than _beats, so a heart that is gone stops holding the beacon even
    // before Tick has noticed.
    return static_cast<int>(std::count_if(Gen.FinaleHearts.begin(), Gen.FinaleHearts.end(),
                                          [&](const Cell& c) { return Gen.World.Get(c) == Block::Heart; }));
}

bool FinaleRules::Quiet() const
{
    // Zero stands for no quiet night. The night number must match as well, so the calm ends at
    // dawn and doesn't return the next evening.
    return _quietNight != 0 && _quietNight == Stage.Now.Night && Stage.Now.Part != DayPart::Day &&
           Stage.Now.Part != DayPart::Dawn;
}

/// A heart may also go by a blast.
void FinaleRules::Tick()
{
    if (Spec.Kind != StageKind::Finale)
        return;
    // Running is asked on each turn because breaking the last heart can win the stage inside this
    // loop.
    for (size_t i = 0; i < _beats.size() && Stage.Running(); ++i)
        if (const Cell& c = Gen.FinaleHearts[i]; _beats[i] && World().Get(c) != Block::Heart)
            HeartBreaks(i, BlastedBy(c));
}

void FinaleRules::Broken(CraftPlayer* by, const Cell& c)
{
    const auto heart = std::find(Gen.FinaleHearts.begin(), Gen.FinaleHearts.end(), c);
    const size_t i = static_cast<size_t>(heart - Gen.FinaleHearts.begin());
    if (heart != Gen.FinaleHearts.end() && _beats[i])
        HeartBreaks(i, by);
}

/// The player whose explosion reached the cell in this step.
CraftPlayer* FinaleRules::BlastedBy(const Cell& c)
{
    const auto reached = [&](const CraftEvent& e) {
        return e.Kind == CraftEventKind::Exploded &&
               glm::distance(e.At, c.Center()) <= e.Detail().BlastRadius() * 1.15f + 0.9f;
    };
    // Searches from the newest event back, so the latest blast in reach gets the credit. The
    // factor 1.15 equals the ragged outer edge in BlastRules; a radius of 3.5 reaches 4.925 here.
    const auto blast = std::find_if(Stage.Events.rbegin(), Stage.Events.rend(), reached);
    return blast == Stage.Events.rend() || !blast->Player ? nullptr : &Stage.Players[blast->Player->Number];
}

void FinaleRules::HeartBreaks(size_t i, CraftPlayer* by)
{
    // Cleared before the count below, so left no longer includes this heart.
    _beats[i] = false;
    ++_heartsBroken;
    const int left = static_cast<int>(std::count(_beats.begin(), _beats.end(), true));
    if (by)
        ++by->HeartsBroken;
    const Cell& c = Gen.FinaleHearts[i];
    const Mob* elder = Stage.Elder.Out();
    Stage.EmitCell(CraftEventKind::HeartBroken, c, by, left, elder ? elder->Id : 0);
    if (elder)
        Stage.EmitMob(CraftEventKind::ElderRoars, *elder, by, left);
    else
        Stage.EmitCell(CraftEventKind::ElderRoars, c, by, left);
    if (left == 0)
        ElderFalls(by, c);
}

void FinaleRules::ElderFalls(CraftPlayer* by, const Cell& lastHeart)
{
    _elderFell = true;
    if (Mob* e = Stage.Elder.Out())
    {
        Stage.Elder.End(*e, MobState::Crumble);
        Stage.EmitMob(CraftEventKind::ElderFalls, *e, by);
    }
    else
        Stage.EmitCell(CraftEventKind::ElderFalls, lastHeart, by);
    Stage.Elder.Forget();

    // The rest of this night is quiet.
    _quietNight = Stage.Now.Night;
    Stage.Night.Clear(false);
    Stage.Watchers.StayAway();
    if (Stage.Now.Night == Spec.Nights)
        Stage.Flyers.StayAway();
    // Crystals may have been complete while the beacon still waited; no further deposit is needed
    // then.
    if (Stage.Delivered >= Stage.Needed)
        Stage.Win();
}

}
