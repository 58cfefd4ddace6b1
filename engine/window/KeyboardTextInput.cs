using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>
/// Passes keys and text from the keyboard to the scene, including words that an input method composes. Most players type Vietnamese this
/// way.
/// </summary>
internal sealed unsafe class KeyboardTextInput(Input input, SDL_Window* window)
{
    private readonly TextComposition composition = new(input, OperatingSystem.IsLinux(), OperatingSystem.IsMacOS());
    private Control? lastFocusedControl;

    /// <summary>Must be called before SDL is initialised.</summary>
    public static void ConfigureInputMethod()
    {
        // With the hint below, the game's text field itself shows a word while it is being composed. Without a UTF-8 locale, this would
        // crash the program in the X11 library, so the hint is only set with such a locale.
        if (OperatingSystem.IsLinux() && !ApplyLocaleAndCheckUtf8())
        {
            SDL_setenv_unsafe("LC_ALL"u8, "C.UTF-8"u8, 1);
        }

        if (!OperatingSystem.IsLinux() || ApplyLocaleAndCheckUtf8())
        {
            SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        }
    }

    // Applies the locale of the environment, and returns whether it uses UTF-8.
    private static bool ApplyLocaleAndCheckUtf8()
    {
        const int Ctype = 0, CodeSet = 14;
        return setlocale(Ctype, "") != 0 && Marshal.PtrToStringAnsi(nl_langinfo(CodeSet)) == "UTF-8";
    }

    [DllImport("libc")]
    private static extern nint setlocale(int category, string locale);

    [DllImport("libc")]
    private static extern nint nl_langinfo(int item);

    public void HandleEvent(in SDL_Event e)
    {
        switch ((SDL_EventType)e.type)
        {
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                composition.TypeText(e.text.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                composition.SetWord(Marshal.PtrToStringUTF8((nint)e.edit.text) ?? "");
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                (Key key, KeyModifiers modifiers) = KeyMapper.FromSdl(e.key.key, e.key.mod, OperatingSystem.IsMacOS());
                bool isIgnoredRepeat = e.key.repeat && key is Key.Enter or Key.Escape or Key.Space;
                if (OperatingSystem.IsLinux() && modifiers.HasFlag(KeyModifiers.Control))
                {
                    KeepComposedWord(); // ibus-unikey discards the word at this key
                }

                if (!isIgnoredRepeat) // a key that is held down would close one window after another
                {
                    composition.PressKey(key, modifiers);
                }

                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                KeepComposedWord();
                break;
        }
    }

    // A word that is being composed stays as it is shown.
    private void KeepComposedWord()
    {
        input.CommitComposition();
        if (composition.IsComposing)
        {
            StopComposing();
        }
    }

    /// <summary>Must be called when all waiting events have been read.</summary>
    public void PressDelayedKeys() => composition.PressDelayedKeys();

    private void StopComposing()
    {
        composition.AcceptWord();
        SDL_StopTextInput(window);
    }

    /// <summary>Must be called in each frame. Turns text input on and off when the keyboard focus changes.</summary>
    public void HandleFocusChange()
    {
        Control? focus = input.Focus;
        Control? textReceiver = input.TextReceiver;
        if (textReceiver != null)
        {
            SetInputArea(textReceiver.Node);
        }

        // A composition ends when the focus changes or the player stops typing, unless the focused field has begun a new composition.
        bool isCompositionOver = composition.IsComposing
            && (focus != lastFocusedControl || !input.IsTyping)
            && focus is not TextField { IsComposing: true };
        if (isCompositionOver)
        {
            StopComposing();
        }
        else if (textReceiver == null && SDL_TextInputActive(window))
        {
            SDL_StopTextInput(window);
        }

        if (textReceiver != null && !SDL_TextInputActive(window))
        {
            SDL_StartTextInput(window);
        }

        lastFocusedControl = focus;
    }

    // Tells the input method where the text field is, so that its list of suggestions opens next to the field.
    private void SetInputArea(Node node)
    {
        Vector2 corner = node.ToCanvasPoint(Vector2.Zero);
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        (float scale, SKPoint canvasCorner) = Window.FitCanvas(width, height);
        SDL_Rect area = new()
        {
            x = (int)(canvasCorner.X + corner.X * scale),
            y = (int)(canvasCorner.Y + (Host.CanvasHeight - corner.Y) * scale),
            w = (int)(node.Width * scale),
            h = (int)(node.Height * scale),
        };
        SDL_SetTextInputArea(window, &area, 0);
    }
}
