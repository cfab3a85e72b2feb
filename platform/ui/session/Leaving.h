#pragma once

#include <string_view>

/// The way out of a game or a space.
namespace Zuvo::Platform::Leaving
{

void Now();
/// For games that go on, or are lost, without the player: one tap beside the chat's button must not end them.
void Ask(std::string_view body = "session.leave_body");

}
