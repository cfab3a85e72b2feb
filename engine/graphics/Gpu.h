#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct SDL_Window;

/// The OpenGL ES context. Everything else here asks it whether there is one before it makes a GLES call.
namespace Zuvo::Gpu
{

/// For a window, or without any surface when there is none. Throws std::runtime_error when the machine can't.
void Open(SDL_Window* window);
/// A context without a surface stays for the next device, with all that was made in it.
void Close();
bool IsOpen();
bool HasWindow();
/// Another number for each context, so that names of an old one are told apart.
uint32_t Context();
std::string Description();
/// Whether the driver has that extension.
bool Has(std::string_view extension);
/// No graphics card: the processor draws, and what costs a phone nothing may cost it half a frame.
bool IsSoftware();

/// Shows what was drawn in the window.
void Swap();
/// Frees what handles have let go of.
void FreeDropped();

}
