#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/audio/Music.h"

/// Every sound of the app by its id, made when it is first asked for. An id is "song." with a name, perhaps followed by
/// ".tense", ".chase" or ".raid"; "amb." with a place; or an effect's own.
namespace Zuvo::Platform::SoundBank
{

// Main thread only. Clips stay until they are released.

/// None while it is made in the background, nor after that has failed: ask again, each frame if you like.
SoundClipPtr Clip(const std::string& id);
/// False after a `Clip` that gave none: the sound can't be made, and the next `Clip` would only try again.
bool IsBeingMade(const std::string& id);
/// At once, for short sounds: most take a few milliseconds, and songs tenths of a second.
SoundClipPtr ClipNow(const std::string& id);
void Release(const std::string& id);

// Any thread. What the catalogue doesn't have throws, except songs: each name has one.

Sound Render(std::string_view id);
Sound Effect(std::string_view id);
/// A loop of 10.5 seconds.
Sound Ambience(std::string_view place);
/// A music style with a seed, such as "facility.1"; a name from below; or the default song.
Song SongOf(std::string_view name);
Song SongFor(std::string_view game);
Song ScpSong(std::string_view game);
/// The id of one layer of a song.
std::string LayerOf(std::string_view songId, MusicLayer layer);

// The catalogue. Songs has the named ones: those of music styles are without number.

const std::vector<std::string_view>& Effects();
const std::vector<std::string_view>& Ambiences();
const std::vector<std::string_view>& Songs();

}
