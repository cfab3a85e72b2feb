#include "platform/audio/bank/SoundBank.h"

#include <future>
#include <set>
#include <stdexcept>
#include <unordered_map>

#include <boost/asio/post.hpp>
#include <boost/asio/use_future.hpp>

#include "engine/world/Tasks.h"
#include "platform/audio/bank/Notation.h"
#include "platform/core/Log.h"

namespace Zuvo::Platform::SoundBank
{

namespace
{

// The main thread's.
std::unordered_map<std::string, SoundClipPtr> Clips;
std::unordered_map<std::string, std::future<Sound>> Pending;

SoundClipPtr Keep(const std::string& id, Sound sound)
{
    return Clips[id] = Synth::ToClip("zuvo-" + id, std::move(sound));
}

struct Family
{
    int Place;
    std::span<const Recipe> Effects;

    bool operator<(const Family& other) const
    {
        return std::pair(Place, Effects.front().Id) < std::pair(other.Place, other.Effects.front().Id);
    }
};

/// Made by the first who registers: files load in no fixed order.
std::set<Family>& Families()
{
    static std::set<Family> families;
    return families;
}

bool Cut(std::string_view& name, std::string_view ending)
{
    const bool found = name.ends_with(ending);
    if (found)
        name.remove_suffix(ending.size());
    return found;
}

}

bool Register(std::span<const Recipe> effects, int place)
{
    return Families().insert({place, effects}).second;
}

SoundClipPtr Clip(const std::string& id)
{
    if (const auto clip = Clips.find(id); clip != Clips.end())
        return clip->second;
    const auto [task, isNew] = Pending.try_emplace(id);
    if (isNew)
        task->second = boost::asio::post(ThreadExecutor(), boost::asio::use_future([id] { return Render(id); }));
    if (task->second.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return nullptr;

    std::future<Sound> done = std::move(task->second);
    Pending.erase(task);
    try
    {
        return Keep(id, done.get());
    }
    catch (const std::exception& failure)
    {
        Log::Warn("[audio] " + id + " failed: " + failure.what());
        return nullptr;
    }
}

bool IsBeingMade(const std::string& id)
{
    return Pending.contains(id);
}

SoundClipPtr ClipNow(const std::string& id)
{
    if (const auto clip = Clips.find(id); clip != Clips.end())
        return clip->second;
    Pending.erase(id);
    return Keep(id, Render(id));
}

void Release(const std::string& id)
{
    Pending.erase(id);
    Clips.erase(id);
}

Sound Render(std::string_view id)
{
    if (id.starts_with("amb."))
        return Ambience(id.substr(4));
    if (!id.starts_with("song."))
        return Effect(id);
    std::string_view name = id.substr(5);
    const MusicLayer layer = Cut(name, ".tense")   ? MusicLayer::Tense
                             : Cut(name, ".chase") ? MusicLayer::Chase
                             : Cut(name, ".raid")  ? MusicLayer::Raid
                                                   : MusicLayer::Calm;
    return Music::Render(SongOf(name), layer);
}

std::string LayerOf(std::string_view songId, MusicLayer layer)
{
    const char* const ending = layer == MusicLayer::Calm    ? ""
                               : layer == MusicLayer::Tense ? ".tense"
                               : layer == MusicLayer::Raid  ? ".raid"
                                                            : ".chase";
    return std::string(songId) + ending;
}

Sound Effect(std::string_view id)
{
    for (const Family& family : Families())
        for (const Recipe& recipe : family.Effects)
            if (recipe.Id == id)
                return recipe.Make();
    throw std::invalid_argument("Unknown sound " + std::string(id));
}

const std::vector<std::string_view>& Effects()
{
    static const std::vector<std::string_view> ids = []
    {
        std::vector<std::string_view> all;
        for (const Family& family : Families())
            for (const Recipe& recipe : family.Effects)
                all.push_back(recipe.Id);
        return all;
    }();
    return ids;
}

}
