/*
 * Decides what each player learns of a match, without changing it. ViewFor copies the state into a
 * new view and holds back roles and unreported freezes according to the viewer's role and state;
 * once the match has ended, both are open. IsFor picks who gets an event, while CanWrite and
 * Readers rule the two chat channels separately, since some may read where they can't write.
 */
#include <algorithm>

#include "games/mystery/logic/MysteryMatch.h"

// What each player may know. Whatever isn't put into a view here stays on the server.
namespace Zuvo::Games::Mystery::Logic
{

bool MysteryEvent::IsFor(const MysteryPlayer& p) const
{
    // Before the colons below, Audience means the enum; here it is the event's field of the same
    // name.
    switch (Audience)
    {
    case Audience::Everyone: return true;
    case Audience::Player: return p.Id == Recipient;
    case Audience::Saboteurs: return p.Role == MysteryRole::Saboteur;
    case Audience::Spirits: return p.IsSpirit();
    }
    // Reached only by a value outside the enum, which then goes to nobody.
    return false;
}

MysteryView MysteryMatch::ViewFor(int viewerId) const
{
    // Null without a seat. Such a viewer still gets a view, with unreported freezes hidden as for
    // the living crew.
    const MysteryPlayer* me = Find(viewerId);
    const bool isOver = _phase == MysteryPhase::Ended;
    const bool isSaboteur = me && me->Role == MysteryRole::Saboteur;
    /// The living crew learns of a freeze when the statue is reported.
    const bool hidesStatues = !isOver && !isSaboteur && !(me && me->IsSpirit());

    MysteryView view;
    view.Phase = _phase;
    view.PhaseTimeLeft = IsMeeting(_phase) ? PhaseTimeLeft() : 0.0f;
    view.MatchTimeLeft = std::max(0.0f, Config.MatchSeconds - _elapsed);
    view.ActiveSabotage = _sabotage;
    view.SabotageTimeLeft = std::max(0.0f, _sabotageTimeLeft);
    view.TaskProgress = _sabotage == SabotageKind::Comms ? -1.0f : TaskProgress();
    view.Clues = _clues;
    view.Outcome = _outcome;
    view.Reason = _reason;
    if (me)
    {
        view.You = me->Id;
        view.YourRole = me->Role;
        view.YourState = me->State;
        view.YourTasks = me->Tasks;
        view.EmergenciesLeft = me->EmergenciesLeft;
    }
    if (isSaboteur)
    {
        view.FreezeCooldown = me->FreezeCooldown;
        view.SabotageCooldown = _sabotageCooldown;
    }

    for (const MysteryPlayer& p : _players)
    {
        const bool isFellow = isSaboteur && p.Role == MysteryRole::Saboteur;
        if (isFellow && &p != me)
            view.FellowSaboteurs.push_back(p.Id);
        const auto statue = std::ranges::find(_statues, p.Id, &Statue::VictimId);
        // The victim is shown as Active until the statue is reported. A frozen player with no
        // statue in the list stays hidden too.
        const bool isHidden = hidesStatues && p.State == PlayerState::Frozen && &p != me && (statue == _statues.end() || !statue->Reported);
        const bool isKnown = isOver || &p == me || isFellow || (Config.RevealRoleOnEject && p.State == PlayerState::Ejected);
        // Tells that somebody has voted, not for whom.
        view.Players.push_back({p.Id, p.UserId, isHidden ? PlayerState::Active : p.State, p.Connected, _votes.contains(p.Id),
                                isKnown ? std::optional(p.Role) : std::nullopt});
    }

    if (_meeting && IsMeeting(_phase))
    {
        // A copy, so the viewer's own vote can be filled in without touching the shared meeting.
        view.Meeting = _meeting;
        const auto vote = _votes.find(viewerId);
        view.Meeting->YourVote = vote == _votes.end() ? NoVote : vote->second;
        view.Meeting->VotesCast = static_cast<int>(_votes.size());
    }
    return view;
}

bool MysteryMatch::CanWrite(int playerId, ChatChannel channel) const
{
    const MysteryPlayer* p = Find(playerId);
    if (!p || p->State == PlayerState::Left || !p->Connected)
        return false;
    switch (channel)
    {
    case ChatChannel::Spirits: return p->IsSpirit();
    // Active players may talk in the lobby and in meetings, but not while roaming. After the end
    // spirits may join in.
    case ChatChannel::Meeting: return _phase == MysteryPhase::Ended || (p->State == PlayerState::Active && _phase != MysteryPhase::Roam);
    }
    return false;
}

std::vector<int> MysteryMatch::Readers(ChatChannel channel) const
{
    std::vector<int> readers;
    // Wider than CanWrite: spirits follow the meeting, and players who have dropped stay on the
    // list.
    for (const MysteryPlayer& p : _players)
        if (channel == ChatChannel::Meeting ? p.State != PlayerState::Left : channel == ChatChannel::Spirits && p.IsSpirit())
            readers.push_back(p.Id);
    return readers;
}

}
