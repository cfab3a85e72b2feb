#pragma once

#include <functional>
#include <memory>

#include "app/Names.h"

namespace Zuvo
{
class Element;
}

/// Screens that say one thing, and what to do next. The camp shows around them.
namespace Zuvo::Shell
{

std::shared_ptr<Element> LoadingScreen(App& app);
/// The saved sign-in is kept: `retry` tries it again, `signIn` leads to another one.
std::shared_ptr<Element> OfflineScreen(App& app, std::function<void()> retry, std::function<void()> signIn);
/// This build is too old: all there is left is to get a newer one, or to quit.
std::shared_ptr<Element> UpdateScreen(App& app);

}
