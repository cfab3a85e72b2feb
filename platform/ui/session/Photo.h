#pragma once

namespace Zuvo::Platform
{

class App;

/// The photo button of a running game: a picture of the world as the player sees it, without buttons and words.
namespace Photo
{

/// Keeps it with the player's photos, and says so.
void Take(App& app);

}

}
