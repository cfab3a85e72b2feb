// The last stage: its beacon lights only when every heart is broken, and while they beat the Elder walks at night.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

int CraftStage::HeartsLeft() const
{
    if (Spec.Kind != StageKind::Finale)
        return 0;
    return static_cast<int>(std::count_if(Gen.FinaleHearts.begin(), Gen.FinaleHearts.end(),
                                          [&](const Cell& c) { return Gen.World.Get(c) == Block::Heart; }));
}

bool CraftStage::FinaleQuiet() const
{
    return _quietNight != 0 && _quietNight == Now.Night && Now.Part != DayPart::Day && Now.Part != DayPart::Dawn;
}

void CraftStage::TickFinale(float dt)
{
    constexpr float ElderComesAfter = 10.0f, ElderRiseRetry = 1.0f;  // seconds into the night; between attempts
    if (Spec.Kind == StageKind::Finale)
        TickHearts();
    if (!Running() || (Spec.Kind != StageKind::Finale && _elder == 0))
        return;
    const bool night = Now.Part == DayPart::Night;
    if (Mob* e = Elder(); e && !e->Is(MobState::Crumble))
    {
        if (e->Is(MobState::Sink) || e->Is(MobState::Emerge))
            e->CrumbleFor -= dt;
        if (e->Is(MobState::Sink) && e->CrumbleFor <= 0.0f)
            ElderLeaves(*e);
        else if (!e->Is(MobState::Sink))
        {
            if (e->Is(MobState::Emerge) && e->CrumbleFor <= 0.0f)
                e->State = MobState::Lurk;
            if (!night)
                ElderEnds(*e, MobState::Sink);
        }
    }
    else if (_elder != 0)
    {
        _elder = 0;
        _elderRetryAt = Time + ElderRiseRetry;
    }
    if (Spec.Kind != StageKind::Finale || _elder != 0 || _elderFell || !night || Now.PartElapsed < ElderComesAfter ||
        Time < _elderRetryAt)
        return;
    _elderRetryAt = Time + ElderRiseRetry;
    RiseElder();
}

/// A heart may also go by a blast.
void CraftStage::TickHearts()
{
    for (size_t i = 0; i < _heartBeats.size() && Running(); ++i)
        if (const Cell& c = Gen.FinaleHearts[i]; _heartBeats[i] && World().Get(c) != Block::Heart)
            HeartBreaks(i, BlastedBy(c));
}

void CraftStage::FinaleHeartBroken(CraftPlayer* by, const Cell& c)
{
    const auto heart = std::find(Gen.FinaleHearts.begin(), Gen.FinaleHearts.end(), c);
    const size_t i = static_cast<size_t>(heart - Gen.FinaleHearts.begin());
    if (heart != Gen.FinaleHearts.end() && _heartBeats[i])
        HeartBreaks(i, by);
}

/// Whose explosion of this step reached the cell.
CraftPlayer* CraftStage::BlastedBy(const Cell& c)
{
    const auto reached = [&](const CraftEvent& e) {
        return e.Kind == CraftEventKind::Exploded &&
               glm::distance(e.At, c.Center()) <= static_cast<float>(e.Value) / 10.0f * 1.15f + 0.9f;
    };
    const auto blast = std::find_if(Events.rbegin(), Events.rend(), reached);
    return blast == Events.rend() || !blast->Player ? nullptr : &Players[blast->Player->Number];
}

void CraftStage::HeartBreaks(size_t i, CraftPlayer* by)
{
    _heartBeats[i] = false;
    ++_heartsBroken;
    const int left = static_cast<int>(std::count(_heartBeats.begin(), _heartBeats.end(), true));
    if (by)
        ++by->HeartsBroken;
    const Cell& c = Gen.FinaleHearts[i];
    const Mob* elder = Elder();
    EmitCell(CraftEventKind::HeartBroken, c, by, left, elder ? elder->Id : 0);
    if (elder)
        EmitMob(CraftEventKind::ElderRoars, *elder, by, left);
    else
        EmitCell(CraftEventKind::ElderRoars, c, by, left);
    if (left == 0)
        ElderFalls(by, c);
}

void CraftStage::ElderFalls(CraftPlayer* by, const Cell& lastHeart)
{
    _elderFell = true;
    if (Mob* e = Elder())
    {
        ElderEnds(*e, MobState::Crumble);
        EmitMob(CraftEventKind::ElderFalls, *e, by);
    }
    else
        EmitCell(CraftEventKind::ElderFalls, lastHeart, by);
    _elder = 0;

    // The rest of this night is quiet.
    _quietNight = Now.Night;
    ClearTheNight(false);
    _watcherNight = Now.Night;
    _watchersMade = std::max(_watchersMade, Spec.WatchersPerNight);
    if (Now.Night == Spec.Nights)
        _flyersMade = std::max(_flyersMade, Spec.FlyersLastNight);
    if (Delivered >= Needed)
        Win();
}

void CraftStage::ElderLeaves(Mob& e)
{
    EmitMob(CraftEventKind::ElderGone, e);
    _elder = 0;
    std::erase_if(Mobs, [&](const Mob& m) { return &m == &e; });
}

void CraftStage::EndFinale()
{
    if (Mob* e = Elder(); e && !e->Is(MobState::Crumble))
        ElderLeaves(*e);
}

}
