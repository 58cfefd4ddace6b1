/*
 * Opens addresses through SDL, and on failure logs SDL's error as a warning and returns false.
 */
using static SDL.SDL3;

namespace Korval.Engine;

internal sealed class SystemBrowser(Log log) : Browser
{
    protected override bool OpenAddress(string address)
    {
        if (SDL_OpenURL(address))
        {
            return true;
        }

        log.Warning($"The browser could not be opened: {SDL_GetError()}");
        return false;
    }
}
