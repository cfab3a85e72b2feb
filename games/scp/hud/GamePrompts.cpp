#include "games/scp/hud/ScpPrompts.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

// What each game alone has to say, most urgent first. Ranges are metres.
namespace Zuvo::Games::Scp
{

namespace
{

constexpr float Far = 1e9f;

/// The anomalies of a kind, with how far away each is.
template <typename Call>
void EachOf(const ScpMoment& m, AnomalyKind kind, const Call& call)
{
    for (const AnomalyNet& anomaly : m.Session.Anomalies)
        if (anomaly.Kind == kind)
            call(anomaly, m.DistanceTo(anomaly.Position()));
}
/// The first text that `tell` has for any of them.
template <typename Tell>
std::string FirstOf(const ScpMoment& m, AnomalyKind kind, const Tell& tell)
{
    std::string text;
    EachOf(m, kind, [&](const AnomalyNet& anomaly, float away)
    {
        if (text.empty())
            text = tell(anomaly, away);
    });
    return text;
}
/// Whether one in that state is that near.
bool HasNear(const ScpMoment& m, AnomalyKind kind, int state, float within)
{
    bool found = false;
    EachOf(m, kind, [&](const AnomalyNet& a, float away) { found |= a.State == state && away < within; });
    return found;
}

// The bell, the acid and the doorman

std::optional<Vec3> NearestMate(const ScpMoment& m)
{
    return m.Nearest(m.Session.Players(), [&](const ScpAgent* mate)
    { return m.IsOther(mate) && !mate->Status->Down() && !mate->Status->Escaped() ? std::optional(mate->Feet()) : std::nullopt; });
}

std::string OfBell(const ScpMoment& m)
{
    if (m.Body.Haunted())
        return m.AloneHere() ? m.Say.T("scp513.prompt.alone", {m.Say.Alone ? ScpPrompts::Onward(m) : m.Towards(NearestMate(m))}) : "";
    return m.Map.HasBell && m.DistanceTo(m.Map.Bell) < 4 ? m.Say.T("scp513.prompt.bell") : "";
}

/// The way leads through that door only where waiting until he leaves is the quickest.
std::string OfDoorman(const ScpMoment& m)
{
    const std::optional<Vec3> door = m.HeldDoorAhead();
    if (!door)
        return {};
    return ScpPrompts::IsOnTheWay(m, *door) ? m.Say.T("scp303.prompt.only_door") : m.Say.T("scp303.prompt.door", {ScpPrompts::Onward(m)});
}

std::string AcidPrompt(const ScpMoment& m)
{
    const std::optional<AcidNet> acid = m.AcidOf(m.Reach->AtAcidPanel());
    if (!acid)
        return {};
    if (acid->Alarm(m.Elapsed) || acid->Flooding(m.Elapsed))
        return m.Say.T("scp682.prompt.flooding");
    if (acid->Ready(m.Elapsed))
        return m.Say.T(m.Say.ByHand("scp682.prompt.panel"));
    return m.Say.T("scp682.prompt.filling", {m.Say.N(static_cast<int>(std::ceil(acid->ReadyAt - m.Elapsed)))});
}

// The old computer

std::string OfTeslas(const ScpMoment& m)
{
    for (const TeslaGate& gate : m.Map.Teslas)
    {
        if (gate.Id >= m.Session.Teslas.Count() || m.GroundTo(gate.Center) >= 5)
            continue;
        const TeslaNet& tesla = m.Session.Teslas[gate.Id];
        if (tesla.Charging(m.Elapsed) || tesla.Firing(m.Elapsed))
            return m.Say.T(gate.Contains(m.Floor) ? "scp079.prompt.tesla_in" : "scp079.prompt.tesla");
    }
    return {};
}

std::string OfTerminal(const ScpMoment& m)
{
    constexpr double restart = 4;    // seconds beside it
    if (m.Now < m.Memory.ComputerBackAt)
        return m.Say.T("scp079.prompt.terminal_off");
    if (m.Now < m.Memory.TerminalReadyAt)
        return m.Say.T("scp079.prompt.terminal_wait", {m.Say.N(m.SecondsTo(m.Memory.TerminalReadyAt))});
    return m.Say.T("scp079.prompt.reboot", {m.Say.N(m.SecondsTo(m.Memory.AtTerminalSince + restart))});
}

/// None of them is locked when the gas comes.
std::optional<Vec3> NearestDoorOf(const ScpMoment& m, int cell)
{
    return m.Nearest(m.Map.Doors, [&](const SiteDoor& door)
    { return door.CellA == cell || door.CellB == cell ? std::optional(door.Center) : std::nullopt; });
}

std::string AiPrompt(const ScpMoment& m)
{
    for (const AcidRoom& room : m.Map.AcidRooms)
        if (const auto gas = m.AcidOf(room.Id); gas && room.Contains(m.Floor) && (gas->Alarm(m.Elapsed) || gas->Flooding(m.Elapsed)))
            return m.Say.T("scp079.prompt.gas", {m.Towards(NearestDoorOf(m, room.Cell))});
    if (std::string text = OfTeslas(m); !text.empty())
        return text;
    if (m.Reach->NearCamera() >= 0)
        return m.Say.T(m.Say.ByHand("scp079.prompt.smash"));
    if (m.WatchedByCamera())
        return m.Say.T("scp079.prompt.watched", {ScpPrompts::Onward(m)});
    if (m.Memory.AtTerminalSince >= 0)
        return OfTerminal(m);
    const bool isLocked = std::ranges::any_of(m.Map.Doors, [&](const SiteDoor& door)
    { return !door.Gate && !door.Chamber && m.Session.DoorStateOf(door.Id) == DoorState::Locked && m.GroundTo(door.Center) < 4; });
    return isLocked ? m.Say.T("scp079.prompt.locked") : "";
}

// Store, mask, eggs, woods, skeleton

/// Where to run: away from all of that kind, and past none of them. In the dark nobody sees the gaps between the shelves.
Vec3 AwayFrom(const ScpMoment& m, AnomalyKind kind)
{
    const auto gapAt = [&](const Vec3& place)
    {
        float gap = Far;
        EachOf(m, kind, [&](const AnomalyNet& a, float) { gap = std::min(gap, glm::distance(a.Position(), place)); });
        return gap;
    };
    Vec3 best = m.Floor;
    float most = 0;
    for (int eighth = 0; eighth < 8; ++eighth)
    {
        const Vec3 step = HeadingVector(45.0f * static_cast<float>(eighth)) * 3.0f;
        Vec3 place = m.Floor;
        float closest = Far;
        for (int steps = 0; steps < 4; ++steps)
        {
            if (!m.Map.ClearWalk(place, place + step, 0.4f, [&](int door) { return m.IsDoorOpen(door); }))
                break;
            place += step;
            const float gap = gapAt(place);
            closest = std::min(closest, gap);
            if (closest + gap <= most)
                continue;
            most = closest + gap;
            best = place;
        }
    }
    return best;
}

/// Wardrobes are for the night, which is announced by flickering lamps. By day one goes on, and beside the way out nothing else matters.
std::string StorePrompt(const ScpMoment& m)
{
    constexpr float dash = 20.0f;
    const bool isClosing = m.IsNightOut() || (m.Lights.Flicker && !m.State.Charging());
    if (m.Body.Hidden() && !isClosing)
        return m.Say.T(m.Say.ByHand("scp3008.prompt.come_out"));
    if (m.Body.Hidden())
        return m.Say.T(m.Say.ByHand("scp3008.prompt.hidden"), {m.Say.N(m.SecondsTo(m.Memory.HiddenSince + SiteRules::HideLimit))});
    if (ScpPrompts::WaitsAtGate(m) || (m.State.GateOpen && m.WayTo(m.Map.EscapeCenter()).Metres < dash))
        return {};
    if (HasNear(m, AnomalyKind::Staff, StaffTraits::Hunting, 12) || HasNear(m, AnomalyKind::Staff, StaffTraits::Searching, 12))
        return m.Say.T(m.Body.Light() ? "scp3008.prompt.hunted_lit" : "scp3008.prompt.hunted", {m.ArrowTo(AwayFrom(m, AnomalyKind::Staff))});
    if (m.Reach->NearWardrobe() >= 0)
        return isClosing ? m.Say.T(m.Say.ByHand("scp3008.prompt.hide")) : m.Say.T("scp3008.prompt.hide_later", {ScpPrompts::Onward(m)});
    if (isClosing)
        return m.Say.T("scp3008.prompt.night",
                       {m.Towards(m.Nearest(m.Map.HideSpots, [](const HideSpot& spot) { return std::optional(spot.Front); }))});
    return HasNear(m, AnomalyKind::Staff, StaffTraits::Staring, 3.1f) ? m.Say.T("scp3008.prompt.stare", {ScpPrompts::Onward(m)}) : "";
}

std::string MaskPrompt(const ScpMoment& m)
{
    const int urge = m.Body.UrgeLevel();
    if (HasNear(m, AnomalyKind::Mannequin, MannequinTraits::Possessed, 12))
        return m.Say.T("scp035.prompt.host", {m.ArrowTo(AwayFrom(m, AnomalyKind::Mannequin))});
    if (urge > 59)
        return m.Say.T("scp035.prompt.urge_high");
    if (m.Reach->AtMask())
        return m.Say.T(m.Say.ByHand("scp035.prompt.seal"));
    if (urge > 0 && HasNear(m, AnomalyKind::Mask, MaskTraits::Lying, 10))
        return m.Say.T(m.Body.CarriesCase() ? "scp035.prompt.urge_case" : "scp035.prompt.urge");
    if (m.InCorrosion())
        return m.Say.T("scp035.prompt.corrosion");
    if (m.Now < m.Memory.MaskFreeAt && HasNear(m, AnomalyKind::Mask, MaskTraits::Sealed, 8))
        return m.Say.T("scp035.prompt.sealed", {m.Say.N(m.SecondsTo(m.Memory.MaskFreeAt))});
    if (!m.Body.CarriesCase() || m.Body.Fuses > 0 || m.State.GateOpen || m.State.Charging())
        return {};
    return FirstOf(m, AnomalyKind::Mask, [&](const AnomalyNet& mask, float) -> std::string
    { return mask.State == MaskTraits::Lying ? m.Say.T("scp035.prompt.case", {m.Towards(mask.Position())}) : ""; });
}

std::string BreederPrompt(const ScpMoment& m)
{
    const bool hasIce = m.Body.Charge != 0;
    const std::string bird = FirstOf(m, AnomalyKind::Breeder, [&](const AnomalyNet& a, float away) -> std::string
    {
        if ((a.State != BreederTraits::Hunting && a.State != BreederTraits::Bashing) || away >= 16)
            return {};
        return m.Say.T(away < 7 && hasIce ? "scp3199.prompt.spray_bird" : "scp3199.prompt.run");
    });
    if (!bird.empty())
        return bird;
    if (m.Reach->NearFrozenEgg() >= 0)
        return m.Say.T(m.Say.ByHand("scp3199.prompt.crush"));
    return FirstOf(m, AnomalyKind::Egg, [&](const AnomalyNet& egg, float away) -> std::string
    {
        if (egg.State != EggTraits::Whole || away > 6)
            return {};
        if (egg.Param <= 215 && !hasIce)
            return m.Say.T("scp3199.prompt.no_cryo", {m.Towards(m.Known(ItemKind::Extinguisher))});
        return m.Say.T(egg.Param > 215 ? "scp3199.prompt.hatching" : "scp3199.prompt.spray");
    });
}

std::string WoodsPrompt(const ScpMoment& m)
{
    const int steps = WoodsTraits::StepsToTake(m.Spec), behind = m.Body.Stalk;
    if (m.Map.OnTrail(m.Floor))
        return behind != 0 ? m.Say.T("scp860.prompt.back") : "";
    if (behind != 0)
        return m.Say.T(behind < steps - 1 ? "scp860.prompt.steps" : "scp860.prompt.close", {m.Say.N(behind), m.Say.N(steps)});
    return m.Lights.Blackout ? m.Say.T("scp860.prompt.off_mist") : m.Say.T("scp860.prompt.off", {ScpPrompts::Onward(m)});
}

std::string SkeletonPrompt(const ScpMoment& m)
{
    const std::string near = FirstOf(m, AnomalyKind::Skeleton, [&](const AnomalyNet& a, float away) -> std::string
    {
        if (a.State == SkeletonTraits::Dormant)
            return away < 4 ? m.Say.T("scp250.prompt.sleeping") : "";
        if (away >= 16)
            return {};
        if (a.State == SkeletonTraits::Hunting || a.State == SkeletonTraits::Bashing)
            return m.Say.T("scp250.prompt.run");
        return m.FacesMe(a, 75) ? m.Say.T("scp250.prompt.seen") : "";
    });
    return near.empty() && m.IsNightOut() ? m.Say.T("scp250.prompt.night", {ScpPrompts::Onward(m)}) : near;
}

// The shroud: it lives in shadows

std::string ShroudPrompt(const ScpMoment& m)
{
    const auto isOpen = [&](int door) { return m.IsDoorOpen(door); };
    const auto gapTo = [&](const CastShadow& shadow, const AnomalyNet& a)
    { return Shadows::Gap(shadow, a.Position(), Shadows::HalfWidth, m.Map, isOpen); };
    float own = Far, nearest = Far, thrown = Far;
    const ScpAgent* lit = nullptr;
    bool isHeld = false;
    std::vector<CastShadow> shadows;
    const std::vector<ShadowLight> lights = m.LitFlashlights();
    EachOf(m, AnomalyKind::Shroud, [&](const AnomalyNet& a, float away)
    {
        isHeld |= a.State == ShroudTraits::Held && away < 14;
        if (a.State != ShroudTraits::Drifting)
            return;
        nearest = std::min(nearest, away);
        shadows.clear();
        Shadows::Of(m.Map, isOpen, m.Lights.Light, m.Me->UserId(), m.Feet, lights, shadows);
        for (const CastShadow& shadow : shadows)
            own = std::min(own, gapTo(shadow, a));
        for (const ScpAgent* other : m.Session.Players())
            if (const auto shadow = other->Status->Down() || other->Status->Escaped() ? std::nullopt : m.ShadowByMe(*other))
                if (const float gap = gapTo(*shadow, a); gap < thrown)
                    std::tie(thrown, lit) = std::pair(gap, other);
    });
    if (own <= 0)
        return m.Say.T("scp017.prompt.on_it");
    if (thrown < 1.5f)
        return m.Say.T("scp017.prompt.your_beam", {ScpWords::NameOf(lit)});
    if (own < 1.5f)
        return m.Say.T("scp017.prompt.near_it");
    return isHeld ? m.Say.T("scp017.prompt.held") : nearest < 7 ? m.Say.T("scp017.prompt.close") : "";
}

// The stairwell

bool IsBesideHole(const ScpMoment& m, const StairLanding& landing)
{
    for (int z = landing.Z0; z <= landing.Z1; ++z)
        for (int x = landing.X0; x <= landing.X1; ++x)
            if (m.Map.Stairs->Hole[static_cast<size_t>(m.Map.Index(x, z))] && m.GroundTo(SiteMap::Center(x, z)) < 2.6f)
                return true;
    return false;
}

std::string StairPrompt(const ScpMoment& m)
{
    if (!m.Map.Stairwell())
        return {};
    const StairPlan& stairs = *m.Map.Stairs;
    const std::string face = FirstOf(m, AnomalyKind::Face, [&](const AnomalyNet& a, float) -> std::string
    {
        const float away = glm::distance(m.Eyes(), a.Position());
        if (a.State == FaceTraits::Chasing && away < 8)
            return m.Say.T("scp087.prompt.chased");
        const bool isBelow = a.State == FaceTraits::Watching && away < 12 && m.DepthOf(a.Position() - Up * 1.5f) > m.Depth();
        return isBelow ? m.Say.T(m.Body.Light() ? "scp087.prompt.below" : "scp087.prompt.below_dark") : "";
    });
    if (!face.empty())
        return face;
    const int landing = stairs.LandingAt(m.Map, m.Feet), tile = m.Map.TileIndexAt(m.Feet);
    if (landing >= 1 && IsBesideHole(m, stairs.Landings[static_cast<size_t>(landing)]))
        return m.Say.T("scp087.prompt.hole");
    if (tile >= 0 && stairs.Sticky[static_cast<size_t>(tile)])
        return m.Say.T("scp087.prompt.sticky");
    const bool isLit = std::ranges::find(m.Session.Leds, landing) != m.Session.Leds.end();
    return landing >= 3 && m.Body.Leds != 0 && !isLit ? m.Say.T("scp087.prompt.led", {m.Say.N(m.Body.Leds)}) : "";
}

// The vase and its little ones

std::string VasePrompt(const ScpMoment& m)
{
    if (m.Body.Clung > 0)
        return m.Say.T(m.Body.Clung > 1 ? "scp019.prompt.clung_two" : m.Say.ByHand("scp019.prompt.clung_one"));
    for (const ScpAgent* mate : m.Session.Players())
        if (m.IsOther(mate) && mate->Status->Clung != 0 && !mate->Status->Down() && m.GroundTo(mate->Feet()) <= 2.1f)
            return m.Say.T(m.Say.ByHand("scp019.prompt.mate"), {ScpWords::NameOf(mate)});
    int hunting = 0;
    bool canSwat = false;
    EachOf(m, AnomalyKind::Potling, [&](const AnomalyNet& a, float)
    {
        const float away = m.GroundTo(a.Position());
        hunting += a.State == PotlingTraits::Hunting && away < 9;
        canSwat |= a.State != PotlingTraits::Clinging && away <= 1.8f;
    });
    if (canSwat)
        return m.Say.T("scp019.prompt.swat");
    if (hunting >= 2)
        return m.Say.T("scp019.prompt.pack", {m.Say.N(hunting)});
    const float toPot = m.Map.HasPot ? m.GroundTo(m.Map.Pot) : Far;
    if (toPot > 9)
        return {};
    if (m.VaseStir() > 0.7f)
        return m.Say.T("scp019.prompt.boiling");
    return m.IsSprinting() ? m.Say.T("scp019.prompt.run") : toPot < 5 ? m.Say.T("scp019.prompt.near") : "";
}

// Phone, yarn, statue

std::string MaloPrompt(const ScpMoment& m)
{
    const int trace = m.Body.Exposure;
    const auto onward = [&](std::string_view key, std::string_view atGate)
    { return ScpPrompts::WaitsAtGate(m) ? m.Say.T(atGate, {m.Say.N(m.ChargeLeft())}) : m.Say.T(key, {ScpPrompts::Onward(m)}); };
    if (trace >= 90)
        return m.MaloInView() ? m.Say.T("scp1471.prompt.look_away") : m.Say.T("scp1471.prompt.visions", {ScpPrompts::Onward(m)});
    if (m.Body.PhoneOff())
        return trace <= 20 ? m.Say.T(m.Say.ByHand("scp1471.prompt.on")) : onward("scp1471.prompt.fading", "scp1471.prompt.fading_gate");
    if (trace >= 70)
        return m.Say.T(m.Say.ByHand("scp1471.prompt.off"));
    return trace >= 35 ? onward("scp1471.prompt.closer", "scp1471.prompt.closer_gate") : "";
}

/// It plays to whoever is near, and may end with a blast: players who would have to go past it wait at a distance.
std::string OfNotes(const ScpMoment& m, const AnomalyNet& yarn)
{
    if (m.BirthdayTune())
        return m.Say.T("scp066.prompt.birthday", {ScpPrompts::Onward(m)});
    return m.Say.T(ScpPrompts::IsOnTheWay(m, yarn.Position()) ? "scp066.prompt.notes" : "scp066.prompt.notes_aside",
                   {m.Say.N(m.YarnNotes()), m.Say.N(YarnTraits::Notes), m.ArrowTo(yarn.Position()), ScpPrompts::Onward(m)});
}

std::string OfYarnItself(const ScpMoment& m, const AnomalyNet& yarn)
{
    const float away = m.GroundTo(yarn.Position());
    switch (yarn.State)
    {
    case YarnTraits::Rolling:
        if (away >= 9)
            return {};
        return m.Body.Answered() || m.State.GateOpen ? m.Say.T("scp066.prompt.rolling_again", {ScpPrompts::Onward(m)})
                                                     : m.Say.T("scp066.prompt.rolling");
    case YarnTraits::Asking:
        if (away > 4.5f)
            return {};
        return m.Body.Answered() ? m.Say.T("scp066.prompt.ask_again", {ScpPrompts::Onward(m)}) : m.Say.T(m.Say.ByHand("scp066.prompt.ask"));
    case YarnTraits::Playing: return away <= YarnTraits::BlastReach(m.Spec) + 4 ? OfNotes(m, yarn) : "";
    case YarnTraits::Song: return away < 14 ? m.Say.T("scp066.prompt.song", {ScpPrompts::Onward(m)}) : "";
    case YarnTraits::Kitten: return away < 10 ? m.Say.T("scp066.prompt.kitten", {ScpPrompts::Onward(m)}) : "";
    case YarnTraits::Hostile: return m.Memory.HasLied ? m.Say.T("scp066.prompt.liar") : away < 8 ? m.Say.T("scp066.prompt.hostile") : "";
    default: return {};
    }
}

std::string YarnPrompt(const ScpMoment& m)
{
    if (m.Body.Stung())
        return m.Say.T("scp066.prompt.stung", {ScpPrompts::Onward(m)});
    if (std::string text = FirstOf(m, AnomalyKind::Yarn, [&](const AnomalyNet& a, float) { return OfYarnItself(m, a); }); !text.empty())
        return text;
    if (const SiteCell* cell = m.Map.CellAt(m.Floor); cell && cell->Index == m.DarkenedCell())
        return m.Say.T(m.Body.Light() ? "scp066.prompt.dark" : "scp066.prompt.dark_light", {ScpPrompts::Onward(m)});
    const std::optional<Vec3> cupcake = m.Nearest(m.Session.Items, [&](const ItemNet& item)
    { return item.Kind == ItemKind::Cupcake && m.GroundTo(item.Position()) < 7 ? std::optional(item.Position()) : std::nullopt; });
    return cupcake ? m.Say.T("scp066.prompt.cupcake", {m.Towards(cupcake)}) : "";
}

std::string StatuePrompt(const ScpMoment& m)
{
    if (m.Body.Frozen())
        return m.Say.T("scp650.prompt.frozen");
    if (m.Body.Warned())
        return m.Say.T("scp650.prompt.warned");
    const bool isShaky = m.Body.Nerve >= 60;
    const std::string seen = FirstOf(m, AnomalyKind::Startler, [&](const AnomalyNet& a, float away) -> std::string
    {
        const bool isOnScreen = ScpMoment::OnScreen(a.Position() + Up * 1.1f);
        const ScpAgent* victim = nullptr;
        for (float nearest = 2.5f; const ScpAgent* other : m.Session.Players())
            if (const float gap = glm::distance(other->Feet(), a.Position()); m.IsOther(other) && !other->Status->Down() && gap < nearest)
                std::tie(nearest, victim) = std::pair(gap, other);
        if (a.State == StartlerTraits::Behind && away < 18 && isOnScreen && victim)
            return m.Say.T("scp650.prompt.behind_mate", {ScpWords::NameOf(victim)});
        if (a.State == StartlerTraits::Lounging && away < 12 && isOnScreen)
            return m.Say.T("scp650.prompt.lounging");
        if (isShaky)
            return {};
        return a.State == StartlerTraits::Reaching && away < 14 && isOnScreen ? m.Say.T("scp650.prompt.watch") : "";
    });
    return seen.empty() && isShaky ? m.Say.T("scp650.prompt.nerve") : seen;
}

// Maze, road, fog, mirrors

std::string ProwlerPrompt(const ScpMoment& m)
{
    const bool isPrey = m.Memory.IsPrey;
    const std::string way = ScpPrompts::Onward(m);
    const std::string prowler = FirstOf(m, AnomalyKind::Prowler, [&](const AnomalyNet& a, float away) -> std::string
    {
        if (a.State == ProwlerTraits::Charging && away < 16)
            return m.Say.T(isPrey ? "scp432.prompt.run" : "scp432.prompt.other", {way});
        if (a.State == ProwlerTraits::Roaring && away < 18)
            return m.Say.T(isPrey ? "scp432.prompt.roar" : "scp432.prompt.other", {way});
        const bool listens = a.State == ProwlerTraits::Listening || a.State == ProwlerTraits::Stalking;
        return listens && away < 14 ? m.Say.T(m.IsSprinting() ? "scp432.prompt.walk" : "scp432.prompt.near", {way}) : "";
    });
    if (!prowler.empty() || !m.Map.Cabinet())
        return prowler;
    if (const SiteCell* cell = m.Map.CellAt(m.Floor); cell && cell->Glass)
        return m.Say.T("scp432.prompt.glass", {way});
    const int node = m.Map.Maze->NodeAt(m.Floor);
    const bool isJunction = node >= 0 && m.Map.Maze->Degree(node) >= 3;
    const bool mayDraw = isJunction && m.Reach->CanChalk() && !m.ChalkNear(3.5f);
    return mayDraw ? m.Say.T(m.Say.ByHand("scp432.prompt.chalk"), {m.Say.N(m.Body.Chalk), way}) : "";
}

bool IsAtHouse(const ScpMoment& m, int house)
{
    const VillageHouse* here = m.Map.Village->HouseIn(m.Floor);
    if (!here)
        here = m.Map.Village->PlotOf(m.Floor);
    return here && here->Id == house;
}

/// The front door of the nearest; none for players who are in one.
std::optional<Vec3> HouseToEnter(const ScpMoment& m)
{
    if (m.Map.Village->HouseIn(m.Floor))
        return {};
    return m.Nearest(m.Map.Village->Houses, [&](const VillageHouse& house)
    { return house.Front >= 0 ? std::optional(m.Map.Doors[static_cast<size_t>(house.Front)].Center) : std::nullopt; });
}

std::string VolgaPrompt(const ScpMoment& m)
{
    if (!m.Map.Village)
        return {};
    return FirstOf(m, AnomalyKind::Volga, [&](const AnomalyNet& car, float away) -> std::string
    {
        const bool isMine = m.Memory.IsCarsPrey;
        if (car.State == VolgaTraits::Away)
            return {};
        if (car.State == VolgaTraits::Charging && away < 45)
            return m.Say.T(isMine ? "scp265.prompt.charge" : "scp265.prompt.other");
        if (car.State == VolgaTraits::Following && isMine && !m.VolgaSilent())
            return m.Say.T("scp265.prompt.follow", {m.Towards(HouseToEnter(m))});
        if (away < 15 && (car.Param & VolgaTraits::DoorBit) != 0)
            return m.Say.T(m.Body.UrgeLevel() > 0 ? "scp265.prompt.look_away" : "scp265.prompt.door");
        if (away < 35 && m.Body.Light() && m.OnRoad())
            return m.Say.T("scp265.prompt.light_off");
        if (car.State == VolgaTraits::Idling && away < 30 && m.Memory.CarsHouse >= 0 && IsAtHouse(m, m.Memory.CarsHouse))
            return m.Say.T("scp265.prompt.idle");    // the way on would lead over the road, where it strikes
        if (away < 35 && !m.VolgaSilent() && m.AloneOnRoad())
            return VolgaTraits::HuntsPairs(m.Spec) ? m.Say.T("scp265.prompt.pair")
                                                   : m.Say.T("scp265.prompt.alone", {m.Towards(NearestMate(m))});
        return {};
    });
}

std::string FogPrompt(const ScpMoment& m)
{
    bool isInside = false;
    float nearest = Far;
    EachOf(m, AnomalyKind::Chill, [&](const AnomalyNet& cloud, float)
    {
        const float away = m.GroundTo(cloud.Position()), size = std::max(1.0f, static_cast<float>(cloud.Param) / 100.0f);
        isInside |= cloud.State != ChillTraits::Forming && away <= 1.2f * size;
        if (cloud.State == ChillTraits::Seeking)
            nearest = std::min(nearest, away);
    });
    const bool hasFlare = m.Body.Flares != 0;
    if (isInside)
        return m.Say.T(hasFlare ? "scp244.prompt.inside_flare" : "scp244.prompt.inside");
    if (nearest < 9)
        return m.Say.T(hasFlare && nearest < 5 ? "scp244.prompt.cloud_flare" : "scp244.prompt.cloud");
    const bool isWarm = m.IsWarm();
    if (m.Body.Cold >= 70 && !isWarm)
        return m.Say.T("scp244.prompt.freezing");
    if (isWarm && m.Body.Cold != 0)
        return m.Say.T("scp244.prompt.warm");
    return m.Body.Cold > 24 && m.Session.FogAt(m.Feet) >= 0.25f ? m.Say.T("scp244.prompt.fog", {ScpPrompts::Onward(m)}) : "";
}

std::string MirrorPrompt(const ScpMoment& m)
{
    if (m.Body.Dots != 0)
        return m.Say.T(m.Body.Fuses == 0 ? "scp125.prompt.dots" : "scp125.prompt.dots_fuses", {ScpPrompts::Onward(m)});
    if (m.Body.Glance != 0)
        return m.Say.T("scp125.prompt.glance");
    float nearest = Far, nearestDark = Far;
    bool isSpecimen = false;
    EachOf(m, AnomalyKind::Reflection, [&](const AnomalyNet& dot, float)
    {
        if (dot.Ref >= m.Map.Mirrors.size() || !m.Map.Mirrors[dot.Ref].Faces(m.Floor, 0.1f))
            return;
        const float away = m.GroundTo(dot.Position());
        if (dot.State == ReflectionTraits::Dark)
            nearestDark = std::min(nearestDark, away);
        else if (away < nearest)
            std::tie(nearest, isSpecimen) = std::pair(away, m.Map.Mirrors[dot.Ref].Specimen);
    });
    if (nearest < 6)
        return m.Say.T(isSpecimen ? "scp125.prompt.specimen" : "scp125.prompt.near");
    return nearestDark < 5 && m.Body.Light() ? m.Say.T("scp125.prompt.light") : "";
}

}

std::string ScpPrompts::OfGame(const ScpMoment& m)
{
    switch (m.Kind)
    {
    case AnomalyKind::Haunt: return OfBell(m);
    case AnomalyKind::Reptile: return AcidPrompt(m);
    case AnomalyKind::Doorman: return OfDoorman(m);
    case AnomalyKind::Ai: return AiPrompt(m);
    case AnomalyKind::Staff: return StorePrompt(m);
    case AnomalyKind::Mask: return MaskPrompt(m);
    case AnomalyKind::Breeder: return BreederPrompt(m);
    case AnomalyKind::Woods: return WoodsPrompt(m);
    case AnomalyKind::Skeleton: return SkeletonPrompt(m);
    case AnomalyKind::Shroud: return ShroudPrompt(m);
    case AnomalyKind::Face: return StairPrompt(m);
    case AnomalyKind::Vase: return VasePrompt(m);
    case AnomalyKind::Malo: return MaloPrompt(m);
    case AnomalyKind::Yarn: return YarnPrompt(m);
    case AnomalyKind::Startler: return StatuePrompt(m);
    case AnomalyKind::Prowler: return ProwlerPrompt(m);
    case AnomalyKind::Volga: return VolgaPrompt(m);
    case AnomalyKind::Jar: return FogPrompt(m);
    case AnomalyKind::Reflection: return MirrorPrompt(m);
    default: return {};
    }
}

}
