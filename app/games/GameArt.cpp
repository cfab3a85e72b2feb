#include "app/games/GameArt.h"

#include <deque>
#include <map>

#include "app/games/GameSign.h"
#include "engine/graphics/Texture.h"
#include "engine/world/Files.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "platform/core/Log.h"
#include "platform/ui/GameFacts.h"

namespace Zuvo::Shell
{

namespace
{

constexpr TextureSettings ArtSettings{.Wrap = TextureWrap::Clamp, .Mips = true};

/// The pictures that were read or painted, so that pages that open again find theirs ready.
class ArtCache
{
public:
    /// The only one. It outlives every world, and so every task that reads for it.
    static ArtCache& Shared()
    {
        static ArtCache cache;
        return cache;
    }

    std::shared_ptr<Texture> Load(const std::string& name, Int2 shape);
    std::shared_ptr<Texture> SignOf(const std::string& gameId, std::string_view accent);

private:
    static constexpr size_t MostKept = 24;    ///< Keeping every picture would fill a phone's memory.

    Task<> Read(std::shared_ptr<Texture> texture, std::filesystem::path file);
    bool MayShow();
    void Keep(const std::shared_ptr<Texture>& texture);

    std::map<std::string, std::weak_ptr<Texture>> _loaded;     // by name, for as long as anybody holds them
    std::deque<std::shared_ptr<Texture>> _kept;                // those of them that were wanted last, the oldest first
    std::map<std::string, std::shared_ptr<Texture>> _signs;    // by game
    int _frame = -1;
    int _leftToShow = 0;                                       // in that frame
};

std::shared_ptr<Texture> ArtCache::Load(const std::string& name, Int2 shape)
{
    std::weak_ptr<Texture>& known = _loaded[name];
    std::shared_ptr<Texture> texture = known.lock();
    if (texture && texture->Width() > shape.x)
        Keep(texture);
    if (texture)
        return texture;
    const auto file = Resources::Find(name);
    if (!file)
        return nullptr;
    known = texture = MakeTexture(name, Picture(shape.x, shape.y), ArtSettings);
    Start(Read(texture, *file));
    return texture;
}

std::shared_ptr<Texture> ArtCache::SignOf(const std::string& gameId, std::string_view accent)
{
    std::shared_ptr<Texture>& sign = _signs[gameId];
    if (!sign)
        sign = MakeTexture("Sign of " + gameId, PaintGameSign(gameId, Color::Parse(accent).value_or(Color::Hex(0x6D5BD0))), ArtSettings);
    return sign;
}

/// Off the main thread, which has frames to draw. Nobody keeps the texture before it is read: the world may end first.
Task<> ArtCache::Read(std::shared_ptr<Texture> texture, std::filesystem::path file)
{
    const auto read = [file] { return DecodePicture(ReadFile(file).value_or("")); };
    std::optional<Picture> picture = co_await OnThread(read);
    if (!picture)
    {
        Platform::Log::Warn("This is no picture: " + texture->Name);
        co_return;
    }
    while (!MayShow())
        co_await NextFrame();
    texture->Edit() = std::move(*picture);
    texture->Release();
    Keep(texture);
}

/// A page's pictures are ready at the same moment, and the graphics chip takes its time for each: one a frame holds nothing up. Where
/// frames are slow anyway, up to three share one.
bool ArtCache::MayShow()
{
    if (std::exchange(_frame, Clock::Frame()) != Clock::Frame())
        _leftToShow = std::min(1 + static_cast<int>(Clock::Delta() * 30.0f), 3);
    return _leftToShow-- > 0;
}

void ArtCache::Keep(const std::shared_ptr<Texture>& texture)
{
    std::erase(_kept, texture);
    _kept.push_back(texture);
    if (_kept.size() > MostKept)
        _kept.pop_front();
}

/// The platform shows a game's picture while the game loads, but has none of its own.
bool LendToPlatform()
{
    GameFacts::PictureOf = [](std::string_view gameId) { return GameArt::For(gameId); };
    return true;
}

const bool Lent = LendToPlatform();

}

std::shared_ptr<Texture> LoadArt(const std::string& name, Int2 shape)
{
    return ArtCache::Shared().Load(name, shape);
}

std::shared_ptr<Texture> GameArt::For(std::string_view gameId, std::string_view accent)
{
    if (gameId.empty())
        return nullptr;
    const std::string id(gameId);
    if (auto made = LoadArt("Zuvo/GameArt/" + id, {16, 9}))
        return made;
    return ArtCache::Shared().SignOf(id, accent);
}

}
