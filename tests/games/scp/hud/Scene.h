/*
 * Builds a stage through a real match, empties its lists and lets a test fill in just the things
 * the HUD should talk about. State, Body, Touch and Alone reach the session and the words only
 * when At runs, while anomalies, items, friends and the clock change in the session at once. At
 * then hands the resulting moment to a look such as ScpPrompts::Now, and IsText compares the
 * answer with a translated text. Put and PutItem measure from the place of the last Stand, so a
 * test stands first and puts things afterwards.
 */
#pragma once

#include "engine/graphics/Camera.h"
#include "games/scp/hud/ScpPrompts.h"
#include "games/scp/session/Expedition.h"
#include "platform/core/Loc.h"

namespace Zuvo::Games::Scp::Testing
{

/// A frozen moment of a stage, made up as a test likes it: the player Nika looks north, and a friend is far away.
class Scene
{
public:
    explicit Scene(std::string_view game, int stage) : Match(game, stage, {"nika"}), Session(*Match.Session), Map(*Session.Map())
    {
        // The order of joining matters: Me takes the first of the players, Friend the second, and
        // Omid is reached by index 2.
        for (const char* name : {"nika", "Sara", "Omid"})
        {
            Match.Identities.push_back({.UserId = name, .DisplayName = name, .Connected = true});
            Session.ServerPlayerJoined(Match.Identities.back());
        }
        Match.Pass(0.2);
        Object& eye = Match.Server.Create("Eye");
        eye.IsMainCamera = true;
        _eye = &eye.Add<Camera>();
        // Comes after the pass, so that entries made while the match ran are gone and a test finds
        // just its own.
        ClearLists();
        State = Session.State;
        State.Started = true;
        State.Outcome = SiteOutcome::Playing;
        Stand(Map.Spawns.front());
        for (const ScpAgent* friends : {&Friend(), Session.Players()[2]})
            friends->Owner().SetPosition({-500, 0, -500});
        Memory.Unsearched = Map.Spots.front().Position;
    }

    // What a test sets
    SiteStateNet State;
    ScpPlayerNet Body;
    ScpMemory Memory;
    bool Touch = false, Alone = false;

    const Vec3& Here() const { return _here; }
    void Stand(const Vec3& place)
    {
        // The height of the given place is ignored, as the map decides how high the floor is
        // there.
        _here = {place.x, Map.HeightAt(place), place.z};
        Me().Owner().SetPosition(_here);
        _eye->Owner().SetPose(_here + Up * 1.6f, NoRotation);
    }
    /// On the first floor tile that is like that.
    void StandWhere(const std::function<bool(const Vec3&)>& isRight)
    {
        for (int tile = 0; tile < Map.W * Map.D; ++tile)
            if (const Vec3 place = Map.CenterOf(tile); Map.OnFloor(place) && isRight(place))
                return Stand(place);
        throw std::runtime_error("There is no such place.");
    }
    /// Before the player, looking at them; behind with a negative distance.
    void Put(AnomalyKind kind, int state, float away, int param = 0, int ref = NoRef)
    {
        PutAt(kind, state, _here + Forward * away, param, ref);
    }
    void PutAt(AnomalyKind kind, int state, const Vec3& at, int param = 0, int ref = NoRef)
    {
        AnomalyNet net;
        // The lists start out empty, so the first anomaly gets 1 and the second 2.
        net.Id = static_cast<uint16_t>(Session.Anomalies.Count() + 1);
        net.Kind = kind;
        net.State = static_cast<uint8_t>(state);
        std::tie(net.X, net.Y, net.Z) = std::tuple(ScpWire::Cm(at.x), ScpWire::Cm(at.y), ScpWire::Cm(at.z));
        // The direction runs from the anomaly to the player, so it faces them even when it is put
        // behind their back.
        net.Yaw = TurnNet::From(HeadingOf(_here - at));
        net.Param = static_cast<uint8_t>(param);
        net.Ref = static_cast<uint16_t>(ref);
        Session.Anomalies.Add(net);
    }
    void PutItem(ItemKind kind, float away, bool seen)
    {
        ItemNet item;
        item.Kind = kind;
        item.Seen = seen;
        std::tie(item.X, item.Z) = std::pair(ScpWire::Cm(_here.x), ScpWire::Cm(_here.z + away));
        Session.Items.Add(item);
    }
    void FriendCarries(int fuses)
    {
        ScpPlayerNet body;
        body.Fuses = static_cast<uint8_t>(fuses);
        // Replaces the whole status, so the look and flags from an earlier FriendsLookAhead are
        // lost, and the other way round.
        Friend().Status = body;
    }
    /// From beside the player, with lights. `blinking` of them have their eyes closed.
    void FriendsLookAhead(int friends, int blinking = 0)
    {
        ScpPlayerNet body;
        body.Look = TurnNet::From(0);
        // Index 0 is the player, so friends begin at 1, and the scene has two of them at most.
        // With 2 friends and 1 blinking, Sara has a light and closed eyes, Omid just a light.
        for (int i = 1; i <= friends; ++i)
        {
            body.Flags = static_cast<uint8_t>(ScpPlayerFlags::Light) | (i <= blinking ? static_cast<uint8_t>(ScpPlayerFlags::EyesClosed) : 0);
            Session.Players()[static_cast<size_t>(i)]->Owner().SetPosition(_here);
            Session.Players()[static_cast<size_t>(i)]->Status = body;
        }
    }
    void Set(ScpPlayerFlags flag) { Body.Flags |= static_cast<uint8_t>(flag); }
    void Set(ScpPlayerFlags2 flag) { Body.Flags2 |= static_cast<uint8_t>(flag); }
    /// The power goes.
    void Darken()
    {
        // A reference, so the loop moves the simulation's own clock, and it stays dark for later
        // looks.
        float& elapsed = Session.Sim()->Elapsed;
        while (!SiteClock::Read(Map.Spec, elapsed).Blackout)
            elapsed += 1;
    }
    ScpAgent& Friend() const { return *Session.Players()[1]; }

    template <typename Look>
    auto At(const Look& look)
    {
        Session.State = State;
        Me().Status = Body;
        ScpWords say(Texts, Session.Game(), Touch);
        say.Alone = Alone;
        return look(ScpMoment(say, Session, &Me(), Memory, 0));
    }
    std::string Prompt() { return At(ScpPrompts::Now); }
    /// Whether it begins with the text of the key, whatever was filled in, and at most goes on with further lines.
    bool IsText(std::string_view text, std::string_view key) const
    {
        // The fixed parts around the braces must occur in this order, the first one right at the
        // beginning. With the pattern "Hold {0} to open" and the text "Hold E to open\nMore",
        // "Hold " is cut off, then everything through " to open", which leaves "\nMore" and
        // passes.
        const std::string pattern = Texts.T(key);
        for (size_t at = 0; at < pattern.size();)
        {
            const size_t open = std::min(pattern.find('{', at), pattern.size());
            const std::string_view part = std::string_view(pattern).substr(at, open - at);
            const size_t found = text.find(part);
            if (found == std::string_view::npos || (at == 0 && found != 0))
                return false;
            text.remove_prefix(found + part.size());
            at = open == pattern.size() ? open : pattern.find('}', open) + 1;
        }
        // A pattern that ends in a filled-in value has no fixed part to mark its end, so any rest
        // is accepted.
        return text.empty() || text.starts_with('\n') || pattern.ends_with('}');
    }

    // Must be declared before Session and Map, which are bound to objects reached through it.
    Expedition Match;
    ScpRunner& Session;
    const SiteMap& Map;
    const Platform::Loc Texts{"en"};

private:
    ScpAgent& Me() const { return *Session.Players().front(); }
    void ClearLists()
    {
        Session.Anomalies.Clear();
        Session.Items.Clear();
        Session.Leds.Clear();
    }

    Camera* _eye = nullptr;
    Vec3 _here{0.0f};
};

}
