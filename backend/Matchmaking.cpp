#include "backend/Matchmaking.h"

#include "backend/Accounts.h"
#include "backend/Feed.h"
#include "backend/Homes.h"
#include "backend/Launcher.h"
#include "backend/Parties.h"
#include "backend/People.h"
#include "backend/Sessions.h"
#include "backend/Workers.h"
#include "base/LogOutput.h"
#include "base/Text.h"
#include "platform/logic/GameIds.h"
#include "platform/logic/MapIds.h"

namespace Zuvo::Backend
{

using namespace Zuvo::Platform::Logic;
using Sessions::Guest;

namespace
{

constexpr int64_t QueueLife = 3 * Minute;
constexpr int64_t AbsenceLimit = 30 * Second;     ///< Whoever is cut off for longer loses the place in the queue.
constexpr int64_t ServerPatience = 4 * Second;    ///< For a game server that knows the game to turn up.
constexpr int64_t BotPatience = 5 * Second;       ///< For more standby bots to start, before those of idle parties have to help.
constexpr int MostEmptyRooms = 8, MostEmptyRoomsOfOne = 2;    ///< An address and a user may keep so many servers waiting for them.
constexpr int FewServers = 8;    ///< The last ones are for addresses that have fewer than this.
constexpr std::string_view CodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ";

/// The players whom a caller's request moves together.
struct Group
{
    std::optional<std::string> Party;
    std::vector<Guest> Members;

    int People() const
    {
        return static_cast<int>(std::count_if(Members.begin(), Members.end(), [](const Guest& guest) { return !guest.IsBot; }));
    }
};

template <typename Concerns>
void RefuseIfAny(const Group& group, std::string_view code, Concerns concerns, std::function<void(const std::string&)> tell = {})
{
    JsonArray users;
    for (const Guest& guest : group.Members)
        if (concerns(guest.User))
        {
            users.emplace_back(guest.User);
            if (tell)
                tell(guest.User);
        }
    if (!users.empty())
        Refuse(code, {{"userIds", std::move(users)}});
}

/// Tells the member that the leader waits. The call's refusal undoes whatever it sends, so this is a unit of its own.
void CallToParty(const Call& call, const std::string& member)
{
    Core& core = call.Backend;
    if (core.ReadyCalls.Allows(member))
        core.Submit({[&core, leader = call.User, member] { core.Push(member, EventNames::PartyWaiting, RequestNews{People::Card(core.Db, leader)}); },
                     [](std::exception_ptr) {}});
}

bool IsQueued(Database& db, const std::string& user) { return db.Has("SELECT 1 FROM queue_members WHERE user = ?", user); }

bool Plays(Database& db, const std::string& user)
{
    const auto games = db.All<std::string>("SELECT game FROM seats JOIN sessions ON id = session"
                                           " WHERE user = ? AND seats.status != 'LEFT' AND sessions.status != 'CLOSED'",
                                           user);
    return std::any_of(games.begin(), games.end(), [](const std::string& game) { return !GameIds::IsSpace(game); });
}

/// The caller, free to go. What others hold in their hands, the game server hears from their own devices.
Group OnlyCaller(Call& call)
{
    Group group{Parties::PartyOf(call.Db, call.User), {}};
    group.Members.push_back({call.User, group.Party, call.Text("platform", 40), call.Text("inputType", 40), People::IsBot(call.Db, call.User)});
    RefuseIfAny(group, Codes::AlreadyQueued, [&](const std::string& user) { return IsQueued(call.Db, user); });
    RefuseIfAny(group, Codes::InSession, [&](const std::string& user) { return Plays(call.Db, user); });
    return group;
}

/// The caller, with the party that the caller leads, all free to go. Only matches wait for the last of them: to the square, or into a
/// house, go those who can.
Group Gather(Call& call, const Game& game)
{
    Database& db = call.Db;
    const auto party = Parties::PartyOf(db, call.User);
    if (!party)
        return OnlyCaller(call);
    Require(Parties::LeaderOf(db, *party) == call.User, Codes::NotPartyLeader);
    const auto place = Sessions::SeatOf(db, call.User);
    const auto isUnready = [&](const std::string& user)
    {
        if (user == call.User || db.Has("SELECT 1 FROM party_members WHERE user = ? AND ready = 1", user))
            return false;
        // Members who stand with the leader on the square, or in a house, go along.
        const auto seat = Sessions::SeatOf(db, user);
        return !place || !seat || seat->Session != place->Session || !GameIds::IsSpace(place->Game);
    };
    Group group{party, {}};
    for (const auto& member : Parties::Members(db, *party))
        if (member != call.User && !(game.IsSpace() && (isUnready(member) || IsQueued(db, member) || Plays(db, member))))
            group.Members.push_back({member, party, "", "", People::IsBot(db, member)});
    RefuseIfAny(group, Codes::MembersNotReady, isUnready, [&](const std::string& user) { CallToParty(call, user); });
    group.Members.push_back({call.User, party, call.Text("platform", 40), call.Text("inputType", 40), People::IsBot(db, call.User)});
    RefuseIfAny(group, Codes::AlreadyQueued, [&](const std::string& user) { return IsQueued(db, user); });
    RefuseIfAny(group, Codes::InSession, [&](const std::string& user) { return Plays(db, user); });
    return group;
}

const Game& NeedGame(const Call& call, std::string_view id, int version)
{
    const Game* game = call.Backend.Content.FindGame(id);
    Require(game && game->Playable, Codes::NotFound);
    Require(version == game->ProtocolVersion, Codes::VersionMismatch);
    return *game;
}

/// The map that the caller asked for; empty when any will do.
std::string MapFor(Call& call, const Game& game)
{
    Database& db = call.Db;
    const std::string map = call.Text("mapId", 60), target = call.Text("target", 64);
    if (game.Stages > 0)
    {
        const int next = 1 +
                         db.Value<int>("SELECT best_score FROM progress WHERE user = ? AND game = ?", call.User, game.GameId);
        if (map.empty())
            return MapIds::Stage(game.GameId, std::clamp(next, 1, game.Stages));
        const int stage = MapIds::StageOf(game.GameId, map, game.Stages);
        Require(stage > 0, Codes::NotFound);
        const bool open = stage <= next ||
                          (db.Value<int>("SELECT cheats FROM users WHERE id = ?", call.User) & Accounts::Stages) != 0;
        Require(open, Codes::StageLocked);
        return map;
    }
    if (!map.empty())
    {
        Require(game.HasMap(map), Codes::NotFound);
        return map;
    }
    if (game.GameId == GameIds::House)
    {
        const std::string owner = target.empty() ? call.User : target;
        Require(People::Exists(db, owner), Codes::NotFound);
        Require(Homes::MayVisitHouse(db, owner, call.User), Codes::HouseClosed);
        return MapIds::House + owner;
    }
    if (target.empty())
        return game.Maps.size() > 1 ? "" : game.DefaultMapId;
    if (game.GameId == GameIds::Creative)
    {
        Require(People::Exists(db, target), Codes::NotFound);
        Require(Homes::MayVisitPlot(db, target, call.User), Codes::PlotClosed);
        return MapIds::Plot + target;
    }
    if (game.GameId == GameIds::Survival)
    {
        Require(target == call.User, Codes::Forbidden);
        return MapIds::Camp + target;
    }
    return game.DefaultMapId;
}

/// There is only one of these places: whoever goes there meets whoever is there.
bool IsUnique(std::string_view map)
{
    return map.starts_with(MapIds::House) || map.starts_with(MapIds::Plot) || map.starts_with(MapIds::Camp);
}

/// Each of them may go to that house, plot or camp: by its owner's settings, or since `host`, who asked them, is the owner.
void RequireWelcome(Database& db, const std::string& map, const std::string& host, const Group& group)
{
    if (!IsUnique(map))
        return;
    const size_t dot = map.find('.');
    const std::string owner = map.substr(dot + 1);
    for (const Guest& guest : group.Members)
    {
        if (guest.IsBot || guest.User == owner || (host == owner && !People::IsBlocked(db, owner, guest.User)))
            continue;
        if (map.starts_with(MapIds::House))
            Require(Homes::MayVisitHouse(db, owner, guest.User), Codes::HouseClosed);
        else if (map.starts_with(MapIds::Plot))
            Require(Homes::MayVisitPlot(db, owner, guest.User), Codes::PlotClosed);
        else
            Require(!People::IsBlocked(db, owner, guest.User) &&
                        (People::AreFriends(db, owner, guest.User) || Parties::AreTogether(db, owner, guest.User)),
                    Codes::Forbidden);
    }
}

void Enter(Call& call, const Game& game, const Group& group, const std::string& map, const std::string& mode,
           const std::optional<std::string>& version = {})
{
    Require(group.People() <= game.MaxPlayers, Codes::PartyTooLarge);
    Core& core = call.Backend;
    const std::string entry = RandomText(16);
    core.Db.Run("INSERT INTO queue_entries (id, game, map, mode, leader, party, level_version, created, origin)"
                " VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
                entry, game.GameId, map, mode, call.User, group.Party, version, core.Now(), call.Client);
    for (const Guest& guest : group.Members)
    {
        core.Db.Run("INSERT INTO queue_members VALUES (?, ?, ?, ?)", guest.User, entry, guest.Platform, guest.Input);
        core.PushInHand(guest.User, EventNames::QueueStarted, MatchNews{.GameId = game.GameId});
        core.Touch(guest.User);
    }
    core.LookForMatches();
}

/// Seats for these people. In somebody's own place one stays free for the owner.
int SeatsFor(Database& db, const std::string& session, const std::string& map, const std::vector<Guest>& guests)
{
    const int free = Sessions::FreeSeats(db, session);
    if (!IsUnique(map))
        return free;
    const std::string owner = map.substr(map.find('.') + 1);
    const bool ownerHasOne = std::ranges::any_of(guests, [&](const Guest& guest) { return guest.User == owner; }) ||
                             db.Has("SELECT 1 FROM seats WHERE session = ? AND user = ? AND status != 'LEFT'", session, owner);
    return ownerHasOne ? free : free - 1;
}

/// Into a match that others began; `host` has asked the caller in.
void JoinSession(Call& call, const std::string& session, const Game& game, const Group& group, const std::string& host = {})
{
    const auto map = call.Db.Value<std::string>("SELECT map FROM sessions WHERE id = ?", session);
    RequireWelcome(call.Db, map, host, group);
    Require(SeatsFor(call.Db, session, map, group.Members) >= group.People(), Codes::SessionFull);
    for (const Guest& guest : group.Members)
        call.Backend.PushInHand(guest.User, EventNames::QueueStarted, MatchNews{.GameId = game.GameId});
    Sessions::Admit(call.Backend, session, group.Members);
    if (group.Party && group.Members.size() > 1)
        Parties::ResetReady(call.Backend, *group.Party);
}

/// Where others of the caller's party are in that game, as long as it takes newcomers: whoever left them, or came later, may follow
/// alone. To the square, or into a house, the leader takes along whoever is ready.
std::optional<std::string> PartyPlace(Call& call, const Game& game)
{
    if (game.IsSpace() && call.Db.Has("SELECT 1 FROM parties WHERE leader = ?", call.User))
        return std::nullopt;
    const std::string target = call.Text("target", 64);
    const bool elsewhere = game.GameId == GameIds::Creative && !target.empty() && target != call.User;    // On somebody's island.
    const std::string map = game.GameId == GameIds::House ? MapIds::House + (target.empty() ? call.User : target)
                            : elsewhere                   ? MapIds::Plot + target
                                                          : call.Text("mapId", 60);
    for (const auto& [session, status] : call.Db.All<std::string, std::string>(
             "SELECT s.id, s.status FROM party_members m JOIN party_members o ON o.party = m.party AND o.user != m.user"
             " JOIN seats t ON t.user = o.user AND t.status != 'LEFT' AND t.bot = 0 JOIN sessions s ON s.id = t.session"
             " WHERE m.user = ?1 AND s.status IN ('LOBBY', 'RUNNING') AND s.game = ?2 AND (?3 = '' OR s.map = ?3)"
             " AND s.id NOT IN (SELECT session FROM seats WHERE user = ?1 AND status != 'LEFT')",
             call.User, game.GameId, map))
        if ((status == "LOBBY" || game.LateJoinPolicy != "None") && Sessions::IsOpen(call.Db, session))
            return session;
    return std::nullopt;
}

// Serving the queue

struct Entry
{
    std::string Id, Game, Map, Mode, Waiting, Leader, Origin;
    std::optional<std::string> Party, Version;
    int64_t Created = 0;
    std::vector<Guest> Members;

    int People() const { return Group{Party, Members}.People(); }
};

/// All, or only that one. Who waits longest comes first.
std::vector<Entry> Entries(Database& db, const std::string& only = {})
{
    std::vector<Entry> entries;
    for (const auto& [id, game, map, mode, waiting, leader, origin, party, version, created] :
         db.All<std::string, std::string, std::string, std::string, std::string, std::string, std::string,
                std::optional<std::string>, std::optional<std::string>, int64_t>(
             "SELECT id, game, map, mode, waiting, leader, origin, party, level_version, created FROM queue_entries"
             " WHERE ?1 = '' OR id = ?1 ORDER BY created, id",
             only))
    {
        Entry entry{id, game, map, mode, waiting, leader, origin, party, version, created, {}};
        for (const auto& [user, platform, input, bot] : db.All<std::string, std::string, std::string, bool>(
                 "SELECT user, platform, input, bot_slot IS NOT NULL FROM queue_members JOIN users ON id = user WHERE entry = ?", id))
            entry.Members.push_back({user, party, platform, input, bot});
        entries.push_back(std::move(entry));
    }
    return entries;
}

void Drop(Core& core, const Entry& entry)
{
    core.Db.Run("DELETE FROM queue_entries WHERE id = ?", entry.Id);
    core.Db.Run("DELETE FROM queue_members WHERE entry = ?", entry.Id);
    if (entry.Party)
        core.TouchParty(*entry.Party);
}

void GiveUp(Core& core, const Entry& entry, std::string_view reason)
{
    Drop(core, entry);
    for (const Guest& guest : entry.Members)
    {
        core.Push(guest.User, EventNames::QueueCancelled, MatchNews{.Reason = std::string(reason)});
        core.Touch(guest.User);
    }
}

/// Tells once why it takes longer.
void Wait(Core& core, const Entry& entry, std::string_view reason)
{
    if (entry.Waiting == reason)
        return;
    core.Db.Run("UPDATE queue_entries SET waiting = ? WHERE id = ?", reason, entry.Id);
    for (const Guest& guest : entry.Members)
        core.Push(guest.User, EventNames::QueueWaiting, MatchNews{.Reason = std::string(reason)});
}

void Seat(Core& core, const std::string& session, const Entry& entry)
{
    Drop(core, entry);
    Sessions::Admit(core, session, entry.Members);
    if (entry.Party)
        Parties::ResetReady(core, *entry.Party);
}

/// A match that has room for them: with a friend in it who lets friends see where they are, or else the fullest. `loading` when it
/// isn't ready yet but soon will be.
std::optional<std::string> FindRunning(Core& core, const Game& game, const Entry& entry, bool& loading)
{
    std::optional<std::string> best;
    std::tuple bestRank(true, true, INT32_MAX);
    for (const auto& [session, status, isWithFriends] : core.Db.All<std::string, std::string, bool>(
             "SELECT id, status, EXISTS (SELECT 1 FROM seats t JOIN friends f ON f.other = t.user JOIN users u ON u.id = t.user"
             " WHERE f.user = ?4 AND session = s.id AND t.status != 'LEFT' AND presence_visibility != 'NOBODY')"
             " FROM sessions s WHERE game = ?1 AND status IN ('ALLOCATING', 'LOBBY', 'RUNNING')"
             " AND privacy = 'PUBLIC' AND (?2 = '' OR map = ?2)"
             " AND level_version IS ?3",
             game.GameId, entry.Map, entry.Version, entry.Leader))
    {
        const int free = Sessions::FreeSeats(core.Db, session);
        const bool open = status != "RUNNING" || game.LateJoinPolicy != "None";
        const std::tuple rank(!isWithFriends, status == "ALLOCATING", free);
        if (!open || free < entry.People() || rank >= bestRank)
            continue;
        best = session;
        bestRank = rank;
    }
    loading = std::get<1>(bestRank);
    return best;
}

/// Servers that were started for the same people, or from the same address, and that nobody has entered. Once few servers are left,
/// all of that address.
bool HasTooManyRooms(Database& db, const Entry& entry)
{
    if (Matchmaking::AreServersFew(db) &&
        db.Value<int>("SELECT COUNT(*) FROM workers w JOIN sessions s ON s.id = w.session WHERE origin = ?", entry.Origin) >= FewServers)
        return true;
    const auto [ofAddress, ofUser] = *db.One<int, int>(
        "SELECT COUNT(*), IFNULL(SUM(EXISTS (SELECT 1 FROM seats WHERE seats.session = s.id AND user = ?2)), 0)"
        " FROM workers w JOIN sessions s ON s.id = w.session WHERE (origin = ?1 OR EXISTS (SELECT 1 FROM seats"
        " WHERE seats.session = s.id AND user = ?2)) AND NOT EXISTS (SELECT 1 FROM seats WHERE seats.session = s.id AND came = 1)",
        entry.Origin, entry.Leader);
    return ofAddress >= MostEmptyRooms || ofUser >= MostEmptyRoomsOfOne;
}

std::vector<Guest> IdleBots(Core& core, int most, int lastSlot = INT32_MAX)
{
    std::vector<Guest> bots;
    for (const auto& bot :
         core.Db.All<std::string>("SELECT id FROM users WHERE bot_slot IS NOT NULL AND id NOT IN (SELECT user"
                                  " FROM party_members) AND id NOT IN (SELECT user FROM queue_members)"
                                  " AND id NOT IN (SELECT user FROM seats WHERE status != 'LEFT') AND bot_slot <= ? ORDER BY bot_slot",
                                  lastSlot))
        if (static_cast<int>(bots.size()) < most && core.IsOnline(bot))
            bots.push_back({bot, {}, "bot", "none", true});
    return bots;
}

/// Standby bots that make a match livelier. Where teams play, both shall be of the same size.
std::vector<Guest> Company(Core& core, const Game& game, int seated)
{
    int most = std::max(0, game.BotsTo - seated);
    if (game.HasTeams())
        most += (seated + most) % 2;
    std::vector<Guest> bots = IdleBots(core, most, core.UsualBots);
    if (const size_t players = static_cast<size_t>(seated) + bots.size(); game.HasTeams() && players % 2 != 0 && !bots.empty())
        bots.pop_back();
    return bots;
}

std::string RoomCode(Database& db)
{
    std::string code = RandomText(5, CodeLetters);
    while (db.Has("SELECT 1 FROM sessions WHERE room_code = ?", code))
        code = RandomText(5, CodeLetters);
    return code;
}

/// A new match for these entries, the first of which decides.
void Begin(Core& core, const Game& game, const std::vector<const Entry*>& entries)
{
    const Entry& first = *entries.front();
    int seated = 0;
    std::string map;
    for (const Entry* entry : entries)
    {
        seated += static_cast<int>(entry->Members.size());
        map = map.empty() ? entry->Map : map;
    }
    const bool isPrivate = first.Mode == "PRIVATE";
    std::vector<Guest> bots = IdleBots(core, game.MinPlayers - seated);
    if (const int missing = game.MinPlayers - seated - static_cast<int>(bots.size()); missing > 0)
    {
        core.MissingBots = std::max(core.MissingBots, missing);
        if (core.Now() - first.Created > BotPatience)
            Parties::GiveBotsBack(core, missing);
        return Wait(core, first, "bots_busy");
    }
    // More than that only for company's sake, and not while somebody else can't begin for lack of them.
    if (!isPrivate && core.MissingBots == 0)
        if (std::vector<Guest> company = Company(core, game, seated); company.size() > bots.size())
            bots = std::move(company);
    const auto worker = Workers::FindIdle(core, game);
    if (!worker || HasTooManyRooms(core.Db, first))
        return Wait(core, first, "no_server");

    if (map.empty())
        map = game.Maps[static_cast<size_t>(RandomBelow(game.Maps.size()))].MapId;
    const std::string session = RandomText(16);
    const std::optional<std::string> code = isPrivate ? std::optional(RoomCode(core.Db)) : std::nullopt;
    core.Db.Run("INSERT INTO sessions (id, game, map, privacy, room_code, status, level_version, capacity, created, origin)"
                " VALUES (?, ?, ?, ?, ?, 'ALLOCATING', ?, ?, ?, ?)",
                session, game.GameId, map, isPrivate ? "PRIVATE" : "PUBLIC", code, first.Version, game.MaxPlayers, core.Now(),
                first.Origin);
    if (code)
        LogLine(LogLevel::Info, "Room " + *code + ": " + map);
    for (const Entry* entry : entries)
        Seat(core, session, *entry);
    for (const Guest& bot : bots)
        core.Push(bot.User, EventNames::QueueStarted, MatchNews{.GameId = game.GameId});
    Sessions::Admit(core, session, bots);
    Workers::Assign(core, session, *worker);
}

/// Finds the entry a match, if there is one now. Others may come along: they are then served too.
void ServeEntry(Core& core, const Entry& entry, const std::vector<Entry>& all, std::set<std::string>& served)
{
    const Game& game = *core.Content.FindGame(entry.Game);
    // Waiting wouldn't help.
    if (core.Now() - entry.Created > ServerPatience && !Workers::AnyKnows(core, game))
        return GiveUp(core, entry, "no_server");
    if (IsUnique(entry.Map))
    {
        const auto there = core.Db.One<std::string, std::string>(
            "SELECT id, status FROM sessions WHERE map = ? AND status != 'CLOSED'", entry.Map);
        if (there && std::get<1>(*there) != "ALLOCATING" && SeatsFor(core.Db, std::get<0>(*there), entry.Map, entry.Members) >= entry.People())
            Seat(core, std::get<0>(*there), entry);
        if (!there)
            Begin(core, game, {&entry});
        return;
    }
    if (entry.Mode == "PRIVATE")
        return Begin(core, game, {&entry});

    bool loading = false;
    if (const auto running = FindRunning(core, game, entry, loading))
    {
        if (!loading)
            Seat(core, *running, entry);
        return;
    }

    // The first to come waits a moment for company, unless the match is full at once.
    std::vector<const Entry*> together;
    std::string map = entry.Map;
    int people = 0;
    for (const Entry& other : all)
    {
        const bool fits = other.Game == entry.Game && other.Mode == "QUICK" && other.Version == entry.Version &&
                          !served.contains(other.Id) && (other.Map.empty() || map.empty() || other.Map == map) &&
                          people + other.People() <= game.MaxPlayers;
        if (!fits)
            continue;
        people += other.People();
        map = map.empty() ? other.Map : map;
        together.push_back(&other);
    }
    if (people < game.MaxPlayers && core.Now() - entry.Created < static_cast<int64_t>(game.GatherSeconds * Second))
        return;
    Begin(core, game, together);
    for (const Entry* one : together)
        if (!core.Db.Has("SELECT 1 FROM queue_entries WHERE id = ?", one->Id))
            served.insert(one->Id);
}

}

void Matchmaking::Serve(Core& core)
{
    core.MissingBots = 0;
    std::vector<Entry> entries = Entries(core.Db);
    // Whoever is cut off for a moment keeps the place, but a match with an absent player would make the others wait.
    const auto before = std::exchange(core.QueueAbsences, {});
    std::erase_if(entries,
                  [&](const Entry& entry)
                  {
                      if (std::all_of(entry.Members.begin(), entry.Members.end(),
                                      [&](const Guest& guest) { return core.IsOnline(guest.User); }))
                          return false;
                      const auto known = before.find(entry.Id);
                      const int64_t since = known == before.end() ? core.Now() : known->second;
                      if (core.Now() - since < AbsenceLimit)
                          core.QueueAbsences[entry.Id] = since;
                      else
                          GiveUp(core, entry, "timeout");
                      return true;
                  });
    std::set<std::string> served;
    for (const Entry& entry : entries)
        if (!served.contains(entry.Id))
        {
            ServeEntry(core, entry, entries, served);
            served.insert(entry.Id);
        }
}

void Matchmaking::Tick(Core& core)
{
    for (const auto& leader :
         core.Db.All<std::string>("SELECT leader FROM queue_entries WHERE created < ?", core.Now() - QueueLife))
        CancelFor(core, leader, "timeout");
    if (core.Db.Has("SELECT 1 FROM queue_entries"))
        core.LookForMatches();
    else
        core.MissingBots = 0;
}

void Matchmaking::CancelFor(Core& core, const std::string& user, std::string_view reason)
{
    const auto id = core.Db.One<std::string>("SELECT entry FROM queue_members WHERE user = ?", user);
    if (!id)
        return;
    for (const Entry& entry : Entries(core.Db, *id))
        GiveUp(core, entry, reason);
}

bool Matchmaking::AreServersFew(Database& db)
{
    return MostWorkers - db.Value<int>("SELECT COUNT(*) FROM workers WHERE session IS NOT NULL") <= FewServers;
}

int Matchmaking::BotsWanted(Core& core)
{
    int online = 0, lastInUse = 0;
    for (const auto& [bot, slot, inUse] : core.Db.All<std::string, int, bool>(
             "SELECT id, bot_slot, id IN (SELECT user FROM party_members) OR id IN (SELECT user FROM seats WHERE status != 'LEFT')"
             " FROM users WHERE bot_slot IS NOT NULL ORDER BY bot_slot"))
    {
        online += core.IsOnline(bot);
        lastInUse = inUse ? slot : lastInUse;
    }
    return std::min(std::max(lastInUse, core.MissingBots > 0 ? online + core.MissingBots : 0), Accounts::BotSlots);
}

bool Matchmaking::IsIdle(Core& core, const std::string& bot)
{
    const std::vector<Guest> idle = IdleBots(core, INT32_MAX);
    return std::any_of(idle.begin(), idle.end(), [&](const Guest& guest) { return guest.User == bot; });
}

void Matchmaking::SendBot(Core& core, const std::string& bot, const std::string& map)
{
    const auto session = core.Db.One<std::string>("SELECT id FROM sessions WHERE map = ? AND status != 'CLOSED'", map);
    if (session && IsIdle(core, bot))
        Sessions::Admit(core, *session, {{bot, {}, "bot", "none", true}});
}

void Matchmaking::PlayLevel(Call& call, const std::string& map, const std::string& version, const std::string& mode)
{
    const Game& game = NeedGame(call, GameIds::Parkour, call.Int("protocolVersion"));
    const Group group = Gather(call, game);
    Enter(call, game, group, map, mode, version);
}

GamesResponse Matchmaking::Games(Call& call)
{
    std::map<std::string, int> online;
    for (const auto& [game, count] : call.Db.All<std::string, int>(
             "SELECT game, COUNT(*) FROM seats JOIN sessions ON id = session"
             " WHERE seats.status != 'LEFT' AND bot = 0 AND sessions.status != 'CLOSED' GROUP BY game"))
        online[game] = count;
    std::map<std::string, std::vector<std::string>> friends;
    for (const auto& user : call.Db.All<std::string>("SELECT other FROM friends WHERE user = ?", call.User))
    {
        // Who looks at the results plays no more: "join them" would lead nowhere.
        const PresenceDto presence = People::PresenceFor(call.Backend, user, call.User);
        if (const auto seat = presence.GameId.empty() ? std::nullopt : Sessions::SeatOf(call.Db, user); seat && seat->Status != "ENDING")
            friends[presence.GameId].push_back(user);
    }

    const bool hasServers = call.Db.Has("SELECT 1 FROM workers");
    GamesResponse answer;
    for (const Game& game : call.Backend.Content.Games)
    {
        std::vector<MapDto> maps;
        for (const MapInfo& map : game.Maps)
            maps.push_back({.MapId = map.MapId, .ContentVersion = game.ContentVersion, .Name = map.Name});
        answer.Games.push_back({.GameId = game.GameId,
                                .Status = game.Status,
                                .Playable = game.Playable && (!hasServers || Workers::AnyKnows(call.Backend, game)),
                                .ProtocolVersion = game.ProtocolVersion,
                                .ContentVersion = game.ContentVersion,
                                .DefaultMapId = game.DefaultMapId,
                                .Maps = std::move(maps),
                                .MinPlayers = game.MinPlayers,
                                .MaxPlayers = game.MaxPlayers,
                                .PartyLimit = game.MaxPlayers,
                                .SupportedPlatforms = {"android", "desktop"},
                                .InputProfile = "any",
                                .LateJoinPolicy = game.LateJoinPolicy,
                                .Card = game.Card,
                                .PlayersOnline = online[game.GameId],
                                .FriendsPlaying = std::move(friends[game.GameId])});
    }
    return answer;
}

QueueStatusDto Matchmaking::Queue(Call& call)
{
    const Game& game = NeedGame(call, call.NeedText("gameId", 40), call.Int("protocolVersion"));
    const std::string mode = call.HasMember("mode") ? call.OneOf("mode", {"QUICK", "PRIVATE"}) : "QUICK";
    if (const auto place = PartyPlace(call, game))
    {
        JoinSession(call, *place, game, OnlyCaller(call));
        return Status(call);
    }
    const Group group = Gather(call, game);
    const std::string map = MapFor(call, game);
    RequireWelcome(call.Db, map, call.User, group);
    // A full place stays full; one whose door is just closing opens anew in a moment.
    for (const auto& there : call.Db.All<std::string>("SELECT id FROM sessions WHERE map = ? AND status IN ('LOBBY', 'RUNNING')"
                                                      " AND status != 'CLOSED' AND no_late_join = 0", IsUnique(map) ? map : ""))
        Require(SeatsFor(call.Db, there, map, group.Members) >= group.People(), Codes::SessionFull);
    Enter(call, game, group, map, mode);
    return Status(call);
}

OkResponse Matchmaking::Cancel(Call& call)
{
    CancelFor(call.Backend, call.User, "cancelled");
    return Ok;
}

QueueStatusDto Matchmaking::Status(Call& call)
{
    QueueStatusDto status{.State = "IDLE"};
    if (const auto entry = call.Db.One<std::string, std::string, std::string, int64_t>(
            "SELECT id, game, mode, created FROM queue_entries JOIN queue_members ON entry = id WHERE user = ?", call.User))
    {
        const auto& [id, game, mode, created] = *entry;
        status = {.State = "QUEUED", .EntryId = id, .GameId = game, .Mode = mode, .ExpiresAt = TimeOf(created + QueueLife)};
    }
    status.Session = Sessions::Current(call).Session;
    // A client that waits for this match must not take itself for forgotten.
    if (status.Session && status.State == "IDLE" && status.Session->Status == "ALLOCATING")
        status.State = "MATCHED";
    return status;
}

SessionFound Matchmaking::JoinRoom(Call& call)
{
    Require(call.Backend.AddressRoomCodes.Allows(call.Client) && call.Backend.RoomCodes.Allows(call.User), Codes::RateLimited);
    const std::string code = ToUpperAscii(call.NeedText("roomCode", 6));
    const auto room = call.Db.One<std::string, std::string>(
        "SELECT id, game FROM sessions WHERE room_code = ? AND status != 'CLOSED'", code);
    Require(room.has_value(), Codes::NotFound);
    const auto& [session, id] = *room;
    const Game& game = NeedGame(call, id, JsonView(call.Body)["protocolVersions"][id].Int(-1));
    JoinSession(call, session, game, Gather(call, game));
    return {session};
}

SessionFound Matchmaking::JoinPost(Call& call)
{
    const int64_t post = ParseNumber<int64_t>(call.Ids[0]).value_or(0);
    Require(Feed::MaySee(call.Db, post, call.User), Codes::NotFound);
    const auto invite = call.Db.One<std::string, std::string, std::string>(
        "SELECT session, game, author FROM posts WHERE id = ? AND kind = 'INVITE'", post);
    Require(invite.has_value(), Codes::NotFound);
    Require(Sessions::IsOpen(call.Db, std::get<0>(*invite)), Codes::SessionClosed);
    const auto& [session, id, host] = *invite;
    const Game& game = NeedGame(call, id, JsonView(call.Body)["protocolVersions"][id].Int(-1));
    JoinSession(call, session, game, Gather(call, game), host);
    return {session};
}

}
