#include "backend/Survival.h"

#include "backend/People.h"
#include "backend/Shop.h"
#include "platform/logic/MapIds.h"

namespace Zuvo::Backend
{

namespace MapIds = Platform::Logic::MapIds;

namespace
{

constexpr int Nights = 99, CampLevels = 6;
constexpr std::string_view OwnMembers[] = {"completions", "difficulty",
                                           "owner"};    ///< Keys of the camp's document, kept by the backend.

struct StoredCamp
{
    JsonObject Document;
    int Completions = 0, Difficulty = 0;

    int Night() const { return Document.contains("night") ? JsonView(Document.at("night")).Int() : 0; }
    bool IsComplete() const { return Night() >= Nights; }
};

StoredCamp Load(Database& db, const std::string& owner)
{
    const auto row = db.One<std::string, int, int>("SELECT document, completions, difficulty FROM camps WHERE user = ?", owner);
    if (!row)
        return {};
    return {ParseJson(std::get<0>(*row)).as_object(), std::get<1>(*row), std::get<2>(*row)};
}

void Store(Database& db, const std::string& owner, const StoredCamp& camp)
{
    db.Run("INSERT OR REPLACE INTO camps VALUES (?, ?, ?, ?)", owner, WriteJson(camp.Document), camp.Completions,
           camp.Difficulty);
}

int LevelWith(const SurvivalClass& one, int a, int b)
{
    const auto reached = [&](const std::array<int, 2>& needs) { return a >= needs[0] && b >= needs[1]; };
    return !reached(one.Needs[0]) ? 1 : !reached(one.Needs[1]) ? 2 : 3;
}

int GemsOf(Database& db, const std::string& user) { return db.Value<int>("SELECT gems FROM users WHERE id = ?", user); }

}

int Survival::DifficultyOf(Database& db, const std::string& user)
{
    return std::clamp(db.Value<int>("SELECT difficulty FROM camps WHERE user = ?", user), 0, 2);
}

std::optional<RedeemedKit> Survival::KitOf(Core& core, const std::string& user)
{
    const auto row = core.Db.One<std::string, int>(
        "SELECT key, level FROM classes JOIN users ON id = user AND class_picked = key WHERE user = ?", user);
    const SurvivalClass* picked = row ? core.Content.FindClass(std::get<0>(*row)) : nullptr;
    return picked ? std::optional(RedeemedKit{.ClassId = picked->Id, .Level = std::get<1>(*row)}) : std::nullopt;
}

std::optional<ClassProgressDto> Survival::AddDeeds(Core& core, const std::string& user, int classId, int a, int b)
{
    const auto& classes = core.Content.Classes;
    const auto played = std::find_if(classes.begin(), classes.end(),
                                     [classId](const SurvivalClass& one) { return one.Id == classId; });
    if (played == classes.end())
        return std::nullopt;
    const auto row = core.Db.One<int, int, int>("SELECT level, deed_a, deed_b FROM classes WHERE user = ? AND key = ?", user,
                                                played->Key);
    if (!row)
        return std::nullopt;
    const auto [before, oldA, oldB] = *row;
    const int newA = oldA + std::clamp(a, 0, 100000), newB = oldB + std::clamp(b, 0, 100000);
    const int level = std::max(before, LevelWith(*played, newA, newB));
    core.Db.Run("UPDATE classes SET level = ?, deed_a = ?, deed_b = ? WHERE user = ? AND key = ?", level, newA, newB, user,
                played->Key);
    return ClassProgressDto{.Key = played->Key, .Level = level, .LevelBefore = before, .Deeds = {newA, newB}};
}

JsonObject Survival::CampFor(Core& core, const std::string& owner)
{
    StoredCamp camp = Load(core.Db, owner);
    if (camp.IsComplete())
    {
        // The mission was done: the next night begins a new camp.
        camp.Document.clear();
        Store(core.Db, owner, camp);
    }
    JsonObject document = camp.Document;
    document["completions"] = camp.Completions;
    document["difficulty"] = camp.Difficulty;
    document["owner"] = JsonObject{{"displayName", People::NameOf(core.Db, owner)}};
    return document;
}

void Survival::SaveCamp(Core& core, const std::string& owner, JsonObject document)
{
    for (const std::string_view member : OwnMembers)
        if (const auto found = document.find(member); found != document.end())
            document.stable_erase(found);
    StoredCamp camp = Load(core.Db, owner);
    const bool wasComplete = camp.IsComplete();
    camp.Document = std::move(document);
    camp.Completions += !wasComplete && camp.IsComplete();
    Store(core.Db, owner, camp);
}

CampSummaryDto Survival::CampSummary(Call& call)
{
    const StoredCamp camp = Load(call.Db, call.User);
    const Json document(camp.Document);
    return {.Night = camp.Night(),
            .Level = JsonView(document)["level"].Int(1),
            .Completions = camp.Completions,
            .Complete = camp.IsComplete(),
            .MaxNights = Nights,
            .MaxLevel = CampLevels,
            .Difficulty = camp.Difficulty};
}

CampDifficultyDto Survival::SetDifficulty(Call& call)
{
    const int difficulty = call.Int("difficulty", -1);
    if (difficulty < 0 || difficulty > 2)
        RefuseField("difficulty");
    StoredCamp camp = Load(call.Db, call.User);
    const bool restart = call.Bool("restart");
    if (call.Db.Has("SELECT 1 FROM open_sessions WHERE map = ?", MapIds::Camp + call.User))
        Refuse(Codes::Conflict, {{"reason", "camp_in_use"}});
    if (camp.IsComplete() || restart)
        camp.Document.clear();
    else if (camp.Night() > 0)
        Refuse(Codes::Conflict, {{"reason", "run_started"}, {"night", camp.Night()}});
    camp.Difficulty = difficulty;
    Store(call.Db, call.User, camp);
    return {.Difficulty = difficulty, .Night = camp.Night(), .Restarted = restart};
}

ClassListDto Survival::Classes(Call& call)
{
    ClassListDto list{.Gems = GemsOf(call.Db, call.User),
                      .Picked = call.Db.Value<std::string>("SELECT class_picked FROM users WHERE id = ?", call.User)};
    for (const SurvivalClass& one : call.Backend.Content.Classes)
    {
        const auto row = call.Db.One<int, int, int>("SELECT level, deed_a, deed_b FROM classes WHERE user = ? AND key = ?",
                                                    call.User, one.Key);
        const auto [level, a, b] = row.value_or(std::tuple(0, 0, 0));
        const auto& next = one.Needs[static_cast<size_t>(std::clamp(level, 1, 2)) - 1];
        list.Classes.push_back({.Id = one.Id,
                                .Key = one.Key,
                                .Price = one.Price,
                                .Owned = row.has_value(),
                                .Level = level,
                                .Deeds = {a, b},
                                .DeedKeys = {one.DeedKeys.begin(), one.DeedKeys.end()},
                                .Next = {next.begin(), next.end()}});
    }
    return list;
}

ClassPurchaseDto Survival::BuyClass(Call& call)
{
    return Shop::Once(call, [&]() -> ClassPurchaseDto
    {
        const SurvivalClass* one = call.Backend.Content.FindClass(call.NeedText("classKey", 40));
        Require(one, Codes::NotFound);
        Require(!call.Db.Has("SELECT 1 FROM classes WHERE user = ? AND key = ?", call.User, one->Key), Codes::AlreadyOwned);
        const bool paid = call.Db.Run("UPDATE users SET gems = gems - ?1 WHERE id = ?2 AND gems >= ?1", one->Price, call.User) > 0;
        Require(paid, Codes::InsufficientGems);
        call.Db.Run("INSERT INTO classes (user, key) VALUES (?, ?)", call.User, one->Key);
        return {.Key = one->Key, .Gems = GemsOf(call.Db, call.User)};
    });
}

ClassPickDto Survival::PickClass(Call& call)
{
    if (!call.HasMember("classKey"))
    {
        call.Db.Run("UPDATE users SET class_picked = NULL WHERE id = ?", call.User);
        return {};
    }
    const std::string key = call.Text("classKey", 40);
    Require(call.Db.Has("SELECT 1 FROM classes WHERE user = ? AND key = ?", call.User, key), Codes::NotOwned);
    call.Db.Run("UPDATE users SET class_picked = ? WHERE id = ?", key, call.User);
    return {key};
}

}
