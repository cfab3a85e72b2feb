#include "games/gloamforge/hud/StageGuide.h"

#include "games/gloamforge/hud/StatusLines.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

constexpr float TipSeconds = 15.0f;
constexpr int EarlyStages = 3;
constexpr int LedStages = 9;    // Until then every stage shows a land that is new to the player.
constexpr float Here = 4.0f;    // metres

/// The pickaxe of the stage before isn't enough here.
bool NeedsBetterTool(const StageSpec& spec)
{
    return spec.Stage > 1 && StageSpec::CrystalTierOf(spec.Stage - 1) != spec.CrystalTier;
}

/// A few steps straight ahead, whatever way was planned from afar.
bool IsBeforeBeacon(const CraftMoment& m)
{
    constexpr float Near = 6.0f, Beside = 1.3f;    // metres
    const Vec3 beacon = m.Gen->Beacon.Feet(), way = (m.Feet - beacon) * Vec3(1, 0, 1);
    const float distance = glm::length(way);
    return distance <= Near && (distance <= Beside || Footpath::IsStraight(*m.Grid, m.Feet, beacon + way * (Beside / distance)));
}

/// The ground over a crystal, or right before whoever stands there; none up on a rim, or on a treetop.
std::optional<Cell> GroundToDig(const CraftMoment& m, const Cell& crystal)
{
    constexpr int Step = 2;    // blocks
    const Cell feet = Bodies::StandCellOf(m.Feet), ahead = Cell::Of(feet.Center() + HeadingVector(m.Yaw));
    const Cell& column = crystal.X == feet.X && crystal.Z == feet.Z ? ahead : crystal;
    const Cell top{column.X, m.Grid->Surface(column.X, column.Z) - 1, column.Z};
    const Block block = m.Grid->Get(top);
    const bool isGround = block != Block::Leaves && block != Block::Log && std::abs(top.Y + 1 - feet.Y) <= Step;
    return isGround ? std::optional(top) : std::nullopt;
}

/// The first block on the straight way to a hidden crystal.
std::optional<Cell> BlockBefore(const CraftMoment& m, const Vec3& crystal)
{
    const Vec3 way = crystal - m.Look.Eye;
    const std::optional<VoxelHit> hit = m.Grid->Raycast(m.Look.Eye, way, glm::length(way), true);
    return hit && hit->Cell != Cell::Of(crystal) ? std::optional(hit->Cell) : std::nullopt;
}

/// Straight down to one that lies deeper: that block stays the same, however they turn.
std::optional<Cell> BlockToDig(const CraftMoment& m, const Vec3& crystal)
{
    constexpr float Below = 1.2f;    // metres
    const std::optional<Cell> ground = crystal.y < m.Feet.y - Below ? GroundToDig(m, Cell::Of(crystal)) : std::nullopt;
    return ground ? ground : BlockBefore(m, crystal);
}

std::optional<Vec3> NearestAnimal(const CraftMoment& m)
{
    std::optional<Vec3> nearest;
    for (const MobNet& mob : m.Session.Mobs)
        if (MobKinds::IsAnimal(mob.Kind) && mob.State != MobState::Crumble && (!nearest || m.DistanceTo(mob.Position()) < m.DistanceTo(*nearest)))
            nearest = mob.Position();
    return nearest;
}

bool IsTableAbove(const CraftMoment& m)
{
    constexpr float Above = 1.5f;    // metres
    return m.Sight.TableNearby && m.Sight.TableNearby->y > m.Feet.y + Above;
}

/// One doesn't walk straight to the goal.
bool IsAside(const Vec3& feet, const Vec3& next, const Vec3& goal)
{
    constexpr float Aside = 40.0f;    // degrees
    return std::abs(DeltaAngle(HeadingOf(next - feet), HeadingOf(goal - feet))) > Aside;
}

}

void StageGuide::Refresh(const Noticed& noticed, CreatureWatch& creatures)
{
    const CraftMoment& m = noticed.Moment;
    ShowWaiting(m);
    _mark.reset();
    const bool hasTip = ShowTip(noticed);
    _column.Pin(GoalPin, Goal(noticed, hasTip));
    _deepDarkMet |= noticed.Ground.QuietHere;
    if (!m.IsPlaying())
        return;
    if (!_column.BannerShown())
        TellStage(noticed, creatures);
    else if (creatures.News.any() && !_say.Touch && TellsKinds(m.Now))
        TellNewKinds(creatures, m.Now);
}

void StageGuide::UnpinAll() const
{
    for (const char* pin : {TipPin, GoalPin, LobbyPin, LoadPin})
        _column.Unpin(pin);
}

void StageGuide::ShowWaiting(const CraftMoment& m) const
{
    const bool isReady = m.Session.ClientWorldReady();
    const int percent = m.HasIsland ? static_cast<int>(100.0f * Clamp01(m.Session.Island()->MeshedShare())) : 0;
    _column.Pin(LoadPin, isReady ? "" : _say.T("gloamforge.island_loading", {_say.N(percent)}));
    _column.Pin(LobbyPin, isReady && !m.State.Started ? _say.T("gloamforge.waiting") : "");
}

// Tips

std::string_view StageGuide::NightTip(const CraftMoment& m)
{
    if (m.SilentTonight(m.Clock.Night))
        return m.HeartStands()         ? "gloamforge.tip.silent_heart"
               : m.Is(Realm::FarIsles) ? "gloamforge.tip.night_isles_silent"
                                       : "gloamforge.tip.silent";
    return m.IsFinale()             ? "gloamforge.tip.night_finale"
           : m.Is(Realm::FarIsles)  ? "gloamforge.tip.night_isles"
           : m.Is(Realm::EmberDeep) ? "gloamforge.tip.night_ember"
                                    : "gloamforge.tip.night";
}

StageGuide::Tip StageGuide::StepTip(const CraftMoment& m)
{
    const CraftHint hint = m.NextStep();
    return hint == CraftHint::None ? Tip() : Tip{TextKey("gloamforge.hint.", hint), true, hint};
}

StageGuide::Tip StageGuide::DayTip(const CraftMoment& m)
{
    const bool leads = m.Me && (m.Spec.Stage <= EarlyStages || (NeedsBetterTool(m.Spec) && m.Clock.Night == 1));
    if (const Tip step = leads ? StepTip(m) : Tip(); !step.Key.empty())
        return step;
    if (m.Is(Realm::EmberDeep) && m.Clock.Night > 1)
        return {"gloamforge.tip.day_ember"};
    if (CraftWeather::DayStorm(m.Spec, m.Clock.Night))
        return {"gloamforge.tip.storm_day"};
    if (leads)
        return {m.Spec.Stage > EarlyStages || m.Clock.Night > 1 ? "gloamforge.hint.none"
                : m.Say.Touch                                   ? "gloamforge.tip.day_touch"
                                                                : "gloamforge.tip.day",
                false, CraftHint::None, m.Spec.Stage <= EarlyStages};
    return {m.IsFinale() ? "gloamforge.tip.day_finale" : m.Is(Realm::FarIsles) ? "gloamforge.tip.day_isles" : ""};
}

StageGuide::Tip StageGuide::TipFor(const CraftMoment& m)
{
    if (!m.IsPlaying())
        return {};
    // A beginner whom the night finds without a pickaxe can't do what it asks for.
    if (m.Me && m.Spec.Stage <= EarlyStages && m.Pack.Pickaxe() < m.Spec.CrystalTier)
        return StepTip(m);
    if (m.Clock.IsDark())
        return {std::string(NightTip(m))};
    if (m.Clock.Part == DayPart::Dusk && m.Is(Realm::Overworld) && m.Spec.Stage <= EarlyStages)
        return {"gloamforge.tip.dusk"};
    return m.Clock.Part == DayPart::Day ? DayTip(m) : Tip();
}

/// Where nothing but cacti grows, one looks in vain for a trunk.
std::string StageGuide::StepText(const Noticed& noticed, CraftHint step) const
{
    const CraftMoment& m = noticed.Moment;
    const bool isCactus = step == CraftHint::PunchTree && Biomes::Trees(m.Spec.Biome) == TreeShape::Cactus;
    const std::string text = isCactus ? _say.T(_say.ByHand("gloamforge.goal.cactus")) : _say.Hint(step);
    const bool leads = step == CraftHint::BackToTable && m.Sight.TableNearby && !IsOverhead(noticed, step);
    return leads ? StatusLines::WithWay(m, text, *m.Sight.TableNearby) : text;
}

/// What it asks for is up there, and they stand in a cave or a ditch: they are led out first.
bool StageGuide::IsOverhead(const Noticed& noticed, CraftHint step)
{
    const GroundWatch& ground = noticed.Ground;
    const bool isTableUp = step == CraftHint::BackToTable && IsTableAbove(noticed.Moment);
    return (step == CraftHint::PunchTree || isTableUp) && (ground.UnderRock || ground.InDitch) && (ground.WayHome || ground.RockHome);
}

/// Its time runs only while it can be seen.
bool StageGuide::ShowTip(const Noticed& noticed)
{
    const CraftMoment& m = noticed.Moment;
    const Tip tip = TipFor(m);
    const float seconds = static_cast<float>(std::min(1.0, m.Now - std::exchange(_tipAt, m.Now)));
    if (std::exchange(_tip, tip.Key) != tip.Key)
        _tipLeft = TipSeconds;
    const bool isShown = !tip.Key.empty() && _tipLeft > 0.0f && !_column.BannerShown();
    std::string text = !isShown ? "" : tip.Hint != CraftHint::None ? StepText(noticed, tip.Hint) : _say.Brief(tip.Key);
    const bool leads = tip.ToCrystal && noticed.Crystal;
    const bool mustDig = noticed.Ground.RockToCrystal || (noticed.Ground.UnderRock && !noticed.Ground.WayToCrystal);
    const bool isThere = leads && (mustDig || m.DistanceTo(noticed.Crystal->At) <= (noticed.Crystal->IsOpen ? Here : 2.0f * Here) ||
                                   m.Session.IsLit(noticed.Crystal->At));
    if (isShown && leads)
        text = isThere || noticed.Ground.InPit ? "" : WithWayToCrystal(noticed, text);
    _column.Pin(TipPin, text);
    if (isShown && !tip.Stays)
        _tipLeft -= seconds;
    const bool warns = m.Clock.IsDark() && tip.Hint == CraftHint::None;
    return isShown && !isThere && !warns;
}

/// Between the tips, and beside the night's warnings, a newcomer is led to a pickaxe, to a crystal, and home with it; and out of a hole
/// at any time.
std::string StageGuide::Goal(const Noticed& noticed, bool hasTip)
{
    const CraftMoment& m = noticed.Moment;
    const bool isUrgent = m.Clock.IsDark() && m.Pack.Has(Item::Crystal);    // No banner takes their way.
    if (!m.IsPlaying() || !m.Me || m.Me->Down || !m.Gen || m.Spec.Stage > LedStages || (_column.BannerShown() && !isUrgent))
        return "";
    if (noticed.Ground.InPit && !DigsForCrystal(noticed))
        return noticed.Ground.RockToCrystal && !CanBuildUp(noticed) ? ToRockBeforeCrystal(noticed) : WayOut(noticed);
    if (m.Pack.Pickaxe() < m.Spec.CrystalTier && IsOverhead(noticed, m.NextStep()))
        return LeaveCave(noticed);
    if (hasTip)
        return "";
    if (const CraftHint step = m.Pack.Pickaxe() < m.Spec.CrystalTier ? m.NextStep() : CraftHint::None; step != CraftHint::None)
        return StepText(noticed, step);
    if (m.Pack.Has(Item::Crystal))
    {
        const std::string_view another = Another(noticed);
        if (another.empty())
            return ToBeacon(noticed);
        _mark = BlockToDig(m, noticed.Crystal->At);
        return StatusLines::WithWay(m, _say.T(another), noticed.Crystal->At);
    }
    return noticed.Crystal ? ToCrystal(noticed, *noticed.Crystal) : _say.T("gloamforge.goal.far");
}

/// Who brings home the first alone is sent back for the one beside it.
std::string_view StageGuide::Another(const Noticed& noticed)
{
    constexpr float Beside = 4.5f, DiggingTakes = 30.0f;    // metres, seconds with the way home
    const CraftMoment& m = noticed.Moment;
    const bool isBeside = noticed.Crystal && noticed.Crystal->IsAwake && m.DistanceTo(noticed.Crystal->At) <= Beside;
    if (!isBeside || m.State.Delivered + m.Pack.Count(Item::Crystal) >= m.State.Needed)
        return "";
    if (CraftSenses::Finds(*m.Grid, m.Look.Eye, Cell::Of(noticed.Crystal->At)))
        return "gloamforge.goal.another";
    return m.Clock.Remaining() > DiggingTakes ? "gloamforge.goal.another_hidden" : "";
}

std::string StageGuide::ToBeacon(const Noticed& noticed)
{
    constexpr float Step = 0.5f;    // metres
    const CraftMoment& m = noticed.Moment;
    const GroundWatch& ground = noticed.Ground;
    const Vec3 beacon = m.Gen->Beacon.Center();
    if (IsBeforeBeacon(m))
        return StatusLines::WithWay(m, _say.T("gloamforge.goal.home"), beacon);
    if (ground.GoesUp())
        return WayOut(noticed);
    if (ground.WayHome)
    {
        // They see its light: an arrow that points elsewhere needs a word.
        const bool isRound = ground.UnderRock || ground.InDitch || !ground.OpenAbove || IsAside(m.Feet, *ground.WayHome, beacon);
        if (ground.RockAhead)
            return ToRockAhead(noticed);
        return isRound ? Walk(noticed, "gloamforge.goal.walk_out", *ground.WayHome)
                       : StatusLines::WithWay(m, _say.T("gloamforge.goal.home"), *ground.WayHome, beacon);
    }
    if (ground.UnderRock && CanBuildUp(noticed))
        return WayOut(noticed);
    if (const auto& rock = ground.RockHome)
    {
        _mark = ground.MarkHome;
        return StatusLines::WithWay(m, _say.T(rock->y > m.Feet.y + Step ? "gloamforge.goal.climb" : "gloamforge.goal.dig_on"), *rock);
    }
    return StatusLines::WithWay(m, _say.T(ground.UnderRock ? "gloamforge.goal.climb" : "gloamforge.goal.home"), beacon);
}

std::string StageGuide::LeaveCave(const Noticed& noticed)
{
    return noticed.Ground.WayHome && !noticed.Ground.GoesUp() ? WalkUp(noticed) : WayOut(noticed);
}

std::string StageGuide::WalkUp(const Noticed& noticed)
{
    const GroundWatch& ground = noticed.Ground;
    if (ground.RockAhead)
        return ToRockAhead(noticed);
    return Walk(noticed, ground.UnderRock ? "gloamforge.goal.walk_up" : "gloamforge.goal.walk_open", *ground.WayHome);
}

/// Nobody who is sent to a wall is told to walk out.
std::string StageGuide::ToRockAhead(const Noticed& noticed)
{
    return Walk(noticed, "gloamforge.goal.dig_there", *noticed.Ground.WayHome, *noticed.Ground.RockAhead);
}

/// From the bottom of a shaft the way out may lead further down.
std::string StageGuide::Walk(const Noticed& noticed, std::string_view key, const Vec3& to, const std::optional<Vec3>& goal)
{
    constexpr float Drop = 1.2f, Aside = 2.0f;    // metres
    const CraftMoment& m = noticed.Moment;
    _mark = noticed.Ground.MarkHome;
    const bool isDown = m.Feet.y - to.y > Drop && m.GroundTo(to) < Aside && m.Me->Motor()->IsGrounded();    // not in the middle of a jump
    return isDown ? _say.T("gloamforge.goal.drop", {StatusLines::ArrowTo(m, to)}) : StatusLines::WithWay(m, _say.T(key), to, goal.value_or(to));
}

bool StageGuide::WaitsForNight(const CraftMoment& m, const CrystalSpot& crystal)
{
    return m.Clock.Part == DayPart::Day && !crystal.IsAwake && m.GroundTo(crystal.At) > Here && m.Session.IsLit(crystal.At);
}

/// One walks there over ground, and digs in the last place.
std::string StageGuide::ToCrystal(const Noticed& noticed, const CrystalSpot& crystal)
{
    constexpr float Below = 1.2f, Above = 2.0f, Underfoot = 2.0f, Tunnel = 12.0f;    // metres
    const CraftMoment& m = noticed.Moment;
    const GroundWatch& ground = noticed.Ground;
    if (WaitsForNight(m, crystal))
        return ground.UnderRock && !m.IsArmed() && IsTableAbove(m) ? LeaveCave(noticed) : UntilNight(noticed);
    const float aside = m.GroundTo(crystal.At), rise = crystal.At.y - m.Feet.y;
    const bool isNear = aside <= Here, isDown = ground.UnderRock || ground.InPit || ground.InDitch;
    const bool canBeHidden = (isDown && !ground.WayToCrystal) || (isNear && !crystal.IsOpen);
    const bool isSeen = CraftSenses::Finds(*m.Grid, m.Look.Eye, Cell::Of(crystal.At)), isHidden = canBeHidden && !isSeen;
    const bool isOverGround = crystal.IsOpen || ground.OpenAbove || aside > Tunnel;
    const bool isElsewhere = !ground.WayToCrystal && (ground.UnderRock ? isHidden && isOverGround : isHidden || !ground.InDitch);
    if (ground.RockToCrystal)
        return ToRockBeforeCrystal(noticed);
    if (!isNear && ground.WayHome && isElsewhere)
        return crystal.IsAwake && !ground.RockAhead ? Walk(noticed, "gloamforge.goal.walk_crystal", *ground.WayHome) : WalkUp(noticed);
    if (!isNear && !ground.WayHome && isHidden && ground.UnderRock && ground.OpenAbove)
        return WayOut(noticed);
    const bool isBelow = isHidden && isNear && rise < -Below, isAhead = isBelow && !isDown && aside > Underfoot;
    const bool isFar = isAhead || m.DistanceTo(crystal.At) > Here;
    const bool isBuried = !isDown && !crystal.IsOpen && !isSeen;
    const bool isLit = m.Session.IsLit(crystal.At), isDay = m.Clock.Part == DayPart::Day;
    const bool isOut = !ground.UnderRock && !ground.InPit && !(isNear && isHidden);
    if (isLit && isDay && isOut && !crystal.IsAwake)
        return UntilNight(noticed);
    const char* key = isBelow && !isAhead                            ? "gloamforge.goal.reach_down"
                      : isHidden && ground.UnderRock && rise > Above ? "gloamforge.goal.reach_up"
                      : isHidden && !isAhead                         ? "gloamforge.goal.reach"
                      : isFar && isBuried                            ? "gloamforge.goal.find_below"
                      : crystal.IsAwake                              ? "gloamforge.goal.dig"
                      : isFar                                        ? "gloamforge.goal.find"
                      : !isLit && rise <= Above                      ? "gloamforge.goal.wait"
                      : isDay                                        ? "gloamforge.goal.wait_here"
                                                                     : "gloamforge.goal.wait_lit";
    if (isNear && isHidden)
        _mark = BlockToDig(m, crystal.At);
    else if (aside <= 2.0f * Here && isFar && isBuried)
        _mark = GroundToDig(m, Cell::Of(crystal.At));
    return WithWayToCrystal(noticed, _say.T(key, {_say.N(RoundToInt(crystal.Asleep))}));
}

std::string StageGuide::ToRockBeforeCrystal(const Noticed& noticed)
{
    _mark = noticed.Ground.MarkToCrystal;
    return StatusLines::WithWay(noticed.Moment, _say.T("gloamforge.goal.dig_there"), *noticed.Ground.RockToCrystal);
}

/// Where that way turns aside, its next place is framed.
std::string StageGuide::WithWayToCrystal(const Noticed& noticed, const std::string& line)
{
    const auto& next = noticed.Ground.WayToCrystal;
    if (!next || !IsAside(noticed.Moment.Feet, *next, noticed.Crystal->At))
        return StatusLines::WithWayToCrystal(noticed, line);
    _mark = noticed.Ground.MarkToCrystal;
    return StatusLines::WithWay(noticed.Moment, _say.T("gloamforge.goal.walk_round"), *next);
}

/// They know where the crystal is, and are not called back from the table.
std::string StageGuide::UntilNight(const Noticed& noticed) const
{
    const CraftMoment& m = noticed.Moment;
    if (!m.IsArmed())
    {
        const std::optional<Recipe> next = m.NextForSword();
        if (!next)
            return _say.T("gloamforge.goal.wait_wood");
        if (Recipes::StationOf(*next) == Station::Hand)
            return _say.Hint(next == Recipe::Planks ? CraftHint::MakePlanks : CraftHint::MakeSticks);
        const std::string sword = _say.T("gloamforge.goal.wait_sword");
        return m.Sight.Table ? StatusLines::WithWay(m, sword, *m.Sight.Table) : sword;
    }
    if (!m.IsFed())
    {
        const std::optional<Vec3> animal = NearestAnimal(m);
        const std::string line = _say.T("gloamforge.goal.wait_food");
        return animal ? StatusLines::WithWay(m, line, *animal) : line;
    }
    const std::string line = _say.T("gloamforge.goal.wait_ready");
    return m.DistanceTo(noticed.Crystal->At) > 2.0f * Here ? StatusLines::WithWayToCrystal(noticed, line) : line;
}

/// Whoever was led down to one is where they should be, unless there is something to do elsewhere until it wakes.
bool StageGuide::DigsForCrystal(const Noticed& noticed)
{
    constexpr float Overhead = 2.0f;    // metres
    const CraftMoment& m = noticed.Moment;
    const auto& crystal = noticed.Crystal;
    if (!crystal || m.Pack.Has(Item::Crystal) || m.GroundTo(crystal->At) > Here || crystal->At.y >= m.Feet.y + Overhead)
        return false;
    const bool isReady = m.IsArmed() && m.IsFed(), waits = m.Clock.Part == DayPart::Day && !crystal->IsAwake && m.Session.IsLit(crystal->At);
    return isReady || !waits || !CraftSenses::Finds(*m.Grid, m.Look.Eye, Cell::Of(crystal->At));
}

bool StageGuide::CanBuildUp(const Noticed& noticed)
{
    return noticed.Ground.BlocksToRim > 0 && Shaft::BlocksOf(noticed.Moment.Pack) >= noticed.Ground.BlocksToRim;
}

/// On blocks of one's own, or else by stairs.
std::string StageGuide::WayOut(const Noticed& noticed)
{
    const CraftMoment& m = noticed.Moment;
    const Shaft& shaft = noticed.Ground.Out;
    if (noticed.Ground.GoesUp())
        _mark = shaft.Rock;
    if (shaft.Next == Shaft::Step::Dig)
        return _say.T("gloamforge.goal.out_roof");
    if (noticed.Ground.GoesUp() || CanBuildUp(noticed))
        return _say.T(m.Pack.Has(m.InHand()) && CraftSenses::BuildsWith(m.InHand()) ? _say.ByHand("gloamforge.goal.out_up") : "gloamforge.goal.out_block");
    if (noticed.Ground.PitIsLow || !noticed.Ground.RockHome)
        return _say.T(noticed.Ground.PitIsLow ? "gloamforge.goal.out" : "gloamforge.goal.out_stairs");
    _mark = noticed.Ground.MarkHome;
    return _say.T("gloamforge.goal.out_stairs") + " " + std::string(StatusLines::ArrowTo(m, *noticed.Ground.RockHome));
}

// Banners

void StageGuide::TellStage(const Noticed& noticed, CreatureWatch& creatures)
{
    const CraftMoment& m = noticed.Moment;
    if (!m.Is(Realm::Overworld) && !std::exchange(_realmTold, true))
    {
        const bool isEmber = m.Is(Realm::EmberDeep);
        const char* text = isEmber ? "gloamforge.banner.ember" : m.IsFinale() ? "gloamforge.banner.finale" : "gloamforge.banner.isles";
        return _column.Banner(_say.T(m.IsFinale() ? "gloamforge.kind.finale" : TextKey("gloamforge.realm.", m.Spec.Realm)), _say.Brief(text),
                              isEmber ? 7 : 9);
    }
    if (creatures.News.any())
        return TellNewKinds(creatures, m.Now);
    if (m.Clock.Part == DayPart::Day && m.Clock.Night != _stormDayTold && CraftWeather::DayStorm(m.Spec, m.Clock.Night))
    {
        _stormDayTold = m.Clock.Night;
        return _column.Banner(_say.T("gloamforge.banner.storm_day"), _say.Brief("gloamforge.banner.storm_day_text"), 6, true);
    }
    if (_deepDarkMet && !std::exchange(_deepDarkTold, true))
        _column.Banner(_say.T("gloamforge.kind.deepdark"), _say.Brief("gloamforge.banner.deepdark"), 7);
}

/// One at a time where there is little room. Elsewhere they join those that are being told of.
void StageGuide::TellNewKinds(CreatureWatch& creatures, double now)
{
    const double left = TellsKinds(now) ? _kindsUntil - now : 0.0;
    if (left <= 0.0)
        _kinds.clear();
    int told = 0;
    for (size_t i = 0; i < creatures.News.size() && (told < 1 || !_say.Touch); ++i)
        if (creatures.News.test(i))
        {
            creatures.News.reset(i);
            _kinds.append(_kinds.empty() ? "" : "\n").append(_say.Brief(TextKey("gloamforge.banner.new.", static_cast<MobKind>(i))));
            ++told;
        }
    const float seconds = std::min(10.0f, static_cast<float>(left) + 3.5f + 1.6f * static_cast<float>(told));
    _column.Banner(_say.T("gloamforge.banner.new_title"), _kinds, seconds, true);
    _kindsBanner = _column.BannerCount();
    _kindsUntil = now + seconds;
}

std::string StageGuide::HuntersOn(const StageSpec& spec, int night) const
{
    std::string hunters;
    const auto add = [&](bool comes, const char* kind) { _say.Join(hunters, comes ? _say.T(std::string("gloamforge.tonight.") + kind) : ""); };
    const auto count = [&](int number, const std::string& kind)
    { _say.Join(hunters, number > 1 ? _say.T("gloamforge.tonight." + kind + "s", {_say.N(number)}) : number == 1 ? _say.T("gloamforge.tonight." + kind) : ""); };
    add(spec.ArcherShare > 0, "bonearcher");
    add(spec.HisserShare > 0, "hisser");
    add(spec.WeaverShare > 0, "weaver");
    add(spec.BlackBoneShare > 0, "blackbone");
    count(spec.WatchersPerNight, "watcher");
    count(spec.WailersPerNight, "wailer");
    add(spec.FlyersOn(night) > 0, "nightflyer");
    return hunters;
}

void StageGuide::TellNight(const CraftMoment& m, int night)
{
    const bool isSilent = m.SilentTonight(night), isLast = night == m.Spec.Nights && night >= 2;
    const std::string hunters = HuntersOn(m.Spec, night);
    std::string title = _say.T("gloamforge.banner.night", {_say.N(night), _say.N(m.Spec.Nights)});
    std::string text = _say.Brief(m.IsFinale() ? "gloamforge.banner.night_finale"
                                  : isSilent   ? "gloamforge.banner.night_silent"
                                               : "gloamforge.banner.night_text");
    float seconds = 6.0f;
    const auto add = [&](const std::string& line)
    {
        text += "\n" + line;
        seconds = std::min(10.0f, seconds + 1.5f);
    };
    if (isLast && _say.Touch)
        _say.Join(title, _say.T("gloamforge.banner.last_night_title"));
    else if (isLast)
        text += "\n" + _say.T("gloamforge.banner.last_night");
    if (!_say.Touch)
    {
        if (isSilent && m.HeartStands())
            add(_say.T("gloamforge.banner.heart"));
        if (const CraftWeather::Sky sky = CraftWeather::SkyOn(m.Spec, night); sky != CraftWeather::Sky::Clear)
            add(_say.T(sky == CraftWeather::Sky::Rain ? "gloamforge.banner.rain" : "gloamforge.banner.storm"));
    }
    if (!hunters.empty())
        add(_say.T(_say.Short("gloamforge.banner.hunters"), {hunters}));
    _column.Banner(title, text, seconds);
}

void StageGuide::TellDawn(const CraftMoment& m)
{
    const char* text = m.Is(Realm::EmberDeep)  ? "gloamforge.banner.dawn_ember"
                       : m.IsFinale()          ? "gloamforge.banner.dawn_finale"
                       : m.Is(Realm::FarIsles) ? "gloamforge.banner.dawn_isles"
                                               : "gloamforge.banner.dawn_text";
    _column.Banner(_say.T("gloamforge.banner.dawn"), _say.Brief(text), m.Is(Realm::Overworld) ? 4 : 6);
}

}
