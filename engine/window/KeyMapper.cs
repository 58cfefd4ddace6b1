using SDL;

namespace Korval.Engine;

/// <summary>Converts the key codes of SDL to the keys of the engine.</summary>
internal static class KeyMapper
{
    /// <param name="isMac">
    /// Whether the program runs on macOS, where Option moves the caret by words and Command moves it to the ends of a line. On other
    /// systems, Control moves it by words.
    /// </param>
    public static (Key Key, KeyModifiers Modifiers) FromSdl(SDL_Keycode code, SDL_Keymod modifiers, bool isMac)
    {
        Key key = FromSdl(code);
        KeyModifiers mappedModifiers = (modifiers & SDL_Keymod.SDL_KMOD_SHIFT) != 0 ? KeyModifiers.Shift : 0;
        if (code == SDL_Keycode.SDLK_INSERT && mappedModifiers == KeyModifiers.Shift)
        {
            return (Key.V, KeyModifiers.Control); // Shift+Insert pastes: some Vietnamese input programs enter text this way
        }

        bool isCommand = (modifiers & SDL_Keymod.SDL_KMOD_GUI) != 0;
        if (isMac && isCommand && key is Key.Left or Key.Right)
        {
            return (key == Key.Left ? Key.Home : Key.End, mappedModifiers);
        }

        bool isAltDown = (modifiers & SDL_Keymod.SDL_KMOD_ALT) != 0;
        bool affectsWholeWord = isMac && isAltDown && key is Key.Left or Key.Right or Key.Backspace or Key.Delete;
        bool isControlDown = (modifiers & SDL_Keymod.SDL_KMOD_CTRL) != 0 || isCommand || affectsWholeWord;
        return (key, isControlDown ? mappedModifiers | KeyModifiers.Control : mappedModifiers);
    }

    private static Key FromSdl(SDL_Keycode code) => code switch
    {
        SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER => Key.Enter,
        SDL_Keycode.SDLK_ESCAPE => Key.Escape,
        SDL_Keycode.SDLK_TAB => Key.Tab,
        SDL_Keycode.SDLK_SPACE => Key.Space,
        SDL_Keycode.SDLK_LEFT => Key.Left,
        SDL_Keycode.SDLK_RIGHT => Key.Right,
        SDL_Keycode.SDLK_UP => Key.Up,
        SDL_Keycode.SDLK_DOWN => Key.Down,
        SDL_Keycode.SDLK_HOME => Key.Home,
        SDL_Keycode.SDLK_END => Key.End,
        SDL_Keycode.SDLK_PAGEUP => Key.PageUp,
        SDL_Keycode.SDLK_PAGEDOWN => Key.PageDown,
        SDL_Keycode.SDLK_BACKSPACE => Key.Backspace,
        SDL_Keycode.SDLK_DELETE => Key.Delete,
        SDL_Keycode.SDLK_A => Key.A,
        SDL_Keycode.SDLK_C => Key.C,
        SDL_Keycode.SDLK_V => Key.V,
        SDL_Keycode.SDLK_X => Key.X,
        > SDL_Keycode.SDLK_SPACE and < SDL_Keycode.SDLK_DELETE => Key.Character,
        >= (SDL_Keycode)0x80 and < (SDL_Keycode)0x110000 => Key.Character,
        >= SDL_Keycode.SDLK_KP_1 and <= SDL_Keycode.SDLK_KP_0 => Key.Character,
        _ => Key.Other,
    };
}
