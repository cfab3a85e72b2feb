#pragma once

#include "games/gloamforge/hud/guide/NextGoal.h"
#include "platform/ui/HudColumn.h"

namespace Zuvo::Games::Gloamforge
{

/// What to do next, pinned below the lines, and banners for what a stage has in store.
class StageGuide
{
public:
    static constexpr const char* TipPin = "gloamforge.tip";
    static constexpr const char* GoalPin = "gloamforge.goal";
    static constexpr const char* LobbyPin = "gloamforge.lobby";
    static constexpr const char* LoadPin = "gloamforge.load";

    StageGuide(Platform::HudColumn& column, const CraftWords& say) : _column(column), _say(say) {}

    /// Five times a second. Takes the creatures' news that it tells.
    void Refresh(const Noticed& noticed, CreatureWatch& creatures);
    void UnpinAll() const;
    /// The last line leads along the way whose next block or place is framed.
    const std::optional<Logic::Cell>& Mark() const { return _mark; }
    /// Where its arrow points while it leads a crystal home round what lies between.
    const std::optional<Vec3>& TurnHome() const { return _turnHome; }

    /// When night falls.
    void TellNight(const CraftMoment& m, int night);
    void TellDawn(const CraftMoment& m);

private:
    struct Tip
    {
        std::string Key;                     ///< A text's key; empty for none.
        bool Stays = false;
        Logic::CraftHint Hint{};
        bool ToCrystal = false;              ///< It sends newcomers to one, so it says the way.
    };
    static Tip TipFor(const CraftMoment& m);
    /// The next step toward the pickaxe that the crystals need, or none.
    static Tip StepTip(const CraftMoment& m);
    static Tip DayTip(const CraftMoment& m);
    static std::string_view NightTip(const CraftMoment& m);
    /// False when there is none that says what to do next, or it has been followed.
    bool ShowTip(const Noticed& noticed, NextGoal& next);
    std::string Goal(const CraftMoment& m, NextGoal& next, bool hasTip) const;
    void ShowWaiting(const CraftMoment& m) const;
    void TellStage(const Noticed& noticed, CreatureWatch& creatures);
    bool TellsKinds(double now) const { return _column.BannerShown() && _column.BannerCount() == _kindsBanner && now < _kindsUntil; }
    void TellNewKinds(CreatureWatch& creatures, double now);
    std::string HuntersOn(const Logic::StageSpec& spec, int night) const;

    Platform::HudColumn& _column;
    const CraftWords& _say;
    std::string _tip;
    float _tipLeft = 0.0f;                   ///< Seconds that it has still to be seen.
    double _tipAt = 0.0;
    std::optional<Logic::Cell> _mark;
    std::optional<Vec3> _turnHome;
    bool _realmTold = false, _deepDarkMet = false, _deepDarkTold = false;
    int _stormDayTold = 0;

    // The banner of new creatures
    std::string _kinds;
    int _kindsBanner = -1;                   ///< Its number in the column.
    double _kindsUntil = 0.0;
};

}
