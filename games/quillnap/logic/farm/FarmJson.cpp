/*
 * Turns a farm into JSON and back. The EachField overloads list the members of each record once,
 * and both directions walk that list with their own callback, so a member added there is written
 * and read alike. Reading doesn't stop at a wrong kind: it leaves a failing value or sets a
 * Malformed flag, and FarmRules::Validate judges the filled farm afterwards. Read checks the keys
 * first, then fills, validates and upgrades.
 */
#include "games/quillnap/logic/farm/FarmJson.h"

#include <limits>

#include "games/quillnap/logic/farm/FarmRules.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace
{

using boost::json::array;
using boost::json::object;
using boost::json::value;

// The members of each object with their keys, in the order in which they are written. Members that may be of a wrong kind without
// failing a limit name the flag that then says so.

template <typename Farm, typename Call>
void EachField(Farm& farm, const Call& field)
    requires std::same_as<std::remove_const_t<Farm>, FarmState>
{
    field("v", farm.V);
    field("money", farm.Money);
    field("speed", farm.Speed);
    field("treadmill", farm.Treadmill);
    field("trails", farm.Trails);
    field("pen", farm.Pen);
    field("incubators", farm.Incubators);
    field("lock", farm.Lock);
    field("traps", farm.Traps);
    field("rebirths", farm.Rebirths);
    field("bestBiome", farm.BestBiome);
    field("nextPetId", farm.NextPetId);
    field("pets", farm.Pets, farm.PetsMalformed);
    field("eggs", farm.Eggs, farm.EggsMalformed);
    field("index", farm.Index, farm.IndexMalformed);
    field("items", farm.Items, farm.ItemsMalformed);
    field("sakura", farm.Sakura, farm.SakuraMalformed);
    field("mastery", farm.Mastery);
    field("lostParts", farm.LostParts);
    field("blaster", farm.Blaster, farm.BlasterMalformed);
    field("chompy", farm.Chompy);
    field("labPity", farm.LabPity);
    field("mechPoints", farm.MechPoints);
    field("owed", farm.Owed, farm.OwedMalformed);
    field("forest", farm.Forest, farm.ForestMalformed);
    field("tree", farm.Tree);
    field("net", farm.Net, farm.NetMalformed);
    field("lute", farm.Lute, farm.LuteMalformed);
    field("mushrooms", farm.Mushrooms, farm.MushroomsMalformed);
    field("mounts", farm.Mounts, farm.MountsMalformed);
    field("echo", farm.Echo);
    field("stats", farm.Stats, farm.StatsMalformed);
}

// The constraint ignores const, so the same list serves a const pet being written and a mutable
// one being read.
template <typename Pet, typename Call>
void EachField(Pet& pet, const Call& field)
    requires std::same_as<std::remove_const_t<Pet>, PetRecord>
{
    field("id", pet.Id);
    field("s", pet.S);
    field("b", pet.B);
    field("m", pet.M);
    field("z", pet.Z);
    field("st", pet.St);
    field("eq", pet.Eq, pet.Malformed);
}

// Both flags of an egg share one Malformed, which is why reading a flag must not clear it.
template <typename Egg, typename Call>
void EachField(Egg& egg, const Call& field)
    requires std::same_as<std::remove_const_t<Egg>, EggRecord>
{
    field("slot", egg.Slot);
    field("s", egg.S);
    field("b", egg.B);
    field("ready", egg.Ready);
    field("k", egg.K);
    field("inf", egg.Inf, egg.Malformed);
    field("lum", egg.Lum, egg.Malformed);
}

// Keys and counters come from the table in FarmRules, so an item added there is saved without a
// change here.
template <typename Items, typename Call>
void EachField(Items& items, const Call& field)
    requires std::same_as<std::remove_const_t<Items>, FarmItems>
{
    for (const FarmRules::ItemKey& key : FarmRules::ItemKeys)
        field(key.Name, items.*key.Counter);
}

template <typename Stats, typename Call>
void EachField(Stats& stats, const Call& field)
    requires std::same_as<std::remove_const_t<Stats>, FarmStats>
{
    for (const FarmRules::StatKey& key : FarmRules::StatsKeys)
        field(key.Name, stats.*key.Counter);
}

// Declared early because WriteValue and WriteRecord call each other for nested records.
template <typename Record>
object WriteRecord(const Record& record);

value WriteValue(double number) { return number; }
value WriteValue(int number) { return number; }
value WriteValue(int64_t number) { return number; }
value WriteValue(bool flag) { return flag; }
value WriteValue(const std::string& text) { return value(text); }
template <typename Record>
value WriteValue(const Record& record)
{
    return WriteRecord(record);
}
// For a list this overload is more specialised than the one for records, so it is the one chosen.
template <typename One>
value WriteValue(const std::vector<One>& list)
{
    array written;
    for (const One& one : list)
        written.push_back(WriteValue(one));
    return written;
}

template <typename Record>
object WriteRecord(const Record& record)
{
    object written;
    // The unnamed pack swallows the Malformed flag that some fields pass along, so flags never
    // reach the save.
    EachField(record, [&](std::string_view key, const auto& member, const auto&...) { written.emplace(key, WriteValue(member)); });
    return written;
}

double Number(const value& from)
{
    // NaN stands for a missing number, as it compares false with every limit.
    return from.is_number() ? from.to_number<double>() : std::numeric_limits<double>::quiet_NaN();
}

template <typename Record>
bool ReadRecord(const value& from, Record& record);

// A wrong kind gives a value that fails every limit.
void ReadValue(const value& from, double& number) { number = Number(from); }
void ReadValue(const value& from, int& number) { number = FarmRules::Whole(Number(from)); }
void ReadValue(const value& from, int64_t& number) { number = FarmRules::WholeLong(Number(from)); }
void ReadValue(const value& from, std::string& text) { text = from.is_string() ? std::string(from.get_string()) : std::string(); }

// Where there is no such value, `malformed` is set.
void ReadValue(const value& from, bool& flag, bool& malformed)
{
    // A value of the wrong kind reads as false, with the flag below telling it from a real false.
    flag = from.is_bool() && from.get_bool();
    // The old value is kept in the test, so a good `lum` can't hide a bad `inf` read before it.
    malformed = malformed || !from.is_bool();
}
template <typename Record>
void ReadValue(const value& from, Record& record, bool& malformed)
{
    malformed = !ReadRecord(from, record);
}
template <typename One>
void ReadValue(const value& from, std::vector<One>& list, bool& malformed)
{
    // Something other than an array leaves the list as it was and sets the flag.
    malformed = !from.is_array();
    if (malformed)
        return;
    for (const value& one : from.get_array())
        if constexpr (requires(One record) { record.Malformed; })
        {
            // A bad element still takes its place in the list. The number 5 among the pets becomes
            // a default pet with Malformed set, so Validate can see it.
            One& record = list.emplace_back();
            // ReadRecord has to run first: it may set Malformed through a member, and the right
            // side then keeps that result.
            record.Malformed = !ReadRecord(one, record) || record.Malformed;
        }
        else
            ReadValue(one, list.emplace_back());
}

/// Members that the save lacks keep their value: its version didn't know them. False for anything but an object.
template <typename Record>
bool ReadRecord(const value& from, Record& record)
{
    const object* const members = from.if_object();
    if (members)
        EachField(record, [&](std::string_view key, auto&... member) {
            // A flag belonging to an absent key isn't touched either, so leaving a member out
            // doesn't make the record malformed here.
            if (const value* const found = members->if_contains(key))
                ReadValue(*found, member...);
        });
    return members != nullptr;
}

FarmRules::KeysFound::List KeysOf(const object& from)
{
    FarmRules::KeysFound::List keys;
    for (const auto& member : from)
        keys.push_back(member.key());
    return keys;
}

/// The keys of those elements that are objects.
std::vector<FarmRules::KeysFound::List> KeysOfObjects(const value* list)
{
    // A missing list and one without objects both give an empty result; elements of another kind
    // are left to ReadValue, which marks or spoils them.
    std::vector<FarmRules::KeysFound::List> keys;
    if (list && list->is_array())
        for (const value& one : list->get_array())
            if (one.is_object())
                keys.push_back(KeysOf(one.get_object()));
    return keys;
}

std::optional<FarmRules::KeysFound::List> KeysOfObject(const value* from)
{
    // Empty optional and empty list differ: the first means there is no such object, the second an
    // object without keys.
    return from && from->is_object() ? std::optional(KeysOf(from->get_object())) : std::nullopt;
}

FarmRules::KeysFound KeysOfSave(const object& save)
{
    return {KeysOf(save), KeysOfObjects(save.if_contains("pets")), KeysOfObjects(save.if_contains("eggs")),
            KeysOfObject(save.if_contains("stats")), KeysOfObject(save.if_contains("items")),
            KeysOfObjects(save.if_contains("mounts"))};
}

double VersionNumber(const value& save)
{
    const object* const members = save.if_object();
    const value* const version = members ? members->if_contains("v") : nullptr;
    // A save that isn't an object or has no version gives NaN, the same as a version of the wrong
    // kind.
    return version ? Number(*version) : std::numeric_limits<double>::quiet_NaN();
}

}

object FarmJson::Write(const FarmState& farm)
{
    object written = WriteRecord(farm);
    // The members are written under today's keys, so a version that FarmRules knows is replaced by
    // the current one. Any other keeps the number that WriteRecord put there.
    if (FarmRules::Known(farm.V))
        written["v"] = FarmRules::Version;
    return written;
}

FarmJson::Reading FarmJson::Read(const value& save)
{
    if (!save.is_object())
        return {std::nullopt, "json"};
    // Keys must be checked on the JSON itself. Once the farm is filled, an absent member looks
    // like one that holds its default, and an unexpected key has left no trace.
    if (const auto fault = FarmRules::CheckKeys(FarmRules::VersionOfKeys(VersionNumber(save)), KeysOfSave(save.get_object())); !fault.empty())
        return {std::nullopt, std::string(fault)};

    FarmState farm;
    // The result can be ignored, as the save was found to be an object above.
    ReadRecord(save, farm);
    // Validation sees the values as they were saved, so it has to come before Upgrade changes the
    // farm. A fault's text is returned in place of a farm.
    if (const std::string_view fault = FarmRules::Validate(farm); !fault.empty())
        return {std::nullopt, std::string(fault)};
    FarmRules::Upgrade(farm);
    return {std::move(farm), {}};
}

int FarmJson::VersionOf(const value& save)
{
    const int version = FarmRules::Whole(VersionNumber(save));
    // Callers get -1 instead of the NotWhole marker. This looks at the version alone and says
    // nothing about whether Read would accept the save.
    return version == FarmRules::NotWhole ? -1 : version;
}

}
