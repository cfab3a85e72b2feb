#pragma once

#include <map>

#include "games/gloamforge/hud/CraftReactions.h"
#include "games/gloamforge/hud/StageGuide.h"
#include "games/gloamforge/hud/effects/CameraShake.h"
#include "games/gloamforge/hud/effects/JumpScare.h"
#include "games/gloamforge/hud/effects/StageEnding.h"
#include "games/gloamforge/hud/effects/Veils.h"
#include "platform/core/App.h"

namespace Zuvo::Games::Gloamforge
{

/// Tells the player what has just happened: in words, sounds, flashes and shakes. Most of it stands in the tables of CraftReactions;
/// here is what depends on more than who it happened to.
class CraftNews
{
public:
    struct Stage
    {
        CraftMemory& Memory;
        GroundWatch& Ground;
        Veils& Eyes;
        CameraShake& Shake;
        StageGuide& Guide;
        StageEnding& Ending;
        Platform::HudColumn& Column;
        Element& Overlay;
    };

    CraftNews(Platform::App& app, const Stage& stage) : _app(app), _stage(stage), _scare(stage.Overlay) {}

    /// Takes the stage's events. It says nothing more once the results are there.
    void Hear(const StageEventNet& event, const CraftMoment& m, bool hasResults);
    /// The server's answer to what the player wanted.
    void OnResult(Logic::ActionResult result, const CraftMoment& m);
    /// The pack has changed from `before`.
    void OnPack(const PackNet& before, const CraftMoment& m);
    /// Each frame.
    void Update(const CraftMoment& m);

    bool IsCalm() const;
    void HideScare() { _scare.Remove(); }

private:
    struct About
    {
        const StageEventNet& Event;
        const CraftAgent* Who;
        bool IsMine;
        bool Concerns(Audience audience) const;
    };

    void Tell(const std::string& text, bool isBad = false, float seconds = 3.5f) const;
    bool Pause(const void* what, double now, double seconds);
    void PlaySounds(const About& about) const;
    void ShowEffects(const About& about, double now);
    void TellNotice(const About& about, const CraftMoment& m);
    void Remember(const About& about, const CraftMoment& m);
    void FeelNear(const About& about, const CraftMoment& m);
    void TellDeath(const About& about, const CraftMoment& m);
    void TellDeep(const StageEventNet& event, const CraftMoment& m);
    void TellHeart(const About& about, const CraftMoment& m) const;
    void TellElder(const StageEventNet& event, const CraftMoment& m);
    void TellKill(Logic::MobKind kind, const CraftMoment& m) const;
    void SettleWailer(const CraftMoment& m, bool atOnce);
    void TellChest(const CraftMoment& m, bool isTimeUp);
    void Flash(const Color& color, float strength, double now, float seconds, float meters);
    static void TurnFromGate(const Platform::App& app, const CraftMoment& m, const Vec3& arrival);

    Platform::App& _app;
    const Stage _stage;
    JumpScare _scare;
    std::map<const void*, double> _told;     ///< When each notice came last.
    bool _listenerTold = false, _elderTold = false;

    Logic::ActionResult _refusal = Logic::ActionResult::Ok;
    double _refusedAt = CraftMemory::Never;

    // What the player has just got
    struct Gain
    {
        int Count = 0;
        double At = CraftMemory::Never;
    };
    std::array<Gain, Logic::Items::Kinds> _gains;
    std::optional<double> _chestAt;
    int _chestItems = 0;
    bool _eyeTold = false, _fruitTold = false;

    // A wailer that fell may have fallen to its own fireball: the two are told of one after the other
    struct Fall
    {
        CraftMemory::Spot Where;
        bool IsMine = false;
    };
    std::optional<Fall> _wailerFell;
    CraftMemory::Spot _ownFire;
    Ref<const CraftAgent> _ownFireBy;
};

}
