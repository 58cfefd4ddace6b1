/*
 * Checks the pair of Key and KeyModifiers that KeyMapper.FromSdl returns for an SDL key code, its
 * modifier flags and the operating system. Each data row is one call, and both halves are compared
 * as one tuple, so a row fails if either is wrong.
 */
using SDL;

namespace Korval.Tests.Engine;

public sealed class KeysTests
{
    /// <summary>
    /// The isMac flag decides what a modifier means: Alt with Left gives no modifier without it but
    /// Control with it, and the GUI key with Right becomes End on a Mac, where Shift is kept. Shift
    /// with Insert is rewritten to Control with V, so the Shift must vanish from the result.
    /// </summary>
    [Theory]
    [InlineData(SDL_Keycode.SDLK_C, SDL_Keymod.SDL_KMOD_LCTRL, false, Key.C, KeyModifiers.Control)]
    [InlineData(SDL_Keycode.SDLK_C, SDL_Keymod.SDL_KMOD_LGUI, true, Key.C, KeyModifiers.Control)]
    [InlineData(SDL_Keycode.SDLK_A, SDL_Keymod.SDL_KMOD_LALT, true, Key.A, KeyModifiers.None)] // types å
    [InlineData(SDL_Keycode.SDLK_LEFT, SDL_Keymod.SDL_KMOD_RCTRL | SDL_Keymod.SDL_KMOD_LSHIFT, false, Key.Left, KeyModifiers.Control | KeyModifiers.Shift)]
    [InlineData(SDL_Keycode.SDLK_LEFT, SDL_Keymod.SDL_KMOD_LALT, false, Key.Left, KeyModifiers.None)]
    [InlineData(SDL_Keycode.SDLK_LEFT, SDL_Keymod.SDL_KMOD_LALT, true, Key.Left, KeyModifiers.Control)]
    [InlineData(SDL_Keycode.SDLK_RIGHT, SDL_Keymod.SDL_KMOD_RGUI | SDL_Keymod.SDL_KMOD_LSHIFT, true, Key.End, KeyModifiers.Shift)]
    [InlineData(SDL_Keycode.SDLK_B, SDL_Keymod.SDL_KMOD_NONE, false, Key.Character, KeyModifiers.None)]
    [InlineData((SDL_Keycode)0x1b0, SDL_Keymod.SDL_KMOD_NONE, false, Key.Character, KeyModifiers.None)] // types ư
    [InlineData(SDL_Keycode.SDLK_KP_5, SDL_Keymod.SDL_KMOD_NONE, false, Key.Character, KeyModifiers.None)]
    [InlineData(SDL_Keycode.SDLK_INSERT, SDL_Keymod.SDL_KMOD_LSHIFT, false, Key.V, KeyModifiers.Control)] // pastes text
    [InlineData(SDL_Keycode.SDLK_LSHIFT, SDL_Keymod.SDL_KMOD_LSHIFT, false, Key.Other, KeyModifiers.Shift)]
    [InlineData(SDL_Keycode.SDLK_VOLUMEUP, SDL_Keymod.SDL_KMOD_NONE, false, Key.Other, KeyModifiers.None)]
    [InlineData(SDL_Keycode.SDLK_F5, SDL_Keymod.SDL_KMOD_NONE, false, Key.Other, KeyModifiers.None)]
    public void Text_editing_keys_follow_the_conventions_of_the_operating_system(SDL_Keycode keyCode, SDL_Keymod sdlModifiers, bool isMac, Key expectedKey, KeyModifiers expectedModifiers) =>
        Assert.Equal((expectedKey, expectedModifiers), KeyMapper.FromSdl(keyCode, sdlModifiers, isMac));
}
